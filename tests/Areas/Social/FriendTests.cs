namespace Vexillora.Areas.Tests.Social;

/// <summary>Tests the friendship with a computer player, with the real client and server.</summary>
public sealed class FriendTests
{
    [Fact]
    public void A_friend_answers_and_is_still_there_tomorrow()
    {
        using var evening = new Evening();
        var friend = Meet(evening);
        Open();
        evening.Type("inputBox", "Are you a robot?");
        evening.Press(Key.Enter);
        evening.Until(() => evening.Texts.Contains("Are you a robot?"));
        evening.Order("""{"do":"company"}""");
        evening.Until(() => evening.Texts.Any(text => text.Contains("made of tin")));
        evening.Wait(1);
        evening.Until(() => FriendManager.GetUnreadMsgCount() == 0); // otherwise the next message would be marked as read too

        evening.Click("homeBtn");
        evening.Until("HomeScene");
        evening.Order($$"""{"do":"resident","userid":{{friend["id"].Int}},"command":"friend_message","ask":{"friendid":$me,"message":"Good night!"} }""");
        evening.Until(() => evening.Shows("msgNotif"));

        evening.End();
        evening.Begin();
        evening.Until("HomeScene");
        evening.Until(() => FriendManager.HasUnreadMsgFrom(friend["id"].Int));
        evening.Click("fm_community");
        evening.Until("CommunityScene");
        Open();
        evening.Until(() => evening.Texts.Contains("Good night!") && evening.Texts.Contains("Are you a robot?"));
        evening.Until(() => FriendManager.GetUnreadMsgCount() == 0);

        void Open() => OpenTalk(evening, friend);
    }

    /// <summary>Gives the player a friend, and opens the list of friends in the chat. Returns the friend.</summary>
    static JsonValue Meet(Evening evening)
    {
        evening.Order("""{"do":"player","userid":$me,"set":{"Trials":[]}}""");
        evening.Order("""{"do":"friends","userid":$me,"friends":1}""");
        evening.Until(() => FriendManager.GetFriendList(false, false, false).Count == 1);
        evening.Click("fm_community");
        evening.Until("CommunityScene");
        evening.Click("FRIENDS");
        return FriendManager.GetFriendList(false, false, false)[0];
    }

    static void OpenTalk(Evening evening, JsonValue friend) =>
        evening.Click(row => row.Get<Button>() is not null && row.Children.OfType<Text>().Any(text => text.Name == "TXT" && text.Value == friend["name"].Text), "the friend");

    [Fact]
    public void What_is_written_while_the_line_is_cut_is_lost_on_neither_side()
    {
        using var evening = new Evening();
        var friend = Meet(evening);
        OpenTalk(evening, friend);
        evening.Wait(.5);
        evening.Order("""{"do":"answer","command":"friend_message"}"""); // the message never reaches the server
        evening.Type("inputBox", "Are you there?");
        evening.Press(Key.Enter);
        evening.Wait(.5);
        Assert.Equal("", evening.Shown<TextField>("inputBox").Value);
        evening.Order("""{"do":"disconnect","userid":$me}""");
        evening.Order($$"""{"do":"resident","userid":{{friend["id"].Int}},"command":"friend_message","ask":{"friendid":$me,"message":"Where have you gone?"} }""");
        evening.LoseConnection();
        evening.Until("HomeScene");
        evening.Wait(1);
        Assert.True(FriendManager.HasUnreadMsgFrom(friend["id"].Int));
        evening.Click("fm_community");
        evening.Until("CommunityScene");
        OpenTalk(evening, friend);
        evening.Until(() => evening.Texts.Contains("Where have you gone?"));
        Assert.Equal("Are you there?", evening.Shown<TextField>("inputBox").Value);
    }
}
