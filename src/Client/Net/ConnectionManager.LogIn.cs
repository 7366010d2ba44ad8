namespace Vexillora.Client.Net;

/// <summary>Part of ConnectionManager that logs the player in.</summary>
public sealed partial class ConnectionManager
{
    /// <summary>
    /// Sex of a new soldier (the player's character): 1 male, 2 female, 0 not chosen. Players have a soldier for each language, and the next login
    /// creates the missing one.
    /// </summary>
    public static int sexForNewLanguage;

    /// <summary>
    /// Creates a guest account and logs in with it. "sex" is 1 for male or 2 for female; "tutorial" is 1 if the first match includes advice,
    /// otherwise 2.
    /// </summary>
    public static void LogInAsNewGuest(int sex, int tutorial) => LogIn(new ACC_LoginNewGuidData { sex = sex, tutorial = tutorial });

    /// <summary>
    /// Logs in with the stored guest account. The request contains the player's sex, in case he needs a new soldier (character) for this language.
    /// </summary>
    public static void LogInAsGuest() => LogIn(new ACC_LoginGuidData { sex = ConsumeSexForNewLanguage(), ident = loginGuid, secret = loginSecret });

    public static void LogInByEmail(string email, string password)
    {
        loginAuth = "EMAIL";
        loginEmail = email;
        loginPassword = password;
        LogIn(new ACC_LoginEmailData { ident = email, secret = password, sex = ConsumeSexForNewLanguage() });
    }

    /// <summary>
    /// Stores the e-mail address and password that will be valid after a change. If the server's answer to the change is lost,
    /// <see cref="TryPendingLogin"/> logs in with them.
    /// </summary>
    public static void StorePendingLogin(string email, string password)
    {
        if (Main.clientState is not ("LOGIN_READY" or "CLIENT_READY")) return; // not logged in: keep what an earlier change has stored
        (loginGuid, loginSecret) = (email, password); // only guests log in with these two fields, so they are free for registered players
        SaveLoginData();
    }

    /// <summary>
    /// After a refused login, tries again with the new e-mail address or password that the player has chosen but the server hasn't confirmed. Returns
    /// false if there is none.
    /// </summary>
    public static bool TryPendingLogin()
    {
        var email = loginAuth == "GUID" ? loginEmail : loginGuid;
        if (!email.Contains('@') || (email, loginSecret) == (loginEmail, loginPassword)) return false;
        loginAuth = "EMAIL";
        loginEmail = email;
        loginPassword = loginSecret;
        ConnV2.Close(); // a new connection always allows one attempt, even after many wrong passwords
        return true;
    }

    /// <summary>Sends a login request, such as <see cref="ACC_LoginEmailData"/>, and starts the timeout for its answer.</summary>
    public static void LogIn(object request)
    {
        StartLoginTimeout();
        ConnV2.Send(request);
    }

    /// <summary>
    /// Returns and resets the sex that the player has chosen for his character in another language: 1 male, 2 female, 0 not chosen. Players have a
    /// character for each language.
    /// </summary>
    static int ConsumeSexForNewLanguage()
    {
        var sex = sexForNewLanguage;
        sexForNewLanguage = 0;
        return ServerVisit.IsActive ? ServerVisit.sex : sex;
    }
}
