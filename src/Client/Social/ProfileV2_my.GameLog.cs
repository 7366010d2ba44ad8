namespace Vexillora.Client.Social;

/// <summary>
/// Part of the player's profile: the page with his last matches. Only members of the Dragon Order (paying players) see more than the latest match.
/// </summary>
public sealed partial class ProfileV2_my
{
    /// <summary>
    /// Vertical offset, in layout units, of the points in a cooperative match. It centres them between the two partners who share them.
    /// </summary>
    const float PartnerOffset = 15;

    /// <summary>
    /// Entry in the list of matches that shows a hint instead of a match: members of the Dragon Order (paying players) see all their matches.
    /// </summary>
    static readonly JsonValue hint = new() { ["gametype"] = "VIP_ALERT" };

    /// <summary>Kinds of match, by the first digit of the game type.</summary>
    static readonly Dictionary<char, string> rulesByNumber = new() { ['1'] = "coop", ['2'] = "long", ['3'] = "short", ['4'] = "duel" };

    /// <summary>The player's last matches from the server. They are requested when this page is opened for the first time.</summary>
    public JsonValue gameLogData = JsonValue.Missing;

    /// <summary>
    /// Entries of the visible list: the player's matches. If he doesn't pay, only the latest one and a hint that paying players see all of them.
    /// </summary>
    public List<JsonValue> act_data_list = [];

    VirtualList gameLog = null!;

    /// <summary>Curtain over the matches that only members of the Dragon Order (paying players) can see.</summary>
    Element logCurtain = null!;

    /// <summary>Hint that the player hasn't played a match yet.</summary>
    Element noGames = null!;

    void DrawGameLogPage()
    {
        title.Value = Lang.Get("profile_scene_toggle_menu_glog").Replace("\n", " ");
        GameLogSetScrollView();
        if (gameLogData.Exists) return;
        LoadingRibbon.Show();
        ConnectionManager.SendGetGameLog();
    }

    void OnGameLogLoaded(JsonValue answer)
    {
        gameLogData = answer;
        LoadingRibbon.Hide();
        if (mystate == "GAME_LOG") GameLogSetScrollView();
    }

    /// <summary>
    /// Fills the list of matches. Players outside the Dragon Order (who don't pay) see only the latest match, and a hint that members see all of
    /// them.
    /// </summary>
    void GameLogSetScrollView()
    {
        var games = gameLogData["games"].ToList();
        act_data_list = IsVip || games.Count == 0 ? games : [games[0], hint]; // without the other matches, so that scrolling can't reveal them
        var isCurtained = act_data_list.Contains(hint);
        logCurtain.SetActive(isCurtained);
        gameLog.Height = isCurtained ? 2 * OnHeightItem(0) + 14 : Length.Rest;
        gameLog.SetActive(games.Count > 0);
        noGames.SetActive(games.Count == 0 && gameLogData.Exists);
        gameLog.Fill(act_data_list, game => game == hint ? "vip" : "battle", OnFillItem);
    }

    /// <summary>Returns the height of an entry in the list of matches, in layout units.</summary>
    public int OnHeightItem(int row) => 104;

    void OnFillItem(Element row, JsonValue game)
    {
        if (game == hint)
        {
            row.SetText("Field", Lang.Get("profile_gamelog_novip_t"));
            row.SetText("BTN/Text", Lang.Get("profile_gamelog_novip_b"));
            row.Need<Element>("BTN").GetOrAdd<Button>().OnClick(OnGameLogListItemVipClick);
            return;
        }
        var rule = game["gametype"].Text is { Length: > 0 } type ? rulesByNumber.GetValueOrDefault(type[0], "short") : "short";
        var isCoop = rule == "coop";
        row.SetText("Date", FormatTimeSince(game["start_time"].Int));
        row.Need<Art>("Map").Data = game["mapid"].Text.ToLowerInvariant();
        row.Need<Flags>("Flags").Draw(Lang.langId);
        row.Need<Icon>("GameType").IconName = "rules/" + rule;
        row.Show("player3", rule != "duel");
        for (var k = 1; k <= 3; k++) DrawFighter(row.Need<Element>($"player{k}"), game[$"p{k}"], k);

        // In coop matches, two partners share their points and fight against a lord whom the game plays.
        foreach (var part in (string[])["point", "stars"])
        {
            row.Need<Element>("player1/" + part).ShiftY = isCoop ? PartnerOffset : 0;
            row.Need<Element>("player2/" + part).Opacity = isCoop ? 0 : 1;
        }
        if (!isCoop) return;
        row.SetText("player1/point", (game["p1"]["game_points"].Int + game["p2"]["game_points"].Int).ToString());
        row.SetText("player3/name", Lang.Get("friendly_lord_evil_name"));
        row.Need<ShieldLvL>("player3/SHIELD").DrawLvL(14);
    }

    /// <summary>Returns how much time has passed since a match began, such as "2 h". "start" is its Unix time.</summary>
    static string FormatTimeSince(int start)
    {
        var passed = start < 1 ? 0 : CoopUtil.GetTimeDiffTo(start);
        return passed < 60 ? Lang.Get("chat_msg_now") : CoopUtil.FormatRemainingShort(passed).TrimEnd();
    }

    /// <summary>Shows a player's name, points and stars in an entry of the match list.</summary>
    /// <param name="seat">
    /// Number of the player in the match, from 1 to 3. A computer player is named after this number, because the server sends no name for him.
    /// </param>
    static void DrawFighter(Element line, JsonValue player, int seat)
    {
        var id = player["userid"].Int;
        var name = player["name"].Text;
        line.Need<ShieldLvL>("SHIELD").DrawLvL(player["soldier"].Int);
        line.Need<Flags>("Flags").Draw(Lang.GetLangIdString(player["langid"].Int));
        line.SetText("name", name != "" ? name : Lang.Get($"bot_player_{seat}_name"));
        line.SetText("point", player["game_points"].Text);
        line.Need<StarsForBox>("stars").DrawStars(player["daily_score"].Int);
        line.Show("profileBtn", name != "" && id != Main.myData["userid"].Int);
        line.Need<Element>("profileBtn").GetOrAdd<Button>().OnClick(() => OnGameLogListItemProfileClick(id));
    }

    static void OnGameLogListItemProfileClick(int userid) => ProfileV2_external.Open(userid);

    static void OnGameLogListItemVipClick()
    {
        startPage = VipPage;
        Main.ChangeScene(nameof(ProfileV2_my));
    }
}
