namespace Vexillora.Client.Social;

/// <summary>
/// Finds players in the lists of friends, foes (blocked players) and friend invitations. Requests new lists from the server when they have
/// changed.
/// </summary>
[PersistentComponent]
public sealed class FriendManager : Component
{
    /// <summary>
    /// Returns the player's friends. The parameters add other players, marked with "invite" (has invited the player), "pending" (was invited) or
    /// "foe" (is blocked).
    /// </summary>
    public static List<JsonValue> GetFriendList(bool invites, bool pending, bool foes) =>
    [
        .. invites ? GetMarked("invites", "invite") : [],
        .. Main.friendlistData["friends"],
        .. foes ? GetMarked("foes", "foe") : [],
        .. pending ? GetMarked("pending", "pending") : [],
    ];

    public static List<JsonValue> GetOnlineFriendList() => [.. Main.friendlistData["friends"].Where(friend => friend["online"].Bool)];
    /// <summary>Whether a player is a friend. With "pending" or "foes", also returns true for invited or blocked players.</summary>
    public static bool IsMyFriend(int userid, bool pending, bool foes) => GetFriendList(false, pending, foes).Exists(entry => entry["id"].Int == userid);
    public static bool IsMyFoe(int userid) => Find("foes", userid).Exists;
    public static bool HasUnreadMsgFrom(int userid) => Find("friends", userid)["unread"].Bool;

    /// <summary>Returns the number of friends whose messages the player hasn't read.</summary>
    public static int GetUnreadMsgCount() => Main.friendlistData["friends"].Count(friend => friend["unread"].Bool);
    public static int GetInvitesCount() => Main.friendlistData["invites"].Count;

    /// <summary>Returns the code of the friend invitation that a player has sent to the current player; empty if there is none.</summary>
    public static string GetInviteCode(int userid) => Find("invites", userid)["code"].Text;

    /// <summary>Returns the code of the friend invitation that the current player has sent to a player; empty if there is none.</summary>
    public static string GetPendingCode(int userid) => Find("pending", userid)["code"].Text;

    static JsonValue Find(string list, int userid) => Main.friendlistData[list].FirstOrDefault(entry => entry["id"].Int == userid) ?? JsonValue.Missing;

    /// <summary>Returns the players in one of the server's lists, each marked with an additional field.</summary>
    /// <param name="list">
    /// Name of the list: "invites" (invitations that the player has received), "pending" (invitations that he has sent) or "foes" (blocked players).
    /// </param>
    /// <param name="mark">Name of the additional field, such as "foe". Its value is always true.</param>
    static IEnumerable<JsonValue> GetMarked(string list, string mark)
    {
        foreach (var entry in Main.friendlistData[list])
        {
            entry[mark] = true;
            yield return entry;
        }
    }

    /// <summary>Restores unconfirmed chat messages as drafts, because they may not have reached the server.</summary>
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
