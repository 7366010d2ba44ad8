using static Vexillora.Client.Net.ConnectionManager;

namespace Vexillora.Net.Tests;

public sealed class LoginDataTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vexillora-login").FullName;

    public void Dispose()
    {
        WaitForKeyring();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Waits until all secrets are stored. On a desktop with a keyring they are moved there from a file.</summary>
    static void WaitForKeyring() => Storage.Secrets.Prefetch("whatever is asked last").Wait();

    [Fact]
    public void A_login_is_stored_with_encrypted_secrets_and_can_be_deleted()
    {
        using var player = new Player();
        Storage.Open(folder);
        (Lang.langId, loginAuth, loginGuid, loginSecret) = ("hu", "GUID", "guest-7", "open sesame");
        SaveLoginData();
        (Lang.langId, loginAuth, loginGuid, loginSecret) = ("", "", "", "");

        Storage.Open(folder);
        LoadLoginData();
        Assert.Equal(("hu", "GUID", "guest-7", "open sesame"), (Lang.langId, loginAuth, loginGuid, loginSecret));
        WaitForKeyring();
        foreach (var file in Directory.GetFiles(folder)) Assert.DoesNotContain("sesame", File.ReadAllText(file));

        // If a secret can't be read at the moment, the guest's account must not be lost.
        Storage.Secrets.Delete("loginSecret");
        LoadLoginData();
        Assert.Equal(("", "guest-7"), (loginAuth, Storage.Settings.Text("loginGuid")));

        DeleteLoginData();
        Storage.Open(folder);
        LoadLoginData();
        Assert.Equal(("hu", "", "", ""), (Lang.langId, loginAuth, loginGuid, loginSecret));
        Assert.DoesNotContain("sesame", player.Trace);
    }

    [Fact]
    public void Secrets_of_an_older_version_are_moved_to_the_secure_storage()
    {
        using var player = new Player();
        File.WriteAllText(Path.Combine(folder, "settings.json"), """{"loginAuth":"EMAIL","loginEmail":"a@b.c","loginPassword":"sesame","loginSecret":"old sesame"}""");
        for (var run = 1; run <= 2; run++)
        {
            Storage.Open(folder);
            LoadLoginData();
            Assert.Equal(("a@b.c", "sesame", "old sesame"), (loginEmail, loginPassword, loginSecret));
            Assert.DoesNotContain("sesame", File.ReadAllText(Path.Combine(folder, "settings.json")));
        }
        DeleteLoginData();
    }

    [Fact]
    public void A_copy_of_the_data_folder_on_another_computer_gets_its_own_id()
    {
        Storage.Open(folder);
        var id = Device.Id;
        Assert.Equal(id, Device.Id);
        Storage.Settings.Set("device_name", "another computer");
        Assert.NotEqual(id, Device.Id);
    }

    [Theory]
    [InlineData("""{"type":"command","command":"acc_guid_create","ident":"x","secret":"a\"b","error":""}""", """{"type":"command","command":"acc_guid_create","ident":"x","secret":"***","error":""}""")]
    [InlineData("""{"oldpass":"1","newpass":"2","password":"3","n":4}""", """{"oldpass":"***","newpass":"***","password":"***","n":4}""")]
    [InlineData("""{"type":"command","command":"acc_login_verify","email":"e","code":"212345"}""", """{"type":"command","command":"acc_login_verify","email":"e","code":"***"}""")]
    [InlineData("""{"code":212345,"command":"acc_upgrade_verify"}""", """{"code":"***","command":"acc_upgrade_verify"}""")]
    [InlineData("""{"type":"command","command":"room_enter","code":"K4F7Q"}""", """{"type":"command","command":"room_enter","code":"K4F7Q"}""")]
    [InlineData("CONN_ON_DATA/{ \"secret\" : \"cut off", "CONN_ON_DATA/{ \"secret\" : \"***\"")]
    public void Logs_contain_no_passwords_or_codes(string line, string traced) => Assert.Equal(traced, LogRedaction.Redact(line));
}
