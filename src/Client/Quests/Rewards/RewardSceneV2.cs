using System.Numerics;
using SkiaSharp;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places;
using Vexillora.Client.Places.Yard;

namespace Vexillora.Client.Quests;

/// <summary>Screen that announces a reward in front of the player's castle: first what it is for, then its cards, then what comes next.</summary>
public sealed partial class RewardSceneV2 : Component, IDelaysScreen
{
    /// <summary>Name of the screen that opens after this one. If it is the home screen, but the player is in a room, the room opens instead.</summary>
    public static string landingScene = "HomeScene";

    /// <summary>Describes how a kind of reward is shown.</summary>
    /// <param name="Pages">Names of its pages: "pre" (what the reward is for), "cards" and "post" (what comes next).</param>
    /// <param name="Ribbon">Language key of the title.</param>
    /// <param name="Landing">Name of the screen that opens afterwards; empty for the default one.</param>
    /// <param name="Icon">Icon above the cards.</param>
    sealed record Kind(string Pages, string Ribbon = DefaultTitle, string Landing = "", string Icon = "gift");

    const string DefaultTitle = "reward_scene_default_title";

    static readonly Dictionary<string, Kind> kinds = new()
    {
        ["LEVELUP"] = new("pre cards", "reward_scene_lvlup_title"),
        ["EARLYLEAVE"] = new("pre", "reward_scene_skull_title"),
        ["SEASONCHANGE"] = new("pre cards post", "reward_scene_season_title"),
        ["WEEKCHANGE"] = new("pre cards post"),
        ["DAILYRANKLIST"] = new("pre cards", "reward_scene_daily_rank_title"),
        ["GENERAL_QUESTS_DONE"] = new("pre cards post"),
        ["DAILYGOLD"] = new("pre cards post"),
        ["QUEST"] = new("pre cards", "quest_success"),
        ["CUSTOM"] = new("pre cards"),
        ["LIBRARY"] = new("pre cards"),
        ["CLANRANKLIST"] = new("pre cards", "reward_scene_clan_rank_title"),
        ["CLANSTARS"] = new("pre cards", "reward_scene_clan_rank_title"),
        ["DAILYOFFER"] = new("cards", "reward_scene_purchase_title", Icon: "offers/merchant"),
        ["VIDEOAD"] = new("cards", "reward_scene_videoad_title", Icon: "video"),
        ["LEGENDBONUS_MISSED"] = new("cards", "LEGENDBONUS_MISSED_title", Icon: "chests/legend"),
        ["SAVE_BOOSTER_USED"] = new("cards", Icon: "save1"),
        ["SAVE_BOOSTER_COMPLETE"] = new("cards", "reward_scene_save_booster_comple", Icon: "saves"),
        ["TOURNAMENT"] = new("cards", "reward_scene_tournament_title", "ChampionshipScene", "trophy"),
        ["CARDREWARD"] = new("cards", Landing: "MarketScene", Icon: "calendar"),
        ["RATING"] = new("", "reward_rating_title"),
    };

    /// <summary>How a reward is shown whose kind isn't in <see cref="kinds"/>: only with its cards.</summary>
    static readonly Kind unknown = new("cards");

    YardStage Stage { get; set; } = null!;
    /// <summary>
    /// Elements of the screen: labels of the signpost ("outlook"), pages before, with and after the reward's cards ("pre", "cards", "post"), icon
    /// above the cards ("occasion"), and two versions of the OK button's background.
    /// </summary>
    Element outlook = null!, pre = null!, post = null!, cards = null!, occasion = null!, okbg = null!, okbgvideo = null!;
    AllCardsLayout allCardsLayout = null!;
    Text ribbonText = null!;
    Button okBtn = null!;

    VxSoldier character { get; set; } = null!;

    double IDelaysScreen.MaxDelay => Stage.MaxDelayOfMainContent;

    JsonValue reward = JsonValue.Missing;
    /// <summary>Content of the pages "pre" (what the reward is for) and "post" (what comes next); null until the page is shown.</summary>
    Element? actPre, actPost;

    /// <summary>
    /// Name of the visible page: "pre" (what the reward is for), "cards", "post" (what comes next), or "rating1" to "rating4" (a request to rate the
    /// game). It is "start" until the first page appears.
    /// </summary>
    public string state = "start";

    /// <summary>Whether the reward has the pages "pre" (what it is for), "cards" and "post" (what comes next).</summary>
    public bool hasPre, hasCards = true, hasPost;

    string RewardKind => reward["reward"].Text;
    string Description => RewardText.WithoutSummary(reward["description"].Text);

    /// <summary>Details of the reward, such as points or a rank. Their meaning depends on the kind of reward.</summary>
    string[] Info => reward["info"].Text.Split(',');
    static JsonValue Scores => Main.myData["scores"];

    protected override void Created()
    {
        reward = Main.rewardData;
        foreach (var part in (Element[])[pre, post, cards, rating, (Element)okBtn.Node]) part.SetActive(false);
        // The background is a golden sun for a new season record, and rain for leaving a match early.
        var isBest = RewardKind == "SEASONCHANGE" && InfoNumber(0) >= Scores["season_best"].Int;
        if (RewardKind == "EARLYLEAVE") BuildYard(new GreyWall(), "grey");
        else if (isBest) BuildYard(new GoldenWall(), "golden");
        else BuildYard(new HeraldsWall(), "evening");
    }

    /// <summary>Builds the player's castle yard in 3D, as the background of the reward screen.</summary>
    /// <param name="wall">Scene from which the light, the signpost and the treasure chest are taken.</param>
    /// <param name="hour">Time of day that the sky shows, such as "evening".</param>
    void BuildYard(HeraldsWall wall, string hour)
    {
        var yard = Node.Add(new Node3D("rewards_3d"));
        Stage = yard.Add<YardStage>(stage => (stage.Light, stage.Hour) = (PlaceLoader.LightOf(wall), hour));
        var castle = yard.Add<CastleInner>();
        character = Stage.Soldier;
        castle.DrawMyCastle();
        Stage.WhenDone(wall.BuildYardObjects(), objects => wall.AddToYard(yard.Add(new Node3D("things")), objects));
    }

    protected override void FirstFrame()
    {
        DrawNextLevels();
        CallLater(nameof(Draw), .3);
    }

    /// <summary>Shows the next soldier levels on the boards of the signpost, with the points that they require.</summary>
    void DrawNextLevels()
    {
        var next = GetLevel(Scores["season_points"].Int) + 1;
        foreach (var (i, board) in outlook.Elements.Index())
        {
            board.SetActive(next + i < CoopUtil.seasonRewardScores.Length);
            if (!board.ActiveSelf) continue;
            board.Need<ShieldLvL>("shield").DrawLvL(next + i);
            board.SetText("points", CoopUtil.FormatNumbers(CoopUtil.PointsOfLevel(next + i)));
        }
    }

    /// <summary>Moves the labels onto the boards of the signpost in the 3D scene. Their position depends on the window's shape.</summary>
    void PlaceSignpostLabels()
    {
        foreach (var (i, board) in outlook.Elements.Index())
        {
            var (middle, turn) = HeraldsWall.YardBoardPosition(i);
            var position = OnPage(middle);
            (board.X, board.Y, board.Rotation) = (position.X - board.Width.Units / 2, position.Y - board.Height.Units / 2, turn);
        }
    }

    /// <summary>Converts a position in the 3D scene to layout coordinates.</summary>
    SKPoint OnPage(Vector3 point)
    {
        var page = ((Element)Node).Bounds;
        var projected = page.IsEmpty ? default : Stage.Camera.Project(point, page.Width / page.Height);
        return new(page.Left + projected.X * page.Width, page.Top + projected.Y * page.Height);
    }

    public void Draw()
    {
        DrawMyCharacter();
        var kind = kinds.GetValueOrDefault(RewardKind, unknown);
        hasPre = kind.Pages.Contains("pre");
        hasCards = kind.Pages.Contains("cards");
        hasPost = kind.Pages.Contains("post");
        if (RewardKind == "WEEKCHANGE") hasCards = reward["description"].Text != "";
        var isWolf = RewardKind == "QUEST" && reward["info"] == "wolforder";
        ribbonText.SetKey(isWolf ? "reward_scene_q_wolf_title" : kind.Ribbon);
        if (kind.Landing != "") landingScene = kind.Landing;
        occasion.Need<Icon>("icon").IconName = kind.Icon;
        cards.Show("wonPlace", RewardKind == "TOURNAMENT" && InfoNumber(0) > 0);
        cards.SetText("wonPlace/Text", Lang.Get("champ_your_position").With("#c", InfoNumber(0) + "."));
        okBtn.Node.SetActive(true);
        okbg.SetActive(RewardKind != "VIDEOAD");
        okbgvideo.SetActive(RewardKind == "VIDEOAD");

        if (RewardKind == "RATING") DrawRating();
        else if (hasPre) DrawPre();
        else DrawCards();
        var sounds = SoundManager.instance;
        SoundManager.Play(RewardKind switch
        {
            "LEVELUP" => sounds.szintlepes_pajzs_megjelenik_fx,
            "SEASONCHANGE" => sounds.szezonzaras_zene_fx,
            "WEEKCHANGE" => sounds.hetzaras_zene_fx,
            _ => sounds.reward_zene_fx,
        });
    }

    public void DrawMyCharacter()
    {
        character.state = 1;
        character.DrawMine(ringed: false);
    }

    void Show(string page)
    {
        state = page;
        pre.SetActive(page == "pre");
        cards.SetActive(page == "cards");
        post.SetActive(page == "post");
        rating.SetActive(page.StartsWith("rating", StringComparison.Ordinal));
    }

    /// <summary>Shows the first page of this screen ("pre"), which tells what the reward is for.</summary>
    public void DrawPre()
    {
        Show("pre");
        actPre ??= MakePage(pre, "Pre");
        preDrawers.GetValueOrDefault(PageName, _ => { })(this);
        pre.Appear(24);
    }

    /// <summary>Shows the last page of this screen ("post"), for example with the player's goal for the new week.</summary>
    public void DrawPost()
    {
        Show("post");
        GameClient.Interface.IgnoreInputBriefly(); // so that a double click doesn't skip this page
        actPost ??= MakePage(post, "Post");
        postDrawers.GetValueOrDefault(PageName, _ => { })(this);
        post.Appear(24);
    }

    /// <summary>
    /// Name of the reward's pages in the layout "RewardPages". The quest "wolforder" (registering with an e-mail address) has its own page.
    /// </summary>
    string PageName => RewardKind == "QUEST" && reward["info"] == "wolforder" ? "QUEST_wolforder" : RewardKind;

    /// <summary>Creates the page that comes before ("Pre") or after ("Post") the one with the reward's cards.</summary>
    Element MakePage(Element place, string when) => place.Add(GameClient.Layouts.Get("RewardPages").Make(when + PageName));

    /// <summary>Shows the page with the reward's cards, which fly out of the treasure chest.</summary>
    public void DrawCards()
    {
        Show("cards");
        var table = ((Element)allCardsLayout.Node).Bounds;
        var chest = OnPage(HeraldsWall.YardChestPosition);
        allCardsLayout.From = table.IsEmpty ? null : (chest.X - table.MidX, chest.Y - table.MidY);
        allCardsLayout.Draw(Description, turnIn: true, withFx: true);
        okBtn.Enabled = false;
        CallLater(nameof(UnlockOk), 2);
    }

    void UnlockOk() => okBtn.Enabled = true;

    void OnOkClick()
    {
        switch (state)
        {
            case "pre" when hasCards && reward["description"].Text != "": DrawCards(); break;
            case "pre" when hasPost: DrawPost(); break;
            case "pre" or "post": SendReward(true); break;
            case "cards":
                allCardsLayout.DrawSlideOutAnim();
                okBtn.Enabled = false; // a second press would show the next page twice
                CallLater(nameof(LeaveCards), 1.5);
                break;
            default: OnRatingOk(); break;
        }
    }

    /// <summary>Shows what comes after the reward's cards: another page, a request to rate the game, or the next screen.</summary>
    void LeaveCards()
    {
        okBtn.Enabled = true;
        if (hasPost) DrawPost();
        else if (RewardKind == "LEVELUP" && CoopUtil.GetSeasonLevel(Scores["season_points"].Int) is not (10 or 14))
        {
            SendReward(false);
            reward = JsonValue.Parse("""{"reward":"RATING"}""");
            Draw();
        }
        else if (RewardKind == "DAILYRANKLIST" && SelfPromoHelper.sprite is not null)
        {
            SendReward(false);
            Main.ChangeScene("SelfPromoScene");
        }
        else SendReward(true);
    }

    /// <summary>Confirms to the server that the player has seen the reward. If "jump" is true, also leaves this screen.</summary>
    public void SendReward(bool jump)
    {
        Main.TakeReward(reward);
        reward = JsonValue.Missing;
        okBtn.Enabled = !jump;
        if (jump) Leave();
    }

    static void Leave() => Main.ChangeScene(landingScene == "HomeScene" ? Main.SceneAfterMatch : landingScene);

    /// <summary>Repeats the soldier's victory animation if the reward is for a whole season.</summary>
    void OnCharacterAnimationClipEvent(VxSoldierAnimationClipEvent clipEvent)
    {
        if (isCelebrating) clipEvent.control?.CrossFadeAnimation("Victory");
    }

    /// <summary>Shows this screen and hides all other loaded screens.</summary>
    public static void OpenRewardScene() => ShowOnly(isReward: true);

    /// <summary>Hides this screen and shows all other loaded screens.</summary>
    public static void CloseRewardScene() => ShowOnly(isReward: false);

    /// <summary>Shows this screen and hides all others, or the reverse if "isReward" is false.</summary>
    static void ShowOnly(bool isReward)
    {
        foreach (var scene in World.Current.Scenes) scene.IsShown = scene.Name == nameof(RewardSceneV2) == isReward;
    }
}
