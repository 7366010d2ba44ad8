using System.Globalization;

namespace Vexillora.Client.Net;

public class ClanCreateData(string command) : CommandRecord(command)
{
    public string name = "", intro = "";

    /// <summary>How players can join: 0 by invitation only, 1 after a request, 2 freely.</summary>
    public int join_mode;
    /// <summary>Level that players need to join the clan, from 1 to 25.</summary>
    public int join_level;

    /// <summary>Code of the clan's coat of arms (see <see cref="ClanShield"/>); 0 for a plain one.</summary>
    public long shield;
    public int langid;
}

public class ClanEditNameData() : CommandRecord("clan_setname") { public string name = ""; }
/// <summary>
/// Searches for clans ("clan_search"), or for clans with which the player's clan could merge ("clan_merge_search"). Only the first command uses the
/// fields; see <see cref="ConnectionManager.SendClanSearch"/>.
/// </summary>
public class ClanSearchData(string command) : CommandRecord(command) { public string name = ""; public int join_mode, join_level, langid; }
/// <summary>Requests a clan's data, or handles an offer to merge with that clan.</summary>
/// <param name="command">"clan_data", "clan_merge_request", "clan_merge_accept", "clan_merge_reject" or "clan_merge_revoke".</param>
public class ClanData(string command) : CommandRecord(command) { public int clanid; }
/// <summary>
/// Joins a clan ("clan_join"), asks to be admitted ("clan_request_send"), or reports the clan's name as offensive ("report_clan_name").
/// </summary>
public class ClanJoinData(string command) : CommandRecord(command) { public int clanid; }
/// <summary>Invites a player to the clan, answers his request, changes his rank or removes him.</summary>
/// <param name="command">
/// "clan_invite_send", "clan_invite_revoke", "clan_invite_reject", "clan_request_accept", "clan_request_reject", "clan_promote", "clan_demote" or
/// "clan_kick".
/// </param>
public class ClanAcceptRejectData(string command) : CommandRecord(command) { public int userid; }
public class ClanRevokeData() : CommandRecord("clan_request_revoke");
public class ClanLeaveData() : CommandRecord("clan_leave");
public class ClanDestroyData() : CommandRecord("clan_destroy") { public int userid, clanid, langid; }
/// <summary>Requests a clan that is recommended to the player.</summary>
public class ClanRecommendData() : CommandRecord("clan_recommend");
/// <summary>Requests players without a clan whose soldier has a level in this range.</summary>
public class ClanMemberRecommenderData() : CommandRecord("clan_member_recommender") { public int min_soldier, max_soldier; }

/// <summary>Part of ConnectionManager that sends commands about clans.</summary>
public partial class ConnectionManager
{
    /// <summary>Creates a clan.</summary>
    /// <param name="joinMode">How players can join: 0 by invitation only, 1 after a request, 2 freely.</param>
    /// <param name="joinLevel">Level that players need to join the clan, from 1 to 25.</param>
    /// <param name="shield">Code of the clan's coat of arms (see <see cref="ClanShield"/>), or null for a plain one.</param>
    public static void SendCreateClan(string name, string description, int joinMode, int joinLevel, string? shield) =>
        SendClan("clan_create", name, description, joinMode, joinLevel, shield);

    /// <summary>
    /// Changes the player's clan, with the parameters of <see cref="SendCreateClan"/>. The server ignores "name", which only
    /// <see cref="SendEditClanName"/> changes.
    /// </summary>
    public static void SendModifyClan(string name, string description, int joinMode, int joinLevel, string? shield) =>
        SendClan("clan_modify", name, description, joinMode, joinLevel, shield);

    static void SendClan(string command, string name, string description, int joinMode, int joinLevel, string? shield) => ConnV2.Send(new ClanCreateData(command)
    {
        name = name, intro = description, join_mode = joinMode, join_level = joinLevel,
        shield = shield is null ? 0 : long.Parse(shield, CultureInfo.InvariantCulture), langid = Lang.GetLangIdIndex(),
    });

    public static void SendEditClanName(string name) => ConnV2.Send(new ClanEditNameData { name = name });

    /// <summary>Searches for clans by name, or by who can join them.</summary>
    /// <param name="name">Part of the clan's name. If it isn't empty, the server ignores all other parameters.</param>
    /// <param name="joinMode">How players can join: 1 after a request, 2 freely.</param>
    /// <param name="joinLevel">Level of a player. Clans that require a higher level aren't found.</param>
    /// <param name="langid">Number of the clan's language, or 99 for any.</param>
    public static void SendClanSearch(string name, int joinMode, int joinLevel, int langid) =>
        ConnV2.Send(new ClanSearchData("clan_search") { name = name, join_mode = joinMode, join_level = joinLevel, langid = langid });

    /// <summary>Requests clans with which the player's clan could merge.</summary>
    public static void SendClanMerge() => ConnV2.Send(new ClanSearchData("clan_merge_search"));
    public static void SendGetClanData(int clanid) => ConnV2.Send(new ClanData("clan_data") { clanid = clanid });
    public static void SendGetClanRecommend() => ConnV2.Send(new ClanRecommendData());

    /// <summary>Requests players without a clan whose soldier has a level between "min" and "max".</summary>
    public static void SendClanMemberRecommender(int min, int max) => ConnV2.Send(new ClanMemberRecommenderData { min_soldier = min, max_soldier = max });

    public static void SendClanJoin(int clanid) => ConnV2.Send(new ClanJoinData("clan_join") { clanid = clanid });
    public static void SendClanRequest(int clanid) => ConnV2.Send(new ClanJoinData("clan_request_send") { clanid = clanid });
    public static void SendClanRequestRevoke() => ConnV2.Send(new ClanRevokeData());
    public static void SendClanInviteAccept(int clanid) => ConnV2.Send(new ClanJoinData("clan_join") { clanid = clanid });

    /// <summary>Declines a clan's invitation. In this command, "userid" contains the clan's id.</summary>
    public static void SendClanInviteReject(int clanid) => ConnV2.Send(new ClanAcceptRejectData("clan_invite_reject") { userid = clanid });

    /// <summary>Reports a clan's name as offensive.</summary>
    public static void SendClanReport(int clanid) => ConnV2.Send(new ClanJoinData("report_clan_name") { clanid = clanid });

    public static void SendClanRequestAccept(int userid) => ConnV2.Send(new ClanAcceptRejectData("clan_request_accept") { userid = userid });
    public static void SendClanRequestReject(int userid) => ConnV2.Send(new ClanAcceptRejectData("clan_request_reject") { userid = userid });
    public static void SendClanPromote(int userid) => ConnV2.Send(new ClanAcceptRejectData("clan_promote") { userid = userid });
    public static void SendClanDemote(int userid) => ConnV2.Send(new ClanAcceptRejectData("clan_demote") { userid = userid });
    public static void SendClanKick(int userid) => ConnV2.Send(new ClanAcceptRejectData("clan_kick") { userid = userid });
    public static void SendClanInvite(int userid) => ConnV2.Send(new ClanAcceptRejectData("clan_invite_send") { userid = userid });
    public static void SendClanInviteRevoke(int userid) => ConnV2.Send(new ClanAcceptRejectData("clan_invite_revoke") { userid = userid });

    public static void SendLeaveClan() => ConnV2.Send(new ClanLeaveData());

    public static void SendDestroyClan(int clanid) =>
        ConnV2.Send(new ClanDestroyData { userid = Main.myData["userid"].Int, clanid = clanid, langid = Lang.GetLangIdIndex() });

    public static void SendClanMergeRequest(int clanid) => ConnV2.Send(new ClanData("clan_merge_request") { clanid = clanid });
    public static void SendClanMergeReject(int clanid) => ConnV2.Send(new ClanData("clan_merge_reject") { clanid = clanid });
    public static void SendClanMergeAccept(int clanid) => ConnV2.Send(new ClanData("clan_merge_accept") { clanid = clanid });
    public static void SendClanMergeRevoke(int clanid) => ConnV2.Send(new ClanData("clan_merge_revoke") { clanid = clanid });

    /// <summary>Changes a setting of the clan. The only "flag" is "merge_disabled", which refuses other clans' offers to merge.</summary>
    public static void ClanSetFlag(string flag, bool state) => ConnV2.Send(new FlagData("clan_setflag") { flag = flag, state = state });
    /// <summary>
    /// Pays from the clan's treasury, so that all members can use a booster (help in matches) for free for a day. "item" is its kind, such as "half".
    /// </summary>
    public static void SendClanExchange(string item) => ConnV2.Send(new ExchangeData("clan_exchange") { booster = item });
}
