namespace Vexillora.Client.Clans;

/// <summary>
/// The clans that the client knows of, the player's own and the one being looked at, and the way to their pages. It hears every
/// message before the screens do, so they find fresh records here.
/// </summary>
[Lasting]
public sealed class ClanV2Helper : Component
{
    const double Patience = 3;

    /// <summary>The bits of a clan's "flags".</summary>
    [Flags]
    public enum Flags { CF_NAME_CHANGED = 1, CF_NAME_CHECKED = 2, CF_REJECT_MERGE = 4, CF_MERGE_DISABLED = 8 }

    public const int maxClanMembers = 40;

    /// <summary>Pages that only members see.</summary>
    static readonly string[] ownPages = ["ClanV2MyClan_InfoPage", "ClanV2MyClan_ResultPage", "ClanV2MyClan_MemberRecommenderPage", "ClanV2Inventory"];

    [Belongs(Of.Login)] static JsonValue ownClan = JsonValue.Missing, ownEntry = JsonValue.Missing;
    [Belongs(Of.Login)] public static JsonValue externalClanData = JsonValue.Missing;
    [Belongs(Of.Run)] public static JsonValue clanMergeListData = JsonValue.Missing;
    [Belongs(Of.Login)] public static int externalClanId;

    /// <summary>What the server has just agreed to; the next news about the player lead on.</summary>
    [Belongs(Of.Run)] public static bool justJoinedAClan, justRequestedAClan, clanRequestRevoke;

    /// <summary>The lock of the buttons that a question about clans has set last.</summary>
    static int buttonLock;

    /// <summary>The player's clan; missing while he has none, or another one than the record tells of.</summary>
    public static JsonValue myClanData { get => IsOwn(ownClan) ? ownClan : JsonValue.Missing; set => ownClan = value; }

    /// <summary>The player among its members.</summary>
    public static JsonValue myClanDataMyUser { get => IsOwn(ownClan) ? ownEntry : JsonValue.Missing; set => ownEntry = value; }

    static bool IsOwn(JsonValue clan) => clan["id"].Int is > 0 and var id && id == Main.myData["clanid"].Int;

    public static bool Has(JsonValue clan, Flags flag) => (clan["flags"].Int & (int)flag) != 0;

    /// <summary>Opens the own clan, one that waits for an answer, or the list of all.</summary>
    public static void OpenClans()
    {
        if (Main.myData["clanid"].Int > 0)
        {
            Main.ChangeScene("ClanV2MyClan_InfoPage");
            return;
        }
        var (invite, request) = (Main.myData["claninvite"].Int, Main.myData["clanrequest"].Int);
        externalClanId = invite > 0 ? invite : Math.Max(0, request);
        Main.ChangeScene(externalClanId > 0 ? "ClanV2ExternalClanPage" : "ClanV2MyClan_ListOfClans");
    }

    /// <summary>Asks the server for a clan; it comes as a "clandata" message.</summary>
    public static void LoadClanData(int id, bool buttonsDisable)
    {
        if (id <= 0) return;
        if (buttonsDisable) LockButtons();
        LoadingRibbon.Show();
        ConnectionManager.SendGetClanData(id);
    }

    public static void LoadClanList(string rlId, int langId) => Load(() => ConnectionManager.SendRanklist(rlId, langId));
    public static void LoadClanSearchList(string name, int selectedCondition, int selectedLvl, int langid) =>
        Load(() => ConnectionManager.SendClanSearch(name, selectedCondition, selectedLvl, langid));
    public static void LoadClanMerge() => Load(ConnectionManager.SendClanMerge);
    public static void LoadClanMemberRecommender(int min, int max) => Load(() => ConnectionManager.SendClanMemberRecommender(min, max));

    static void Load(Action ask)
    {
        LoadingRibbon.Show();
        LockButtons();
        ask();
    }

    /// <summary>Nothing can be pressed until the clan's answer comes, or for three seconds.</summary>
    public static void LockButtons() => buttonLock = CoopUtil.DisableButtons(Patience);

    public static void DestroyClan(int id) => ConnectionManager.SendDestroyClan(id);
    public static void SendClanSetFlag(bool rejectMerge) => ConnectionManager.ClanSetFlag("merge_disabled", rejectMerge);
    public static void SendClanMergeRequest(int clanId) => ConnectionManager.SendClanMergeRequest(clanId);
    public static void SendClanMergeReject(int clanId) => ConnectionManager.SendClanMergeReject(clanId);
    public static void SendClanMergeAccept(int clanId) => ConnectionManager.SendClanMergeAccept(clanId);
    public static void SendClanMergeRevoke(int clanId) => ConnectionManager.SendClanMergeRevoke(clanId);

    /// <summary>A member's rank in the own clan, from 0 to 3.</summary>
    public static int GetMyClanMemberRank(int id) => Member(myClanData, id)["rank"].Int;

    static JsonValue Member(JsonValue clan, int id) => clan["members"].FirstOrDefault(member => member["userid"].Int == id) ?? JsonValue.Missing;

    static readonly ClanRangeDataV2[] places =
    [
        new(1, 1, 15, 5, 3), new(3, 1, 14, 5, 3), new(10, 3, 13, 5, 3), new(20, 10, 12, 4, 3), new(30, 20, 11, 4, 3),
        new(40, 30, 10, 4, 2), new(50, 40, 9, 3, 2), new(100, 50, 8, 3, 2),
    ];

    // Their place is the number of stars.
    static readonly ClanRangeDataV2[] stars =
        [new(0, 1, 0, 0, 0), new(1, 2, 1, 1, 1), new(2, 3, 2, 1, 1), new(3, 4, 3, 1, 1), new(4, 5, 4, 2, 1), new(5, 6, 5, 2, 1), new(6, 7, 6, 2, 2), new(7, 7, 7, 3, 2)];

    /// <summary>What a clan's place in the ranklist is worth.</summary>
    public static ClanRangeDataV2 GetClanPositionRange(int position) =>
        position < 1 ? default : places.FirstOrDefault(range => position <= range.position);

    /// <summary>What its stars are worth to a clan that has no place among the first hundred.</summary>
    public static ClanRangeDataV2 GetClanRewardFromStarsUnder100(int star) => stars[Math.Clamp(star, 0, 7)];

    void OnClanData(JsonValue clan)
    {
        if (IsOwn(clan)) (ownClan, ownEntry) = (clan, Member(clan, Main.myData["userid"].Int));
        else externalClanData = clan;
        Answered();
    }

    void OnClanMergeList(JsonValue list)
    {
        clanMergeListData = list;
        Main.TraceLog("Merge list count: " + list["clanlist"].Count);
    }

    /// <summary>The way led past the home screen, which asks for the clan else.</summary>
    void OnInvitationFollowed()
    {
        if (myClanData == null) LoadClanData(Main.myData["clanid"].Int, false);
    }

    void OnClanListData() => Answered();
    void OnRanklistData() => Answered();
    void OnClanMemberRecommenderData() => Answered();

    /// <summary>News of a clan also come unasked: what somebody else has locked stays locked.</summary>
    public static void Answered()
    {
        CoopUtil.EndLock(buttonLock);
        LoadingRibbon.Hide();
    }

    void OnMyDataChanged()
    {
        var page = Main.NextScene;
        if (page.Contains("ClanV2")) CoopUtil.ReEnableButtons();
        var clan = Main.myData["clanid"].Int;
        var isOut = clan <= 0 && ownPages.Contains(page);
        var isIn = clan > 0 && clan == externalClanId && page.StartsWith("ClanV2ExternalClan", StringComparison.Ordinal);
        // Home holds back rewards while the player joins: everybody hears of it before it is over.
        if ((isOut || isIn || justJoinedAClan || justRequestedAClan || clanRequestRevoke) && !IsCallPending(nameof(GoOn))) CallLater(nameof(GoOn), 0);
    }

    void GoOn()
    {
        (justJoinedAClan, justRequestedAClan, clanRequestRevoke) = (false, false, false);
        OpenClans();
    }

    /// <param name="answer">What has become of it, and the clan's id.</param>
    void HandleBackendClanResponse(string[] answer)
    {
        if (answer[0] is not ("CLAN_LEAVE_OK" or "CLAN_DESTROY_OK")) return;
        myClanData = JsonValue.Missing;
        if (answer[0] == "CLAN_DESTROY_OK") externalClanId = 0;
        OpenClans();
    }
}

/// <summary>Places (or stars) up to this one earn the same gems; the next better band begins at the next position.</summary>
public readonly record struct ClanRangeDataV2(int position, int nextPosition, int emerald, int sapphire, int ruby)
{
    public string type => nameof(ClanRangeDataV2);
}
