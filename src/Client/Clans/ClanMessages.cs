namespace Vexillora.Client.Clans;

/// <summary>Passes the server's messages about clans to the screens.</summary>
static class ClanMessages
{
    [HandlesMessage("clandata")] static void HandleClan(JsonValue clan) => Main.BroadcastToAll("OnClanData", clan);
    [HandlesMessage("clan_merge_list")] static void HandleMergeList(JsonValue clans) => Main.BroadcastToAll("OnClanMergeList", clans);

    [HandlesMessage("clan_member_recommender_list")]
    static void HandleRecommendedMembers(JsonValue players) => Main.BroadcastToAll("OnClanMemberRecommenderData", players);

    [HandlesMessage("clanlist")]
    static void HandleClanList(JsonValue list)
    {
        Main.clanlistData = list;
        Main.BroadcastToAll("OnClanListData", list);
    }

    [HandlesMessage("clan_recommend")]
    static void HandleRecommendedClan(JsonValue clans)
    {
        Main.clanRecommendData = clans;
        Main.BroadcastToAll("OnClanRecommend", clans);
    }
}
