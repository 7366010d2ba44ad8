/*
 * Checks how FriendManager answers questions about the lists in the static Main.friendlistData,
 * and when the client asks the server for a new list. The tests assign that field directly, so the
 * lookups need no connection; the last test sends notifications through ReceiveMessage and counts
 * the requests in Trace.
 */
namespace Vexillora.Pieces.Tests;

public class FriendTests : ClientTest
{
    protected override string Configuration => "{}";

    /// <summary>
    /// Carl is both friend and foe, Bence alone is online and has an unread message, and the last
    /// pending entry has only a code, with id 0 and no name.
    /// </summary>
    const string List = """
        {"type":"friend_list",
         "invites":[{"id":1,"name":"Anna","code":"A1"}],
         "friends":[{"id":2,"name":"Bence","online":true,"unread":true},{"id":3,"name":"Carl","online":false}],
         "foes":[{"id":4,"name":"Dora"},{"id":3,"name":"Carl"}],
         "pending":[{"id":5,"name":"Emil","code":"E5"},{"id":0,"name":"","code":"X9"}]}
        """;

    /// <summary>
    /// Marks an entry with ? for an invitation, ! for a foe and … for pending. The JSON above has
    /// none of these three fields, so GetFriendList must have added them.
    /// </summary>
    static string Names(IEnumerable<JsonValue> entries) =>
        string.Join(' ', entries.Select(entry => entry["name"].Text + (entry["invite"].Bool ? "?" : "") + (entry["foe"].Bool ? "!" : "") + (entry["pending"].Bool ? "…" : "")));

    [Fact]
    public void The_friend_list_is_sorted_and_marks_invitations_and_blocked_players()
    {
        Main.friendlistData = JsonValue.Parse(List);
        Assert.Equal("Bence Carl", Names(FriendManager.GetFriendList(false, false, false)));
        // The order is invitations, friends, foes, pending. Carl appears twice, marked only as a
        // foe the second time, and the nameless entry is a lone "…".
        Assert.Equal("Anna? Bence Carl Dora! Carl! Emil… …", Names(FriendManager.GetFriendList(true, true, true)));
        Assert.Equal("Bence", Names(FriendManager.GetOnlineFriendList()));
        Assert.Equal((1, 1), (FriendManager.GetUnreadMsgCount(), FriendManager.GetInvitesCount()));
    }

    /// <summary>
    /// Carl, number 3, shows that blocking doesn't end a friendship. Number 5 counts as a friend
    /// only when pending players are included, number 4 only when foes are.
    /// </summary>
    [Theory]
    [InlineData(1, false, false, false, false, false, "A1", "")] // has invited the current player
    [InlineData(2, true, true, true, false, true, "", "")] // friend who has sent an unread message
    [InlineData(3, true, true, true, true, false, "", "")] // blocked friend
    [InlineData(4, false, false, true, true, false, "", "")] // blocked player who isn't a friend
    [InlineData(5, false, true, false, false, false, "", "E5")] // was invited by the current player
    [InlineData(6, false, false, false, false, false, "", "")] // in none of the lists
    public void The_friend_list_knows_the_relation_to_each_player(int id, bool friend, bool orPending, bool orFoe, bool foe, bool unread, string invite, string pending)
    {
        Main.friendlistData = JsonValue.Parse(List);
        Assert.Equal((friend, orPending, orFoe), (FriendManager.IsMyFriend(id, false, false), FriendManager.IsMyFriend(id, true, false), FriendManager.IsMyFriend(id, false, true)));
        Assert.Equal((foe, unread, invite, pending), (FriendManager.IsMyFoe(id), FriendManager.HasUnreadMsgFrom(id), FriendManager.GetInviteCode(id), FriendManager.GetPendingCode(id)));

        // Without data the answers must be false, an empty text or an empty list, not an
        // exception.
        Main.friendlistData = JsonValue.Missing; // before the first friend list has arrived
        Assert.False(FriendManager.IsMyFriend(id, true, true) || FriendManager.IsMyFoe(id) || FriendManager.HasUnreadMsgFrom(id));
        Assert.Equal("", FriendManager.GetInviteCode(id) + FriendManager.GetPendingCode(id) + Names(FriendManager.GetFriendList(true, true, true)));
    }

    [Fact]
    public void A_changed_friend_list_is_requested_only_after_the_start()
    {
        // The order of the states matters because Trace accumulates: no request before the client
        // is ready, then one for each of the two notices.
        foreach (var (state, asked) in new[] { ("LOGIN_READY", 0), ("CLIENT_READY", 2) })
        {
            Main.clientState = state;
            foreach (var notice in new[] { "friend_list_changed", "friend_online_changed" }) ReceiveMessage($$"""{"type":"notification","notification":"{{notice}}"}""");
            Wait(.1);
            Assert.Equal(asked, Trace.Count(line => line.Contains("Send") && line.Contains("\"friend_list\"")));
        }
        // A change of online status asks for a partial update, told apart by this extra field.
        Assert.Contains(Trace, line => line.Contains("\"friend_list\"") && line.Contains("\"update\":\"online\""));
    }
}
