namespace Vexillora.Client.Clans;

/// <summary>Passes the server's messages about clans to the screens.</summary>
static class ClanMessages
{
    [Told("clandata")] static void TakeClan(JsonValue clan) => Main.BroadcastToAll("OnClanData", clan);
    [Told("clanlist")] static void TakeList(JsonValue list) => Main.BroadcastToAll("OnClanListData", Main.clanlistData = list);
    [Told("clan_recommend")] static void TakeRecommended(JsonValue clans) => Main.BroadcastToAll("OnClanRecommend", Main.clanRecommendData = clans);
    [Told("clan_member_recommender_list")] static void TakeCandidates(JsonValue players) => Main.BroadcastToAll("OnClanMemberRecommenderData", players);
    [Told("clan_merge_list")] static void TakeMergers(JsonValue clans) => Main.BroadcastToAll("OnClanMergeList", clans);
}
