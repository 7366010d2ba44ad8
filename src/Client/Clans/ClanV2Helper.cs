namespace Vexillora.Client.Clans;

/// <summary>
/// Stores the data of the player's clan and of the other clan that he is looking at, and opens their pages. It receives the server's messages
/// before the screens do.
/// </summary>
[PersistentComponent]
public sealed class ClanV2Helper : Component
{
    /// <summary>Seconds after which buttons are enabled again if the server doesn't reply.</summary>
    const double ReplyTimeout = 3;

    /// <summary>Bits of the field "flags" in a clan's data. <see cref="ClanFlags"/> explains them.</summary>
    [Flags]
    public enum Flags
    {
        CF_NAME_CHANGED = (int)ClanFlags.NameChanged,
        CF_NAME_CHECKED = (int)ClanFlags.NameChecked,
        CF_REJECT_MERGE = (int)ClanFlags.NoOffers,
        CF_MERGE_DISABLED = (int)ClanFlags.NeverMerges,
    }

    public const int maxClanMembers = ClanRules.MaxMembers;

    /// <summary>Screens that only players with a clan can open.</summary>
    static readonly string[] ownPages = ["ClanV2MyClan_InfoPage", "ClanV2MyClan_ResultPage", "ClanV2MyClan_MemberRecommenderPage", "ClanV2Inventory"];

    [ResetOn(ResetEvent.Login)] static JsonValue ownClan = JsonValue.Missing, ownEntry = JsonValue.Missing;
    /// <summary>Latest data of another clan that the server has sent, usually of the clan that the player is looking at.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue externalClanData = JsonValue.Missing;
    /// <summary>Unused, because the server never sends a "clan_merge_list" message. Clans for a merger arrive as an ordinary list of clans.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static JsonValue clanMergeListData = JsonValue.Missing;
    /// <summary>Id of the other clan that the player is looking at.</summary>
    [ResetOn(ResetEvent.Login)] public static int externalClanId;

    /// <summary>
    /// Whether the player has just joined a clan, has asked to join one, or has withdrawn his request. The next update of his data then calls
    /// <see cref="OpenClans"/>.
    /// </summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool justJoinedAClan, justRequestedAClan, clanRequestRevoke;

    /// <summary>Id of the lock with which this class has disabled all buttons. It is needed to enable them again.</summary>
    static int buttonLock;

    /// <summary>Data of the player's clan; <see cref="JsonValue.Missing"/> if he has none, or until they have loaded.</summary>
    public static JsonValue myClanData { get => IsOwn(ownClan) ? ownClan : JsonValue.Missing; set => ownClan = value; }

    /// <summary>The player's own entry in the member list of his clan.</summary>
    public static JsonValue myClanDataMyUser { get => IsOwn(ownClan) ? ownEntry : JsonValue.Missing; set => ownEntry = value; }

    static bool IsOwn(JsonValue clan) => clan["id"].Int is > 0 and var id && id == Main.myData["clanid"].Int;

    public static bool HasFlag(JsonValue clan, Flags flag) => (clan["flags"].Int & (int)flag) != 0;

    /// <summary>
    /// Opens the player's clan. If he has none, opens the clan that has invited him or that he has asked to join, otherwise the list of clans. Players
    /// who are in a match, or wait for one with friends or in a tournament, stay there.
    /// </summary>
    public static void OpenClans()
    {
        if (Main.IsMatchOpen || Main.IsLobby(Main.NextScene))
        {
            Main.BroadcastToAll("OnClanRelationChanged"); // updates the profile, if he has opened one from the chat there
            return;
        }
        if (Main.myData["clanid"].Int > 0)
        {
            Main.ChangeScene("ClanV2MyClan_InfoPage");
            return;
        }
        var invite = Main.myData["claninvite"].Int;
        var request = Main.myData["clanrequest"].Int;
        externalClanId = invite > 0 ? invite : Math.Max(0, request);
        Main.ChangeScene(externalClanId > 0 ? "ClanV2ExternalClanPage" : "ClanV2MyClan_ListOfClans");
    }

    /// <summary>
    /// Calls <see cref="OpenClans"/>, and removes all earlier clan pages from the history. They no longer fit after the player has founded, joined
    /// or left a clan.
    /// </summary>
    public static void ReopenClans()
    {
        Main.history.RemoveAll(screen => screen.StartsWith("ClanV2", StringComparison.Ordinal));
        OpenClans();
    }

    /// <summary>
    /// Requests a clan's data, which the server sends as a "clandata" message. "buttonsDisable" disables all buttons until then, for three seconds at
    /// most.
    /// </summary>
    public static void LoadClanData(int id, bool buttonsDisable)
    {
        if (id <= 0) return;
        if (buttonsDisable) LockButtons();
        LoadingRibbon.Show();
        ConnectionManager.SendGetClanData(id);
    }

    /// <summary>Requests a ranking of clans.</summary>
    /// <param name="rlId">Id of the ranking, such as "rl_clan_act_week" (this week) or "rl_clan_alltime_act_season" (best seasons ever).</param>
    /// <param name="langId">Number of the language whose clans are listed, or 99 for all clans.</param>
    public static void LoadClanList(string rlId, int langId) => Load(() => ConnectionManager.SendRanklist(rlId, langId));

    /// <summary>Searches for clans by name, or by their rules for new members.</summary>
    /// <param name="name">Part of the clan's name. If it isn't empty, the server ignores all other parameters.</param>
    /// <param name="selectedCondition">Rule of the clans to find: 1 for clans that accept requests, 2 for clans that everybody can join.</param>
    /// <param name="selectedLvl">Soldier level of the player who wants to join. Clans that require a higher level aren't found.</param>
    /// <param name="langid">Number of the clan's language, or 99 for any.</param>
    public static void LoadClanSearchList(string name, int selectedCondition, int selectedLvl, int langid) =>
        Load(() => ConnectionManager.SendClanSearch(name, selectedCondition, selectedLvl, langid));

    public static void LoadClanMerge() => Load(ConnectionManager.SendClanMerge);

    /// <summary>Requests players without a clan whose soldiers have a level in this range.</summary>
    public static void LoadClanMemberRecommender(int min, int max) => Load(() => ConnectionManager.SendClanMemberRecommender(min, max));

    /// <summary>Sends a request, and disables all buttons until the server replies, but for three seconds at most.</summary>
    static void Load(Action request)
    {
        LoadingRibbon.Show();
        LockButtons();
        request();
    }

    /// <summary>Disables all buttons until the server replies, but for three seconds at most.</summary>
    public static void LockButtons() => buttonLock = CoopUtil.DisableButtons(ReplyTimeout);

    public static void DestroyClan(int id) => ConnectionManager.SendDestroyClan(id);

    /// <summary>Tells the server whether the player's clan refuses offers to merge.</summary>
    public static void SendClanSetFlag(bool rejectMerge) => ConnectionManager.ClanSetFlag("merge_disabled", rejectMerge);

    public static void SendClanMergeRequest(int clanId) => ConnectionManager.SendClanMergeRequest(clanId);
    public static void SendClanMergeReject(int clanId) => ConnectionManager.SendClanMergeReject(clanId);
    public static void SendClanMergeAccept(int clanId) => ConnectionManager.SendClanMergeAccept(clanId);
    public static void SendClanMergeRevoke(int clanId) => ConnectionManager.SendClanMergeRevoke(clanId);

    /// <summary>Returns the rank of a member of the player's clan, from 0 (plain member) to 3 (leader).</summary>
    public static int GetMyClanMemberRank(int id) => FindMember(myClanData, id)["rank"].Int;

    static JsonValue FindMember(JsonValue clan, int id) => clan["members"].FirstOrDefault(member => member["userid"].Int == id) ?? JsonValue.Missing;

    /// <summary>Gems for clans in the first 100 positions of the ranking.</summary>
    static readonly ClanRangeDataV2[] rankRewards =
        [.. ClanRules.Places.Select((row, i) => new ClanRangeDataV2(row.Place, ClanRules.Places[Math.Max(0, i - 1)].Place, row.Emerald, row.Sapphire, row.Ruby))];

    /// <summary>
    /// Gems for all clans after position 100 in the ranking. They depend on the clan's stars (0 to 7), which "position" and "nextPosition" hold here.
    /// </summary>
    static readonly ClanRangeDataV2[] starRewards =
        [.. ClanRules.Stars.Select((row, stars) => new ClanRangeDataV2(stars, Math.Min(stars + 1, 7), row.Emerald, row.Sapphire, row.Ruby))];

    /// <summary>Returns the gems that a clan earns for its position in the ranking. Only the first 100 positions bring gems.</summary>
    public static ClanRangeDataV2 GetClanPositionRange(int position) =>
        position < 1 ? default : rankRewards.FirstOrDefault(range => position <= range.position);

    /// <summary>
    /// Returns the gems that a clan earns for its stars (0 to 7, for the gold that it has won in a week). Only clans after position 100 in the
    /// ranking get these gems.
    /// </summary>
    public static ClanRangeDataV2 GetClanRewardFromStarsUnder100(int star) => starRewards[Math.Clamp(star, 0, 7)];

    void OnClanData(JsonValue clan)
    {
        if (IsOwn(clan)) (ownClan, ownEntry) = (clan, FindMember(clan, Main.myData["userid"].Int));
        else externalClanData = clan;
        EndWaiting();
    }

    void OnClanMergeList(JsonValue list)
    {
        clanMergeListData = list;
        Main.TraceLog("Merge list count: " + list["clanlist"].Count);
    }

    /// <summary>Requests the data of the player's clan after he has followed an invitation to a room, where friends meet for a match.</summary>
    void OnInvitationFollowed()
    {
        if (myClanData == null) LoadClanData(Main.myData["clanid"].Int, false);
    }

    void OnClanListData() => EndWaiting();
    void OnRanklistData() => EndWaiting();
    void OnClanMemberRecommenderData() => EndWaiting();

    /// <summary>Enables the buttons that this class has disabled, and hides the loading indicator.</summary>
    public static void EndWaiting()
    {
        CoopUtil.EndLock(buttonLock);
        LoadingRibbon.Hide();
    }

    void OnMyDataChanged()
    {
        var page = Main.NextScene;
        if (page.Contains("ClanV2")) CoopUtil.ReEnableButtons();
        var clan = Main.myData["clanid"].Int;
        var hasLeftClan = clan <= 0 && ownPages.Contains(page);
        var hasJoinedClan = clan > 0 && clan == externalClanId && page.StartsWith("ClanV2ExternalClan", StringComparison.Ordinal);
        var isCommandAccepted = justJoinedAClan || justRequestedAClan || clanRequestRevoke;
        if (!hasLeftClan && !hasJoinedClan && !isCommandAccepted) return;
        // OpenAfterChange is called later, because it resets justJoinedAClan. Until all components have handled this message, that flag keeps the
        // home screen from showing rewards.
        if (!IsCallPending(nameof(OpenAfterChange))) CallLater(nameof(OpenAfterChange), 0);
    }

    /// <summary>Opens the clan pages after the player has joined or left a clan, or has sent or withdrawn a request to join one.</summary>
    void OpenAfterChange()
    {
        var hasOnlyRequested = justRequestedAClan;
        justJoinedAClan = false;
        justRequestedAClan = false;
        clanRequestRevoke = false;
        if (hasOnlyRequested) OpenClans(); // "Back" still leads to the list in which he has found the clan
        else ReopenClans();
    }

    /// <summary>
    /// Clears the data of the player's clan after he has left or deleted it, and opens another clan page. "answer" begins with the result, such as
    /// "CLAN_LEAVE_OK".
    /// </summary>
    void HandleBackendClanResponse(string[] answer)
    {
        if (answer[0] is not ("CLAN_LEAVE_OK" or "CLAN_DESTROY_OK")) return;
        myClanData = JsonValue.Missing;
        if (answer[0] == "CLAN_DESTROY_OK") externalClanId = 0;
        ReopenClans();
    }
}

/// <summary>Gems that a clan earns for its position in the ranking, or for its stars.</summary>
/// <param name="position">Last position that earns these gems, such as 10 for positions 4 to 10. In rewards for stars, the number of stars.</param>
/// <param name="nextPosition">Position that the clan must reach to earn more gems. In rewards for stars, the next number of stars.</param>
public readonly record struct ClanRangeDataV2(int position, int nextPosition, int emerald, int sapphire, int ruby)
{
    public string type => nameof(ClanRangeDataV2);
}
