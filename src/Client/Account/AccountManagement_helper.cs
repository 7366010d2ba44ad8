using System.Globalization;

namespace Vexillora.Client.Account;

/// <summary>Sends the commands for logging in and for changing the account. <see cref="AccountReplies"/> handles the answers.</summary>
public static partial class AccountManagement_helper
{
    /// <summary>Password that the player has chosen after registering or after a login with an e-mailed code, until the server confirms it.</summary>
    [ResetOn(ResetEvent.PlayerChange)] public static string tempFirstPassword = "";
    /// <summary>The new password after a change, until the server confirms it.</summary>
    [ResetOn(ResetEvent.PlayerChange)] public static string changedNewPass = "";

    /// <summary>
    /// Whether the player has requested an e-mail with a login code. If the server can't send e-mails, the start page then links to a web page that
    /// shows them.
    /// </summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool isLoginCodeExpected;

    /// <summary>
    /// Sex of the new character, if the next login creates one: 1 male, 2 female, 0 not set. Players have a separate character for each language.
    /// </summary>
    public static int tempSexForNewLangVersionLogin { get => ConnectionManager.sexForNewLanguage; set => ConnectionManager.sexForNewLanguage = value; }

    /// <summary>Creates a guest account, and logs in to it.</summary>
    /// <param name="sex">Sex of the player's character: 1 male, 2 female.</param>
    /// <param name="tutorial">1 for a new player, whose first match explains the rules; otherwise 2.</param>
    public static void Acc_SendNewGUID(int sex, int tutorial) => ConnectionManager.LogInAsNewGuest(sex, tutorial);
    /// <summary>Logs in to the stored guest account.</summary>
    public static void ACC_SendExcitingGUID() => ConnectionManager.LogInAsGuest();
    /// <summary>Logs in to an existing account.</summary>
    public static void ACC_SendExcitingEmailLogin(string email, string password) => ConnectionManager.LogInByEmail(email, password);

    /// <summary>Logs in with a code that the player has requested because he has forgotten his password.</summary>
    public static void ACC_LoginVerify(string email, string code)
    {
        SetLogin(email, code);
        ConnectionManager.LogIn(new ACC_LoginVerifyEmailData { email = email, code = code });
    }

    /// <summary>Undoes a change of the account's e-mail address, and logs in. Requires the old address and the code that was sent to it.</summary>
    public static void ACC_ChangeRevoke(string code, string email)
    {
        SetLogin(email, code);
        ConnectionManager.LogIn(new AccChangeRevokeData { code = code, email = email });
    }

    /// <summary>
    /// Logs in with a code from an e-mail, which the player has typed instead of a password. Returns false if the text isn't such a code.
    /// </summary>
    public static bool TryLogInByCode(string email, string password)
    {
        var isNumber = int.TryParse(password, NumberStyles.Integer, CultureInfo.InvariantCulture, out _);
        switch (isNumber ? password[0] : ' ') // a code's first digit tells its purpose; real passwords contain letters
        {
            case '2': ACC_LoginVerify(email, password); return true;
            case '4': ACC_ChangeRevoke(password, email); return true;
            default: return false;
        }
    }

    /// <summary>Requests an e-mail with a code to log in, for a player who has forgotten his password.</summary>
    public static void ACC_LoginRequest(string email) => ConnV2.Send(new AccLoginRequestData { email = email });

    /// <summary>
    /// Requests an e-mail for a player who has forgotten with which address he has registered. The server finds the address by his name in the game.
    /// </summary>
    public static void ACC_ForgottenEmail(string name) => ConnV2.Send(new AccForgottenEmailData { name = name });

    /// <summary>Registers a guest with an e-mail address, to which the server sends a code.</summary>
    public static void ACC_Upgrade_GUID_Request(string email)
    {
        ConnectionManager.loginEmail = email;
        ConnV2.Send(new ACC_UpgradeGuidRequestData { email = email });
    }

    /// <summary>Completes a guest's registration with the code that the server has sent by e-mail.</summary>
    public static void ACC_Upgrade_GUID_Verify(string code)
    {
        Main.StorePendingEmail(); // the code is for the pending address; loginEmail may contain another one, which the server has refused
        ConnV2.Send(new ACC_UpgradeGuidVerifyData { code = code });
    }

    /// <summary>Sets the password after a registration, or after a login with a code from an e-mail.</summary>
    public static void ACC_Pass_Create(string password)
    {
        ConnectionManager.StorePendingLogin(ConnectionManager.loginEmail, password);
        ConnV2.Send(new ACC_PassCreateData { password = password });
    }

    public static void ACC_PassChange(string oldpass, string newpass)
    {
        changedNewPass = newpass;
        ConnectionManager.StorePendingLogin(ConnectionManager.loginEmail, newpass);
        ConnV2.Send(new AccPassChangeData { oldpass = oldpass, newpass = newpass });
    }

    public static void ACC_SetName(string name) => ConnV2.Send(new SetNameData { name = name });
    /// <summary>Sets the sex of the player's soldier: 1 male, 2 female.</summary>
    public static void ACCSendSex(int sex) => ConnV2.Send(new AccSetSexData { sex = sex });

    /// <summary>Requests a change of the account's e-mail address. The server sends a code to the new address.</summary>
    public static void ACC_ChangeRequest(string email, string password) => ConnV2.Send(new AccChangeRequestData { email = email, password = password });
    /// <summary>Cancels a change of the e-mail address that the player hasn't confirmed yet.</summary>
    public static void ACC_ChangeCancel() => ConnV2.Send(new AccChangeCancelData());

    /// <summary>Completes the change of the e-mail address with the code that was sent to the new address.</summary>
    public static void ACC_ChangeVerify(string code)
    {
        ConnectionManager.StorePendingLogin(Main.myData["pending"]["email"].Text, ConnectionManager.loginPassword);
        ConnV2.Send(new AccChangeVerifyData { code = code });
    }

    /// <summary>
    /// Makes a change of the e-mail address final, so that it can no longer be undone. Requires the code that was sent to the old address.
    /// </summary>
    public static void ACC_RevokeCancel(string code) => ConnV2.Send(new AccChangeVerifyData("acc_revoke_cancel") { code = code });

    /// <summary>Requests the deletion of a registered account. The server sends a code by e-mail.</summary>
    public static void ACC_DeleteRequest(string password) => ConnV2.Send(new AccDelReqData { password = password });
    /// <summary>Deletes a registered account. Requires the code that the server has sent by e-mail after ACC_DeleteRequest.</summary>
    public static void ACC_DeleteVerify(string code) => ConnV2.Send(new AccDelVerData { code = code });

    /// <summary>Deletes a guest's account at once. Only registered players must confirm the deletion with a code from an e-mail.</summary>
    public static void ACC_Delete_GUID()
    {
        Log.Trace("Vexillora.AccountManagement_helper.ACC_Delete_GUID");
        ConnV2.Send(new ACC_DeleteGuidData());
    }

    /// <summary>
    /// Cancels the deletion of a registered account. Possible until the player confirms the deletion with the code from the e-mail.
    /// </summary>
    public static void ACC_DeleteCancel() => ConnV2.Send(new AccCanDelData());

    /// <summary>Requests the list of the player's soldiers (his characters). He has one for each language in which he plays.</summary>
    public static void SendGetMySoldiersData() => ConnV2.Send(new MySoldiersData());

    /// <summary>Sets the login data for an account with an e-mail address. A code from an e-mail can replace the password.</summary>
    static void SetLogin(string email, string password)
    {
        ConnectionManager.loginAuth = "EMAIL";
        ConnectionManager.loginEmail = email;
        ConnectionManager.loginPassword = password;
    }
}
