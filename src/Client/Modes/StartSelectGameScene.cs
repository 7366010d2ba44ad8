using System.Numerics;
using Vexillora.Client.Miniatures.Castles;
using Vexillora.Client.Places.Yard;

namespace Vexillora.Client.Modes;

/// <summary>Page with four gates, from which the player chooses a kind of match. The home screen has set whether it is a ranked match or practice.</summary>
public sealed class StartSelectGameScene : Component
{
    /// <summary>Seconds from the start of one flight of the dragon to the next.</summary>
    const double DragonSeconds = 20;
    /// <summary>Duration of the dragon's flight, in seconds.</summary>
    const double FlightSeconds = 11;

    /// <summary>Start and end of the dragon's flight above the castle, outside the view of a 16:9 window.</summary>
    static readonly Vector3 dragon_start_pos = new(-7.5f, 2.35f, -2.4f), dragonEnd = new(7.5f, 2.75f, -2.4f);

    /// <summary>
    /// Kinds of matches that the player can choose: id that a click sends, name of the rules, and game types for a ranked match and for practice.
    /// </summary>
    static readonly (string Id, string Rule, Main.GAMETYPES Ranked, Main.GAMETYPES Practice)[] portals =
    [
        ("PLAY_LONG", "long", Main.GAMETYPES.COMP_LONG_NORMAL, Main.GAMETYPES.COMP_LONG_PRACTICE),
        ("PLAY_COOP", "coop", Main.GAMETYPES.COOP_NORMAL, Main.GAMETYPES.COOP_PRACTICE),
        ("PLAY_SHORT", "short", Main.GAMETYPES.COMP_SHORT_NORMAL, Main.GAMETYPES.COMP_SHORT_PRACTICE),
        ("PLAY_DUEL", "duel", Main.GAMETYPES.DUEL_NORMAL, Main.GAMETYPES.DUEL_PRACTICE),
    ];

    Element ribbon = null!, myProgress = null!, gameModesHelp = null!, boostersHelp = null!;
    Text ribbonText = null!, GOLD_PANEL_TEXT = null!;

    YardStage Stage { get; set; } = null!;
    Node3D? dragon;

    static bool IsPractice => Main.startGameType == "practice";

    protected override void Created()
    {
        Stage = Node.Add(new Node3D("portals_3d")).Add<YardStage>();
        Draw();
        DrawCharacters();
        SoundManager.FadeMusic(SoundManager.instance.menuStartMusic);
        if (CoopUtil.GetTimeDiff(Main.myData["vip_expire"].Long) <= 0) return;
        dragon = Stage.Node.Add(new Node3D("dragon") { Scale = new(1.5f), Yaw = -90 });
        dragon.Add(new DragonFigure { Tint = new(.85f, .25f, .18f) }); // the figure moves up and down in this node, and the node flies
        DragonAnim();
        CallEvery(nameof(DragonAnim), DragonSeconds, DragonSeconds);
    }

    /// <summary>Lets a dragon fly by, which only members of the Dragon Order (paying players) see.</summary>
    void DragonAnim()
    {
        dragon!.Position = dragon_start_pos;
        dragon.MoveTo(dragonEnd, FlightSeconds).With(Ease.Linear);
    }

    void OnMyDataChanged() => DrawGold();

    void DrawGold() => GOLD_PANEL_TEXT.Value = CoopUtil.FormatNumbers(Main.myData["gold"].Long);

    void Draw()
    {
        ribbonText.Value = Lang.Get(IsPractice ? "Start_select_game_ribbon_practice" : "Start_select_game_ribbon_ranked");
        ribbon.SetActive(IsPractice);
        myProgress.SetActive(!IsPractice);
        var scores = Main.myData["scores"];
        for (var i = 0; i < portals.Length; i++)
        {
            var rule = portals[i].Rule;
            Node.SetText($"portal_{i + 1}_text", Lang.Get("Start_select_game_" + rule));
            var points = Node.Need<Text>($"portal_{i + 1}_points");
            points.Value = scores[$"daily_{rule}_points"].Text;
            points.Parent!.SetActive(!IsPractice && scores[$"daily_{rule}_points"].Int > 0);
            var stars = Node.Need<Element>(rule + "Stars");
            stars.SetActive(!IsPractice);
            stars.GetAll<StarsForBox>().First().DrawStars(scores[$"daily_{rule}_score"].Int);
        }
        DrawGold();
        if (!IsPractice && Main.myData.Exists && !Main.HasFlag(Main.MyDataFlags64.UF_INTERMATCHING_SELECTED)) Main.Settings_InterMatching_Draw();
    }

    void DrawCharacters()
    {
        Stage.Soldier.DrawMine();
        Stage.Draw(AccountManagement_helper.GetMyAccountRank());
        Stage.DrawCastle(Main.myData["soldier"].Int);
    }

    void BackToHome() => Main.ChangeScene("HomeScene");
    /// <summary>Opens the market.</summary>
    void ToBank() => Main.ChangeScene("MarketScene");

    void OnClick(string id)
    {
        switch (id)
        {
            case "GM_HELP": gameModesHelp.SetActive(!gameModesHelp.ActiveSelf); break;
            case "BOOSTERS_HELP": boostersHelp.SetActive(!boostersHelp.ActiveSelf); break;
            case var _ when OwnTournament.CheckBlocksMatches(): break;
            case var _ when !IsPractice && MyProgressV2.dailyGameCount >= DailyRules.MaxMatches: ShowRefusal("max_daily_game_reached"); break;
            default:
                var portal = portals.First(portal => portal.Id == id);
                if (IsPractice) StartPractice(portal.Practice);
                else Start(portal.Ranked, 0, 0, "");
                SoundManager.Play(SoundManager.instance.clickPortalSound);
                break;
        }
    }

    /// <summary>Tells the player in a message box why he can't start a match now. "key" is the key of the text.</summary>
    static void ShowRefusal(string key) => Main.AlertDraw("", Lang.Get(key), true, false, "");

    /// <summary>
    /// Starts a practice match. An alliance (two players against the Dark Lord) is played on the fantasy map, with the player in the first seat.
    /// </summary>
    public static void StartPractice(Main.GAMETYPES type)
    {
        var isCoop = type == Main.GAMETYPES.COOP_PRACTICE;
        Start(type, 1, isCoop ? 1 : 0, isCoop ? "FANTASY" : "");
    }

    /// <summary>Requests a match.</summary>
    /// <param name="practice">1 for a practice match, 0 for a ranked one.</param>
    /// <param name="index">The player's seat, from 1; 0 for a random one.</param>
    /// <param name="map">Id of the map, such as "HU"; empty to let the server choose.</param>
    static void Start(Main.GAMETYPES type, int practice, int index, string map)
    {
        Main.clientStateText = Lang.Get("WAIT_FOR_GAME_START");
        ConnectionManager.SendStartGame(type, "", practice, index, map);
        Main.LoadScene("WaitingScene");
    }
}
