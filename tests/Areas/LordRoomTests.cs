namespace Vexillora.Areas.Tests;

/// <summary>Tests rooms of a streamer who can play the dark lord, the opponent of two friends.</summary>
public class LordRoomTests : ClientTest
{
    const int Me = 7, Friend = 8;

    public LordRoomTests()
    {
        LogInAs();
        Main.streamer = true;
    }

    /// <summary>Sends the state of the player's room, in which two friends can play against the dark lord. The ids are those of the players on the three seats.</summary>
    void ReceiveRoom(bool isLord, params ReadOnlySpan<int> ids)
    {
        var users = string.Join(',', ids.ToArray().Select(id => $$"""{"id":{{id}},"name":"Player {{id}}","entered":true,"online":true}"""));
        ReceiveMessage($$"""{"type":"room","gametype":12,"mapid":"FANTASY","themes":1023,"code":"ABCDE","owner":{{Me}},"lord":{{(isLord ? "true" : "false")}},"users":[{{users}}],"messages":[],"error":""}""");
        Wait(.6);
    }

    [Theory]
    [InlineData(true, "lordGameRightBtn")]
    [InlineData(false, "rules/2")]
    public void Messages_about_the_old_room_dont_change_who_will_be_the_lord(bool isLord, string rule)
    {
        int[] players = isLord ? [Me, Friend, 0] : [Friend, 0, Me];
        ReceiveRoom(!isLord, players);
        ReceiveMessage("""{"type":"qpriv_count"}"""); // the number of the player's own questions, for which the screen waits
        for (var step = 0; step < 3; step++) Click("prevBtn");
        Click(rule);
        ReceiveRoom(!isLord, players);
        for (var step = 0; step < 2; step++) Click("nextBtn");
        TakeSentCommands();
        Click("createBtn");
        Assert.Equal(isLord, Assert.Single(TakeSentMessages(), message => message["command"] == "room_create")["lord"].Bool);
    }

    [Fact]
    public void A_lord_with_a_friend_isnt_told_that_nobody_has_joined_him()
    {
        ReceiveRoom(true, 0, 0, Me);
        Click("OK_BTN"); // closes the message that the invitation was copied
        Assert.Equal(Lang.Get("friendly_game_with_bots"), ReadText("startText"));
        ReceiveRoom(true, Friend, 0, Me);
        Assert.Equal(Lang.Get("friendly_game_start_game"), ReadText("startText"));
        TakeSentCommands();
        Click("startBtn");
        Assert.Equal(["room_start"], TakeSentCommands());
    }
}
