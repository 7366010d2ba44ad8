namespace Vexillora.Areas.Tests.Social;

/// <summary>Tests the friendship with a computer player, with the real client and server.</summary>
public sealed class FriendTests
{
    [Fact]
    public void A_friend_replies_and_is_still_a_friend_after_a_restart()
    {
        using var session = new GameSession();
        var friend = Meet(session);
        Open();
        session.Type("inputBox", "Are you a robot?");
        session.Press(Key.Enter);
        session.Until(() => session.Texts.Contains("Are you a robot?"));
        session.Order("""{"do":"company"}""");
        session.Until(() => session.Texts.Any(text => text.Contains("tin robot")));
        session.Wait(1);
        session.Until(() => FriendManager.GetUnreadMsgCount() == 0); // otherwise the next message would be marked as read too

        session.Click("homeBtn");
        session.Until("HomeScene");
        session.Order($$"""{"do":"resident","userid":{{friend["id"].Int}},"command":"friend_message","ask":{"friendid":$me,"message":"Good night!"} }""");
        session.Until(() => session.Shows("msgNotif"));

        session.End();
        session.Begin();
        session.Until("HomeScene");
        session.Until(() => FriendManager.HasUnreadMsgFrom(friend["id"].Int));
        session.Click("fm_community");
        session.Until("CommunityScene");
        Open();
        session.Until(() => session.Texts.Contains("Good night!") && session.Texts.Contains("Are you a robot?"));
        session.Until(() => FriendManager.GetUnreadMsgCount() == 0);

        void Open() => OpenTalk(session, friend);
    }

    /// <summary>Gives the player a friend, and opens the list of friends in the chat. Returns the friend.</summary>
    static JsonValue Meet(GameSession session)
    {
        session.Order("""{"do":"player","userid":$me,"set":{"Trials":[]}}""");
        session.Order("""{"do":"friends","userid":$me,"friends":1}""");
        session.Until(() => FriendManager.GetFriendList(false, false, false).Count == 1);
        session.Click("fm_community");
        session.Until("CommunityScene");
        session.Click("FRIENDS");
        return FriendManager.GetFriendList(false, false, false)[0];
    }

    static void OpenTalk(GameSession session, JsonValue friend) =>
        session.Click(row => row.Get<Button>() is not null && row.Children.OfType<Text>().Any(text => text.Name == "TXT" && text.Value == friend["name"].Text), "the friend");

    [Fact]
    public void No_message_is_lost_on_either_side_of_a_broken_connection()
    {
        using var session = new GameSession();
        var friend = Meet(session);
        OpenTalk(session, friend);
        session.Wait(.5);
        session.Order("""{"do":"answer","command":"friend_message"}"""); // the message never reaches the server
        session.Type("inputBox", "Are you there?");
        session.Press(Key.Enter);
        session.Wait(.5);
        Assert.Equal("", session.Shown<TextField>("inputBox").Value);
        session.Order("""{"do":"disconnect","userid":$me}""");
        session.Order($$"""{"do":"resident","userid":{{friend["id"].Int}},"command":"friend_message","ask":{"friendid":$me,"message":"Where have you gone?"} }""");
        session.LoseConnection();
        session.Until("HomeScene");
        session.Wait(1);
        Assert.True(FriendManager.HasUnreadMsgFrom(friend["id"].Int));
        session.Click("fm_community");
        session.Until("CommunityScene");
        OpenTalk(session, friend);
        session.Until(() => session.Texts.Contains("Where have you gone?"));
        Assert.Equal("Are you there?", session.Shown<TextField>("inputBox").Value);
    }
}
