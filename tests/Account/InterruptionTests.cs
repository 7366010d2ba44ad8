using System.Text.Json.Nodes;

namespace Vexillora.Account.Tests;

/// <summary>Tests what happens if something interrupts a player on the account screens: a broken connection, an invitation, or his other computer.</summary>
public class InterruptionTests : AccountTest
{
    const string Address = "godfrey@vexillora.example", Password = "Castle4ever";

    void CreateGodfrey() => Server.ExecuteTestOrder(new JsonObject { ["do"] = "register", ["name"] = "Godfrey", ["email"] = Address, ["password"] = Password, ["langid"] = 1 });

    void LogInAsGodfrey(string password)
    {
        Type("emailInput", Address);
        Type("passwordInput", password);
        Press(Key.Enter);
    }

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

    [Theory, InlineData(false), InlineData(true)]
    public async Task A_guest_who_deletes_his_account_can_log_in_to_the_one_that_is_open_on_another_computer(bool hasForgottenPassword)
    {
        CreateGodfrey();
        await using var otherComputer = await TestClient.Connect(Server);
        Assert.Equal("", await otherComputer.GetError("acc_email_login", ("ident", Address), ("secret", Password), ("langid", 1), ("gc", "other")));
        PlayAsGuest();
        OpenAccount();
        Click("deleteAccount");
        AnswerMessageBox("acc_m_delete_acc_alert");
        ChooseLanguage("xe");
        if (hasForgottenPassword) RequestCode(Address);
        LogInAsGodfrey(hasForgottenPassword ? GetMailedCode(Address) : Password);
        WaitUntil(() => Main.myData["name"] == "Godfrey");
    }

    [Fact]
    public void After_too_many_wrong_passwords_a_mailed_code_still_works()
    {
        CreateGodfrey();
        ChooseLanguage("xe");
        for (var attempt = 0; !IsTextShown("internal_alert"); attempt++)
        {
            LogInAsGodfrey("Wrong" + attempt);
            WaitUntil(() => IsShown("AlertDialog"));
            if (IsTextShown("internal_alert")) break;
            Click("OK_BTN");
            Wait(3); // the button is locked for a moment
        }
        Click("OK_BTN");
        RequestCode(Address);
        LogInAsGodfrey(GetMailedCode(Address));
        WaitUntil(() => Page == "EMAIL_SET_FIRST_PASS");
    }

    [Fact]
    public void A_guest_reads_that_his_account_may_still_exist_if_the_connection_breaks_while_he_deletes_it()
    {
        PlayAsGuest();
        OpenAccount();
        RunTestOrder("""{"do":"answer","command":"acc_delete_verify"}"""); // as if the request were lost
        Click("deleteAccount");
        AnswerMessageBox("acc_m_delete_acc_alert");
        LoseConnection();
        AnswerMessageBox("line_broke_unanswered");
        Assert.Equal("HomeScene", Screen);
    }
}
