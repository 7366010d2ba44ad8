namespace Vexillora.Client.Social;

/// <summary>The player's own profile, which has five pages. The larger pages are in files of their own.</summary>
public sealed partial class ProfileV2_my : ProfilePage
{
    /// <summary>Index of the page about the Dragon Order (paying players).</summary>
    const int VipPage = 1;

    /// <summary>
    /// Index of the page that opens first: 0 for personal data, 1 for the Dragon Order (paying players), 2 for results, 3 for topics, and 4 for the
    /// last matches.
    /// </summary>
    public static int startPage;

    public static ProfileV2_my? instance;

    /// <summary>Pages of the profile: name, text key of the label, and method that draws the page.</summary>
    static readonly (string Name, string Key, Action<ProfileV2_my> Draw)[] pages =
    [
        ("DEFAULT_DATAS", "profile_scene_my_player_toggle_menu_default_datas", page => page.DrawMyDefaultDataPage()),
        ("DEVELOPMENT", "profile_scene_my_player_toggle_menu_development", page => page.DrawMyDevelopmentPage()),
        ("DAILY_RESULT", "profile_scene_my_player_toggle_menu_daily_result", page => page.DrawMyDailyResultPage()),
        ("TOPICS", "profile_scene_my_player_toggle_menu_topics", page => page.DrawMyTopicsPage()),
        ("GAME_LOG", "profile_scene_toggle_menu_glog", page => page.DrawGameLogPage()),
    ];

    /// <summary>Name of the visible page, such as "TOPICS".</summary>
    public string mystate = "";

    VexlToggleGroup MY_PAGE_TOGGLE_GROUP = null!;
    Element nameSign = null!, clanSign = null!, book = null!, SHEET = null!;
    Text title = null!;
    PersonSheet sheet = null!;

    protected override float CameraOffset => 2.3f;

    static bool IsGuest => ConnectionManager.loginAuth == "GUID";
    static bool IsVip => CoopUtil.GetTimeDiff(Main.myData["vip_expire"].Long) > 0;

    protected override void Created()
    {
        instance = this;
        base.Created();
        CreateTopics();
    }

    protected override void FirstFrame()
    {
        var clan = Main.myData["clanid"].Int;
        if (ClanV2Helper.myClanData["id"].Int != clan) ClanV2Helper.LoadClanData(clan, false);
        OnClanData();
        OnMyToggleMenuClick(pages[Math.Clamp(startPage, 0, pages.Length - 1)].Name);
    }

    protected override void Destroyed()
    {
        if (instance == this) instance = null;
    }

    void OnClose() => Main.HistoryBack();
    void OnClanClick() => ClanV2Helper.OpenClans();

    /// <summary>Opens a page of the profile. Guests are sent to the account screen instead if the page needs a registered account.</summary>
    /// <param name="page">
    /// "DEFAULT_DATAS" (personal data), "DEVELOPMENT" (membership for paying players), "DAILY_RESULT" (results), "TOPICS" or "GAME_LOG" (last
    /// matches).
    /// </param>
    public void OnMyToggleMenuClick(string page)
    {
        if (IsGuest && page is ("DAILY_RESULT" or "TOPICS" or "GAME_LOG")) page = pages[VipPage].Name;
        DrawMyPage(page);
    }

    /// <summary>Shows a page of the profile with its current content.</summary>
    /// <param name="page">Name of the page, such as "TOPICS"; see <see cref="OnMyToggleMenuClick"/> for all names.</param>
    public void DrawMyPage(string page)
    {
        LoadingRibbon.Hide();
        title.Value = Lang.Get("profile_title");
        MY_PAGE_TOGGLE_GROUP.active = null;
        MY_PAGE_TOGGLE_GROUP.Draw(MY_PAGE_TOGGLE_GROUP.Node.Need<Element>(page));
        foreach (var (name, key, _) in pages)
        {
            MY_PAGE_TOGGLE_GROUP.Node.SetText(name + "/Label", Lang.Get(key).Replace("\n", " "));
            book.Show(name + "_PAGE", name == page);
        }
        MY_PAGE_TOGGLE_GROUP.Node.Need<Icon>("DEFAULT_DATAS/Icon").IconName = CoopUtil.GetSexNameFromId(Main.myData["sex"].Int) == "female" ? "woman" : "man";
        MY_PAGE_TOGGLE_GROUP.Node.Need<Icon>("DEVELOPMENT/Icon").IconName = IsGuest ? "ranks/wolf" : "ranks/dragon";
        Castle.DrawMyCastle();
        DrawMyCharacter();
        DrawNameSign();
        if (mystate != page) AnimatePage(book.Need<Element>(page + "_PAGE"));
        mystate = page;
        pages.First(entry => entry.Name == page).Draw(this);
    }

    void AnimatePage(Element page)
    {
        page.ScaleX = .2f;
        page.Opacity = 0;
        page.ScaleTo(1, 1, .2).With(Ease.OutCubic);
        page.FadeTo(1, .2);
    }

    void DrawMyCharacter()
    {
        Soldier.Node.SetActive(true);
        Soldier.DrawMine();
    }

    void DrawNameSign()
    {
        var level = Main.myData["soldier"].Int;
        nameSign.Style = IsVip ? "nameplate.vip" : "nameplate";
        nameSign.SetText("nameText", Main.myData["name"].Text);
        nameSign.Need<Flags>("Flags").Draw(Lang.langId);
        nameSign.Show("SHIELD_LVL", level > 0);
        nameSign.Show("emailInfo", IsGuest);
        nameSign.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(level);
    }

    void OnMyDataChanged()
    {
        if (mystate is not ("TOPICS" or "DEVELOPMENT")) return;
        CoopUtil.ReEnableButtons();
        DrawMyPage(mystate);
    }

    void OnClanData()
    {
        var clan = ClanV2Helper.myClanData;
        var isMine = clan.Exists && clan["id"].Int == Main.myData["clanid"].Int && clan["id"].Int > 0;
        clanSign.SetActive(isMine);
        sheet.DrawClan(isMine ? clan["name"].Text : "", clan["shield"].Text, clan["gold_best"].Int, ClanV2Helper.OpenClans);
        if (!isMine) return;
        var shield = clanSign.Need<ClanShield>("clanShield");
        shield.Draw(clan["shield"].Text);
        shield.DrawFrameIndex(CoopUtil.GetClanLevel(clan["gold_best"].Int));
        clanSign.SetText("clanName", clan["name"].Text);
    }

    /// <summary>Shows the player's personal data.</summary>
    void DrawMyDefaultDataPage()
    {
        var me = Main.myData;
        var scores = Main.myData["scores"];
        sheet.Draw(new JsonValue
        {
            ["sex"] = me["sex"],
            ["soldier"] = me["soldier"],
            ["season_best"] = scores["season_best"],
            ["season_points"] = scores["season_points"],
            ["daily_score"] = BestOfToday(scores),
            ["regtime"] = me["regtime"],
            ["best_daily_rlpos"] = scores["best_daily_rlpos"],
            ["alltime_local_pos"] = me["alltime_local_pos"],
            ["alltime_global_pos"] = me["alltime_global_pos"],
        }, CoopUtil.GetGameCount(true));
    }

    /// <summary>Returns the largest number of stars that the player has won today in one kind of match, such as duels.</summary>
    static int BestOfToday(JsonValue scores)
    {
        string[] kinds = ["short", "long", "coop", "duel"];
        var played = kinds.Where(kind => scores[$"daily_{kind}_games"].Int > 0);
        return played.Select(kind => scores[$"daily_{kind}_score"].Int).DefaultIfEmpty().Max();
    }

    /// <summary>Fills the table with the player's results in each kind of match. The last row and the last column contain the totals.</summary>
    void DrawMyDailyResultPage()
    {
        title.Value = Lang.Get("profile_title_daily_result");
        string[] rules = ["short", "long", "coop", "duel"], results = ["2star", "1star", "0star", "skull"];
        var stats = Main.myData["stats"];
        int Count(string rule, string result) => stats[result == "friendly" ? $"friendly_{rule}" : $"ranked_{rule}_{result}"].Int;
        int[] CountsOf(string rule)
        {
            int[] counts = [.. results.Append("friendly").Select(result => rule == "sum" ? rules.Sum(kind => Count(kind, result)) : Count(rule, result))];
            return [.. counts, counts.Sum()];
        }
        SHEET.Fill("head", [0], (_, _) => { });
        SHEET.Fill("tally", [.. rules, "sum"], (row, rule) =>
        {
            row.Name = rule;
            row.Need<Icon>("Rule").IconName = rule == "sum" ? "scales" : "rules/" + rule;
            row.Need<Element>("cells").Fill("cell", CountsOf(rule), (cell, count) => cell.SetText("Value", CoopUtil.FormatNumbers(count)));
        });
    }
}
