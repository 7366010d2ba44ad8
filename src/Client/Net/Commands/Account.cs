using System.Runtime.InteropServices;

namespace Vexillora.Client.Net;

/// <summary>Creates a guest account, with which the client then logs in.</summary>
public class ACC_LoginNewGuidData() : CommandRecord("acc_guid_create")
{
    /// <summary>Number of the language, and sex of the player: 1 for male, 2 for female.</summary>
    public int langid = Device.Language, sex;
    /// <summary>
    /// Version of the game, platform, app store that the build was made for, random id of this installation, exact operating system, and processor
    /// architecture.
    /// </summary>
    public string version = Device.Version, platform = Device.Platform, store = Main.store, gc = Device.Id, opsys = Device.System, device_model = Device.Model;

    /// <summary>1 for a new player, whose first match includes advice; otherwise 2.</summary>
    public int tutorial;
}

public class ACC_LoginGuidData() : CommandRecord("acc_guid_login")
{
    /// <summary>Number of the language, and sex of the player: 1 for male, 2 for female, 0 if he hasn't chosen.</summary>
    public int langid = Device.Language, sex;
    /// <summary>Id and secret of the guest account.</summary>
    public string ident = "", secret = "";
    /// <summary>Version of the game, operating system, app store that the build was made for, and random id of this installation.</summary>
    public string version = Device.Version, platform = Device.Platform, store = Main.store, gc = Device.Id;
    /// <summary>
    /// "conn_reason" tells why the client connects, such as "FIRST_TIME" (after the start) or "LOGGED" (a reconnection). "conn_state" is "CLOSED" if
    /// an earlier connection has ended, otherwise empty.
    /// </summary>
    public string conn_reason = ConnectionManager.conn_reason, conn_state = ConnectionManager.conn_state;
    /// <summary>Whether the device uses a mobile network; always false on computers.</summary>
    public bool mobilenet;
    public string opsys = Device.System, device_model = Device.Model;
}

public class ACC_LoginEmailData() : CommandRecord("acc_email_login")
{
    /// <summary>E-mail address and password.</summary>
    public string ident = "", secret = "";
    /// <summary>Number of the language, and sex of the player: 1 for male, 2 for female, 0 if he hasn't chosen.</summary>
    public int langid = Device.Language, sex;
    /// <summary>Version of the game, operating system, app store that the build was made for, and random id of this installation.</summary>
    public string version = Device.Version, platform = Device.Platform, store = Main.store, gc = Device.Id;
    /// <summary>
    /// "conn_reason" tells why the client connects, such as "FIRST_TIME" (after the start) or "LOGGED" (a reconnection). "conn_state" is "CLOSED" if
    /// an earlier connection has ended, otherwise empty.
    /// </summary>
    public string conn_reason = ConnectionManager.conn_reason, conn_state = ConnectionManager.conn_state;
    /// <summary>Whether the device uses a mobile network; always false on computers.</summary>
    public bool mobilenet;
    public string opsys = Device.System, device_model = Device.Model;
}

public class ACC_LoginVerifyEmailData() : CommandRecord("acc_login_verify")
{
    public string email = "", code = "";
    /// <summary>Number of the language, and sex of the player: 1 for male, 2 for female, 0 if he hasn't chosen.</summary>
    public int langid = Device.Language, sex;
    /// <summary>Version of the game, operating system, app store that the build was made for, and random id of this installation.</summary>
    public string version = Device.Version, platform = Device.Platform, store = Main.store, gc = Device.Id;
    /// <summary>
    /// "conn_reason" tells why the client connects, such as "FIRST_TIME" (after the start) or "LOGGED" (a reconnection). "conn_state" is "CLOSED" if
    /// an earlier connection has ended, otherwise empty.
    /// </summary>
    public string conn_reason = ConnectionManager.conn_reason, conn_state = ConnectionManager.conn_state;
    /// <summary>Whether the device uses a mobile network; always false on computers.</summary>
    public bool mobilenet;
    public string opsys = Device.System;
}

public class AccChangeRevokeData() : CommandRecord("acc_change_revoke")
{
    public string code = "", email = "";
    public int langid = Device.Language;
    /// <summary>
    /// Details about the client: version, operating system, app store, and random id of the installation. The last two fields are always empty here.
    /// </summary>
    public string version = Device.Version, platform = Device.Platform, store = Main.store, gc = Device.Id, conn_reason = "", conn_state = "";
    /// <summary>Whether the device uses a mobile network; always false on computers.</summary>
    public bool mobilenet;
    public string opsys = Device.System;
}

public class AccLoginRequestData() : CommandRecord("acc_login_request") { public string email = ""; public int langid = Device.Language; }
public class AccForgottenEmailData() : CommandRecord("acc_query_email") { public string name = ""; public int langid = Device.Language; }
/// <summary>Requests an e-mail with a code that turns the guest account into an account with this address.</summary>
public class ACC_UpgradeGuidRequestData() : CommandRecord("acc_upgrade_request") { public string email = ""; }
/// <summary>Turns the guest account into an account with an e-mail address. The code comes from the e-mail to this address.</summary>
public class ACC_UpgradeGuidVerifyData() : CommandRecord("acc_upgrade_verify") { public string code = ""; }
public class ACC_PassCreateData() : CommandRecord("acc_pass_create") { public string password = ""; }
public class AccPassChangeData() : CommandRecord("acc_pass_change") { public string oldpass = "", newpass = ""; }
public class AccChangeRequestData() : CommandRecord("acc_change_request") { public string email = "", password = ""; }
public class AccChangeCancelData() : CommandRecord("acc_change_cancel");
public class AccChangeVerifyData(string command = "acc_change_verify") : CommandRecord(command) { public string code = ""; }
public class AccDelReqData() : CommandRecord("acc_delete_request") { public string password = ""; }
public class AccDelVerData() : CommandRecord("acc_delete_verify") { public string code = ""; }
/// <summary>Deletes the guest account. Guests need no code for this, because they have no e-mail address.</summary>
public class ACC_DeleteGuidData() : CommandRecord("acc_delete_verify");
/// <summary>Cancels the deletion of the account, which the player has requested but not confirmed. "code" is unused.</summary>
public class AccCanDelData() : CommandRecord("acc_delete_cancel") { public string code = ""; }
/// <summary>Sets the sex of the player's soldier (his character): 1 for male, 2 for female.</summary>
public class AccSetSexData() : CommandRecord("setsex") { public int sex; }
public class SetNameData() : CommandRecord("setname") { public string name = ""; }
/// <summary>Requests a list of the player's soldiers (his characters), one for each language in which he has played.</summary>
public class MySoldiersData() : CommandRecord("acc_list_users");

/// <summary>Information about this computer and program that the client sends when it logs in.</summary>
public static class Device
{
    /// <summary>Number of the current language: its index in <see cref="Lang.langIds"/>.</summary>
    public static int Language => Lang.GetLangIdIndex();
    /// <summary>Version of this program, such as "1.2.3".</summary>
    public static string Version { get; } = typeof(Device).Assembly.GetName().Version!.ToString(3);
    public static string Platform { get; } = OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";
    public static string System { get; } = RuntimeInformation.OSDescription;
    public static string Model { get; } = $"PC {RuntimeInformation.OSArchitecture}";

    /// <summary>
    /// Random id of this installation, created at the first use. If the player copies the data folder to another computer, the copy gets its own:
    /// the server would take both for the same computer, and let them log each other out endlessly.
    /// </summary>
    public static string Id
    {
        get
        {
            var settings = Storage.Settings;
            if (settings.Text("device_name") != computerName)
            {
                settings.Set("device_id", Guid.NewGuid().ToString("N"));
                settings.Set("device_name", computerName);
            }
            return settings.Text("device_id");
        }
    }

    static readonly string computerName = Environment.MachineName;
}
