namespace Vexillora.Client.Social;

/// <summary>Looks up players in the list of friends, foes and friend invitations, and requests a new list from the server after changes.</summary>
[PersistentComponent]
public sealed class FriendManager : Component
{
    /// <summary>
    /// Returns the player's friends and, if wanted, received friend invitations ("invites"), sent ones ("pending") and foes. All entries
    /// except friends have a field with their kind.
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

    /// <summary>After a new login, puts chat messages that may have been lost back into their text fields.</summary>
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
