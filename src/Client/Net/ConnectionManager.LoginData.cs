namespace Vexillora.Client.Net;

/// <summary>The login that the client remembers, so that nobody has to log in twice.</summary>
public partial class ConnectionManager
{
    /// <summary>The kind of account: "GUID" a guest's, "EMAIL" one with an address, empty for none.</summary>
    public static string loginAuth = "";

    public static string loginGuid = "", loginSecret = "", loginEmail = "", loginPassword = "";

    /// <summary>Carried along for older versions of the game.</summary>
    public static string loginCreateEmail = "", loginCreateEmailStatus = "";

    /// <summary>The server has refused the stored login: it stays stored, but isn't used again in this run.</summary>
    public static bool loginRefused;

    /// <summary>The kind of the stored login whose secret can't be read just now; empty when all is well.</summary>
    public static string lockedLogin = "";

    /// <summary>Both guests have been tried in this run.</summary>
    static bool otherGuestTried;

    /// <summary>Lets the window live while the keyring is asked, which may want a password of its own.</summary>
    public static Task ReadLoginAhead() =>
        Visit.IsOn ? Visit.ReadLoginAhead()
        : Storage.Settings.Text("loginAuth") is "GUID" or "EMAIL" ? Storage.Secrets.ReadAhead("loginSecret", "loginPassword")
        : Task.CompletedTask;

    public static void LoadLoginData()
    {
        Log.Trace("Vexillora.ConnectionManager.LoadLoginData");
        var settings = Storage.Settings;
        if (settings.Text("langId") is { Length: > 0 } language) Lang.langId = language;

        lockedLogin = "";
        if (Visit.IsOn)
        {
            (loginGuid, loginSecret) = Visit.Login;
            loginAuth = loginRefused || loginSecret == "" ? "" : "GUID";
            return;
        }
        loginAuth = loginRefused ? "" : settings.Text("loginAuth");
        if (loginAuth is "GUID" or "EMAIL")
        {
            Log.Trace("LoadLoginData: there is a stored login, kind " + loginAuth);
            loginGuid = settings.Text("loginGuid");
            loginSecret = LoadSecret("loginSecret");
            loginEmail = settings.Text("loginEmail");
            loginPassword = LoadSecret("loginPassword");
        }
        else Log.Trace("LoadLoginData: no stored login");

        if ((loginAuth, loginSecret) is ("GUID", "") || (loginAuth, loginPassword) is ("EMAIL", ""))
        {
            Log.Warn("The secret of the stored login can't be read. Perhaps the keyring of this computer is locked.");
            (lockedLogin, loginAuth) = (loginAuth, "");
        }
        if (loginAuth is not ("GUID" or "EMAIL")) loginAuth = loginGuid = loginSecret = loginEmail = loginPassword = "";

        if (!settings.Has("loginCreateEmail")) return;
        loginCreateEmail = settings.Text("loginCreateEmail");
        loginCreateEmailStatus = settings.Text("loginCreateEmailStatus");
    }

    /// <summary>Older versions kept secrets among the settings: they move to where they are safe.</summary>
    static string LoadSecret(string key)
    {
        var settings = Storage.Settings;
        var secret = Storage.Secrets.Read(key);
        if (!settings.Has(key)) return secret;
        if (secret == "")
        {
            secret = settings.Text(key);
            if (!Storage.Secrets.Write(key, secret)) return secret;
        }
        settings.Delete(key);
        settings.Flush();
        return secret;
    }

    /// <summary>
    /// The server doesn't want this login. It may be another server than the last time, so nothing is deleted: a login that
    /// works takes its place.
    /// </summary>
    public static void SetLoginAside()
    {
        loginRefused = !TakeOtherGuest();
        loginAuth = loginGuid = loginSecret = loginEmail = loginPassword = "";
    }

    /// <summary>Who plays on two servers is another guest on each: the one that is refused here changes places with the one kept before.</summary>
    static bool TakeOtherGuest()
    {
        var (settings, secrets) = (Storage.Settings, Storage.Secrets);
        if (Visit.IsOn || otherGuestTried || loginAuth != "GUID" || settings.Text("loginOtherGuid") is not { Length: > 0 } other) return false;
        var secret = secrets.Read("loginOtherSecret");
        if (secret == "") return false;
        KeepGuest(loginGuid, loginSecret);
        settings.Set("loginGuid", other);
        secrets.Write("loginSecret", secret);
        settings.Flush();
        return otherGuestTried = true;
    }

    static void KeepGuest(string guid, string secret)
    {
        Storage.Settings.Set("loginOtherGuid", guid);
        Storage.Secrets.Write("loginOtherSecret", secret);
    }

    public static void SaveLoginData()
    {
        if (Visit.IsOn)
        {
            Visit.Login = (loginGuid, loginSecret);
            loginRefused = false;
            return;
        }
        var settings = Storage.Settings;
        if (loginRefused && settings.Text("loginAuth") == "GUID" && settings.Text("loginGuid") is { Length: > 0 } refused && refused != loginGuid)
            KeepGuest(refused, Storage.Secrets.Read("loginSecret"));
        (loginRefused, otherGuestTried, lockedLogin) = (false, false, "");
        settings.Set("langId", Lang.langId);
        settings.Set("loginAuth", loginAuth);
        settings.Set("loginGuid", loginGuid);
        Storage.Secrets.Write("loginSecret", loginSecret);
        settings.Set("loginEmail", loginEmail);
        Storage.Secrets.Write("loginPassword", loginPassword);
        settings.Set("loginCreateEmail", loginCreateEmail);
        settings.Set("loginCreateEmailStatus", loginCreateEmailStatus);
        settings.Flush();
    }

    /// <summary>Forgets the login; the language stays.</summary>
    public static void DeleteLoginData()
    {
        Log.Trace("Vexillora.ConnectionManager.DeleteLoginData");
        if (Visit.IsOn) Visit.Login = ("", "");
        else
        {
            foreach (var key in new[] { "loginAuth", "loginGuid", "loginSecret", "loginEmail", "loginPassword", "loginCreateEmail", "loginCreateEmailStatus", "langChosen" })
                Storage.Settings.Delete(key);
            Storage.Secrets.Delete("loginSecret");
            Storage.Secrets.Delete("loginPassword");
            Storage.Settings.Flush();
        }
        loginAuth = loginGuid = loginSecret = loginEmail = loginPassword = loginCreateEmail = loginCreateEmailStatus = "";
        loginRefused = otherGuestTried = false;
    }
}
