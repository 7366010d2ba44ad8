using System.Runtime.InteropServices;

namespace Vexillora.Client.Net;

public class ACC_LoginNewGuidData() : CommandRecord("acc_guid_create")
{
    public int langid = Device.Language, sex;
    /// <summary>
    /// Version of the game, platform, app store that the build was made for, random id of this installation, exact operating system, and model of the
    /// computer.
    /// </summary>
    public string version = Device.Version, platform = Device.Platform, store = Main.store, gc = Device.Id, opsys = Device.System, device_model = Device.Model;

    /// <summary>1 for a new player, whose first match includes advice; otherwise 2.</summary>
    public int tutorial;
}

public class ACC_LoginGuidData() : CommandRecord("acc_guid_login")
{
    public int langid = Device.Language, sex;
    /// <summary>Id and secret of the guest account.</summary>
    public string ident = "", secret = "";
    /// <summary>Version of the game, operating system, app store that the build was made for, and random id of this installation.</summary>
    public string version = Device.Version, platform = Device.Platform, store = Main.store, gc = Device.Id;
    public string conn_reason = ConnectionManager.conn_reason, conn_state = ConnectionManager.conn_state;
    /// <summary>Whether the device uses a mobile network; always false on computers.</summary>
    public bool mobilenet;
    public string opsys = Device.System, device_model = Device.Model;
}

public class ACC_LoginEmailData() : CommandRecord("acc_email_login")
{
    /// <summary>E-mail address and password.</summary>
    public string ident = "", secret = "";
    public int langid = Device.Language, sex;
    /// <summary>Version of the game, operating system, app store that the build was made for, and random id of this installation.</summary>
    public string version = Device.Version, platform = Device.Platform, store = Main.store, gc = Device.Id;
    public string conn_reason = ConnectionManager.conn_reason, conn_state = ConnectionManager.conn_state;
    /// <summary>Whether the device uses a mobile network; always false on computers.</summary>
    public bool mobilenet;
    public string opsys = Device.System, device_model = Device.Model;
}

public class ACC_LoginVerifyEmailData() : CommandRecord("acc_login_verify")
{
    public string email = "", code = "";
    public int langid = Device.Language, sex;
    /// <summary>Version of the game, operating system, app store that the build was made for, and random id of this installation.</summary>
    public string version = Device.Version, platform = Device.Platform, store = Main.store, gc = Device.Id;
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
public class ACC_UpgradeGuidRequestData() : CommandRecord("acc_upgrade_request") { public string email = ""; }
public class ACC_UpgradeGuidVerifyData() : CommandRecord("acc_upgrade_verify") { public string code = ""; }
public class ACC_PassCreateData() : CommandRecord("acc_pass_create") { public string password = ""; }
public class AccPassChangeData() : CommandRecord("acc_pass_change") { public string oldpass = "", newpass = ""; }
public class AccChangeRequestData() : CommandRecord("acc_change_request") { public string email = "", password = ""; }
public class AccChangeCancelData() : CommandRecord("acc_change_cancel");
public class AccChangeVerifyData(string command = "acc_change_verify") : CommandRecord(command) { public string code = ""; }
public class AccDelReqData() : CommandRecord("acc_delete_request") { public string password = ""; }
public class AccDelVerData() : CommandRecord("acc_delete_verify") { public string code = ""; }
public class ACC_DeleteGuidData() : CommandRecord("acc_delete_verify");
public class AccCanDelData() : CommandRecord("acc_delete_cancel") { public string code = ""; }
public class AccSetSexData() : CommandRecord("setsex") { public int sex; }
public class SetNameData() : CommandRecord("setname") { public string name = ""; }
public class MySoldiersData() : CommandRecord("acc_list_users");

/// <summary>Information about this computer and program that the client sends when it logs in.</summary>
public static class Device
{
    public static int Language => Lang.GetLangIdIndex();
    public static string Version { get; } = typeof(Device).Assembly.GetName().Version!.ToString(3);
    public static string Platform { get; } = OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";
    public static string System { get; } = RuntimeInformation.OSDescription;
    public static string Model { get; } = $"PC {RuntimeInformation.OSArchitecture}";

    /// <summary>Random id of this installation, created at the first use. It contains no information about the computer.</summary>
    public static string Id
    {
        get
        {
            if (!Storage.Settings.Has("device_id")) Storage.Settings.Set("device_id", Guid.NewGuid().ToString("N"));
            return Storage.Settings.Text("device_id");
        }
    }
}
