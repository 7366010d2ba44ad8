namespace Vexillora.Areas.Tests.Social;

/// <summary>Tests the friendship with a computer player, with the real client and server.</summary>
public sealed class FriendTests
{
    [Fact]
    public void A_friend_replies_and_is_still_a_friend_after_a_restart()
    {
        using var session = new GameSession();
        var friend = AddFriend(session);
        Open();
        session.Type("inputBox", "Are you a robot?");
        session.Press(Key.Enter);
        session.WaitUntil(() => session.Texts.Contains("Are you a robot?"));
        session.RunTestOrder("""{"do":"company"}""");
        session.WaitUntil(() => session.Texts.Any(text => text.Contains("tin robot")));
        session.Wait(1);
        session.WaitUntil(() => FriendManager.GetUnreadMsgCount() == 0); // otherwise the next message would be marked as read too

        session.Click("homeBtn");
        session.WaitUntil("HomeScene");
        session.RunTestOrder($$"""{"do":"resident","userid":{{friend["id"].Int}},"command":"friend_message","ask":{"friendid":$me,"message":"Good night!"} }""");
        session.WaitUntil(() => session.IsShown("msgNotif"));

        session.CloseClient();
        session.StartClient();
        session.WaitUntil("HomeScene");
        session.WaitUntil(() => FriendManager.HasUnreadMsgFrom(friend["id"].Int));
        session.Click("fm_community");
        session.WaitUntil("CommunityScene");
        Open();
        session.WaitUntil(() => session.Texts.Contains("Good night!") && session.Texts.Contains("Are you a robot?"));
        session.WaitUntil(() => FriendManager.GetUnreadMsgCount() == 0);

        void Open() => OpenTalk(session, friend);
    }

    /// <summary>Gives the player a friend, and opens the list of friends in the chat. Returns the friend.</summary>
    static JsonValue AddFriend(GameSession session)
    {
        session.RunTestOrder("""{"do":"player","userid":$me,"set":{"Trials":[]}}""");
        session.RunTestOrder("""{"do":"friends","userid":$me,"friends":1}""");
        session.WaitUntil(() => FriendManager.GetFriendList(false, false, false).Count == 1);
        session.Click("fm_community");
        session.WaitUntil("CommunityScene");
        session.Click("FRIENDS");
        return FriendManager.GetFriendList(false, false, false)[0];
    }

    static void OpenTalk(GameSession session, JsonValue friend) =>
        session.Click(row => row.Get<Button>() is not null && row.Children.OfType<Text>().Any(text => text.Name == "TXT" && text.Value == friend["name"].Text), "the friend");

    [Fact]
    public void No_message_is_lost_on_either_side_of_a_broken_connection()
    {
        using var session = new GameSession();
        var friend = AddFriend(session);
        OpenTalk(session, friend);
        session.Wait(.5);
        session.RunTestOrder("""{"do":"answer","command":"friend_message"}"""); // the message never reaches the server
        session.Type("inputBox", "Are you there?");
        session.Press(Key.Enter);
        session.Wait(.5);
        Assert.Equal("", session.GetShown<TextField>("inputBox").Value);
        session.RunTestOrder("""{"do":"disconnect","userid":$me}""");
        session.RunTestOrder($$"""{"do":"resident","userid":{{friend["id"].Int}},"command":"friend_message","ask":{"friendid":$me,"message":"Where have you gone?"} }""");
        session.LoseConnection();
        session.WaitUntil("HomeScene");
        session.Wait(1);
        Assert.True(FriendManager.HasUnreadMsgFrom(friend["id"].Int));
        session.Click("fm_community");
        session.WaitUntil("CommunityScene");
        OpenTalk(session, friend);
        session.WaitUntil(() => session.Texts.Contains("Where have you gone?"));
        Assert.Equal("Are you there?", session.GetShown<TextField>("inputBox").Value);
    }
}
