namespace Vexillora.Client.Social;

/// <summary>Finds players in the last list of friends, foes and invitations, and requests a new list when it has changed.</summary>
[PersistentComponent]
public sealed class FriendManager : Component
{
    /// <summary>
    /// Returns the player's friends and, if wanted, received invitations ("invites"), foes, and sent invitations without an answer ("pending").
    /// All except friends are marked with their kind.
    /// </summary>
    public static List<JsonValue> GetFriendList(bool invites, bool pending, bool foes) =>
    [
        .. invites ? Marked("invites", "invite") : [],
        .. Main.friendlistData["friends"],
        .. foes ? Marked("foes", "foe") : [],
        .. pending ? Marked("pending", "pending") : [],
    ];

    public static List<JsonValue> GetOnlineFriendList() => [.. Main.friendlistData["friends"].Where(friend => friend["online"].Bool)];
    public static bool IsMyFriend(int userid, bool pending, bool foes) => GetFriendList(false, pending, foes).Exists(entry => entry["id"].Int == userid);
    public static bool IsMyFoe(int userid) => Find("foes", userid).Exists;
    public static bool HasUnreadMsgFrom(int userid) => Find("friends", userid)["unread"].Bool;
    public static int GetUnreadMsgCount() => Main.friendlistData["friends"].Count(friend => friend["unread"].Bool);
    public static int GetInvitesCount() => Main.friendlistData["invites"].Count;
    public static string GetInviteCode(int userid) => Find("invites", userid)["code"].Text;
    public static string GetPendingCode(int userid) => Find("pending", userid)["code"].Text;

    static JsonValue Find(string list, int userid) => Main.friendlistData[list].FirstOrDefault(entry => entry["id"].Int == userid) ?? JsonValue.Missing;

    static IEnumerable<JsonValue> Marked(string list, string mark)
    {
        foreach (var entry in Main.friendlistData[list])
        {
            entry[mark] = true;
            yield return entry;
        }
    }

    /// <summary>After a new login, returns chat messages that the server may not have received to the fields where they were typed.</summary>
    void OnPlayerReady() => ChatHub.RestoreUnconfirmed();

    void OnFriendlistChanged()
    {
        Main.TraceLog("OnFriendlistChanged");
        if (Main.clientState == "CLIENT_READY") ConnectionManager.SendFriendList();
    }

    void OnFriendOnlineChanged()
    {
        Main.TraceLog("OnFriendOnlineChanged");
        if (Main.clientState == "CLIENT_READY") ConnectionManager.SendFriendListUpdate();
    }
}
