using System.Text;

namespace Vexillora.Account.Tests;

public class FirstDayTests
{
    [Fact]
    public void A_new_player_registers_and_no_file_contains_his_secrets()
    {
        using var server = new Playing.GameSession(isStranger: true);
        const string email = "rowena@vexillora.example", firstPassword = "Battery-Staple-1", password = "Correct-Horse-9";

        server.WaitUntil("AccountManagement");
        Assert.Equal("NO_SAVED_USER_DATA", Main.clientState);
        AccountManagement_helper.Acc_SendNewGUID(2, 0);
        server.WaitUntil(() => Main.myData.Exists, "the player's data");
        Storage.Settings.Set("tos", "ok");
        Main.CheckMydata();
        server.WaitUntil("HomeScene");
        Assert.Equal("CLIENT_READY", Main.clientState);

        var guestSecret = ConnectionManager.loginSecret;
        AccountManagement_helper.ACC_Upgrade_GUID_Request(email);
        server.WaitUntil(() => server.Server.Outbox.Any(mail => mail.To == email), "the mail");
        var code = server.GetMailedCode(email);
        AccountManagement_helper.ACC_Upgrade_GUID_Verify(code);
        server.WaitUntil(() => ConnectionManager.loginAuth == "EMAIL", "the upgrade");
        AccountManagement_helper.tempFirstPassword = firstPassword;
        AccountManagement_helper.ACC_Pass_Create(firstPassword);
        server.WaitUntil(() => ConnectionManager.loginPassword == firstPassword, "the first password");
        AccountManagement_helper.ACC_PassChange(firstPassword, password);
        server.WaitUntil(() => server.Texts.Contains(Lang.Get("acc_m_pass_change_success")), "the new password");

        // The new password works for the next login.
        ConnectionManager.Close();
        server.WaitUntil(() => Main.clientState == "LOGIN_READY", "the login by e-mail");
        Assert.Equal(password, ConnectionManager.loginPassword);

        Storage.Settings.Flush();
        foreach (var file in Directory.GetFiles(server.ClientFolder, "*", SearchOption.AllDirectories))
        {
            using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
            var text = new StreamReader(stream, Encoding.Latin1).ReadToEnd();
            foreach (var secret in new[] { guestSecret, firstPassword, password, code }) Assert.False(text.Contains(secret), $"{Path.GetFileName(file)} holds {secret}");
        }
    }

    [Fact]
    public void A_lost_server_shows_one_message_and_OK_reconnects()
    {
        using var server = new Playing.GameSession(isStranger: true);
        Storage.Settings.Set("tos", "ok");
        server.WaitUntil("AccountManagement");
        AccountManagement_helper.Acc_SendNewGUID(1, 0);
        server.WaitUntil(() => Main.myData.Exists, "the player's data");
        server.WaitUntil(() => Main.clientState == "CLIENT_READY" || server.Screen == "AccountManagement", "the end of the start");

        server.CloseServer();
        server.WaitUntil(() => Main.clientState == "CONN_ON_CLOSED", "the end of all attempts");
        Assert.Contains(Lang.Get("AlertDraw_msg_CONN_ON_CLOSED"), server.Texts);
        server.OpenServer();
        AlertDialog.instance.OkPressed();
        server.WaitUntil(() => Main.clientState == "CLIENT_READY", "home again");
        server.WaitUntil("HomeScene");
    }

    [Fact]
    public void A_player_reads_that_his_login_cant_be_saved()
    {
        using var session = new Playing.GameSession();
        var obstacle = Path.Combine(session.ClientFolder, "settings.json.new"); // a folder where the new settings are written first
        Directory.CreateDirectory(obstacle);
        Storage.Settings.Set("loginGuid", "changed");
        Storage.Flush();
        session.AnswerMessageBox("data_not_stored");
        Directory.Delete(obstacle);
        Storage.Flush();
        session.AnswerMessageBox("data_stored_again");
    }

    [Fact]
    public void Damaged_settings_are_logged_and_the_game_still_starts()
    {
        using var server = new Playing.GameSession(isStranger: true, settings: "{\"langId\":\"h");
        server.WaitUntil("AccountManagement");
        using var log = new StreamReader(new FileStream(Path.Combine(server.ClientFolder, "client.log"), FileMode.Open, FileAccess.Read, FileShare.ReadWrite));
        Assert.Contains("settings.json.damaged-1", log.ReadToEnd());
    }
}
