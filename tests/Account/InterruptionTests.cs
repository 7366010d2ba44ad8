namespace Vexillora.Account.Tests;

/// <summary>Tests what happens if something interrupts a player on the account screens: a broken connection, an invitation, or his other computer.</summary>
public class InterruptionTests : AccountTest
{
    [Fact]
    public void A_language_that_the_player_has_only_looked_at_is_forgotten_when_an_invitation_takes_him_away()
    {
        PlayAsGuest();
        RunTestOrder("""{"do":"player","userid":186,"set":{"Friends":{"$me":{} } } }""");
        OpenAccount();
        Click("hu");
        WaitUntil(() => Page == "EMAIL_SET_SEX");
        RunTestOrder("""{"do":"resident","userid":186,"command":"room_create","ask":{"gametype":42,"mapid":"","themes":1023} }""");
        RunTestOrder("""{"do":"resident","userid":186,"command":"room_invite","ask":{"userid":$me} }""");
        WaitUntil(() => IsShown("AlertDialog"));
        Click("OK_BTN");
        WaitUntil("FriendlyGameCreateScene");
        Assert.Equal("xe", Lang.langId);
    }
}
