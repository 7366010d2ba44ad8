namespace Vexillora.Client.Net;

/// <summary>
/// Manages the stored logins, each in one of nine slots per server. If a login stops working, the player can create a new account without losing the
/// old login.
/// </summary>
static class LoginStore
{
    const int Slots = 9;

    /// <summary>
    /// Returns the name of the setting that stores one part of the current login. "part" is, for example, "loginEmail" for the e-mail address.
    /// </summary>
    public static string SettingName(string part) => SettingName(part, Slot);

    static string SettingName(string part, int slot) => part + (slot == 0 ? "" : "-" + slot) + ServerSuffix;

    /// <summary>
    /// Reads the stored passwords on a background thread, because the system's keyring may ask the player to unlock it. Those needed
    /// for a login come first.
    /// </summary>
    public static Task PreloadPasswords()
    {
        List<string> names = [.. PasswordNames(Slot)];
        if (IsFirstStart) names.AddRange(PasswordNames(OtherSlot));
        if (IsSlotTaken(Slot)) names.AddRange([SettingName("loginSecret"), SettingName("loginPassword")]);
        return Storage.Secrets.Prefetch([.. names]);
    }

    /// <summary>
    /// Chooses another slot for a new login if the stored login can't be used now. The stored login is kept, because it may work again later.
    /// </summary>
    public static void ChooseFreeSlot()
    {
        var isLocked = ConnectionManager.lockedLogin != "";
        if (!isLocked && !ConnectionManager.loginRefused) return;
        if (IsCurrentStored) return;
        if (isLocked) Settings.Set("loginAwaited" + ServerSuffix, 1); // once the keyring is unlocked, the player is asked which login to use
        Slot = Enumerable.Range(0, Slots).FirstOrDefault(slot => !IsSlotTaken(slot), Slots - 1);
    }

    /// <summary>
    /// Whether the current login is the stored one. It isn't if the player has just typed another one, or if the client tries an address that he hasn't
    /// confirmed.
    /// </summary>
    public static bool IsCurrentStored
    {
        get
        {
            var (auth, name, value) = ConnectionManager.loginAuth == "EMAIL"
                ? ("EMAIL", "loginEmail", ConnectionManager.loginEmail)
                : ("GUID", "loginGuid", ConnectionManager.loginGuid);
            return Settings.Text(SettingName("loginAuth")) == auth && Settings.Text(SettingName(name)) == value;
        }
    }

    /// <summary>
    /// Whether another login than the current one is stored for this server. False if its password can't be read, for example because the keyring is
    /// locked.
    /// </summary>
    public static bool HasOther => !ServerVisit.IsActive && PasswordNames(OtherSlot).Any(name => Storage.Secrets.Read(name) != "");

    /// <summary>Whether the client can read an earlier login again, because the system's keyring is no longer locked.</summary>
    public static bool IsLockedLoginReadable => IsFirstStart && Settings.Has("loginAwaited" + ServerSuffix) && HasOther;

    /// <summary>Asks the player whether to use another stored login. Returns false if there is none, or if he has already declined.</summary>
    public static bool OfferOtherLogin()
    {
        if (hasDeclined || !HasOther) return false;
        Main.AlertDraw("", Lang.Get("login_other_castle"), true, true, "OTHER_CASTLE");
        return true;
    }

    /// <summary>Whether the player has declined to use another stored login.</summary>
    [ResetOn(ResetEvent.ClientEnd)] static bool hasDeclined;

    /// <summary>Switches to the next login that is stored for this server, and logs in with it.</summary>
    [OnOk("OTHER_CASTLE")]
    public static void UseOtherLogin()
    {
        Slot = OtherSlot;
        ConnectionManager.loginRefused = false;
        ContinueLogin();
    }

    /// <summary>Logs in with the current login, because the player has declined to use another stored one.</summary>
    [OnCancel("OTHER_CASTLE")]
    static void DeclineOtherLogin()
    {
        hasDeclined = true;
        ContinueLogin();
    }

    /// <summary>Restarts the client, so that it logs in with the login that was chosen.</summary>
    static void ContinueLogin()
    {
        Settings.Delete("loginAwaited" + ServerSuffix);
        Settings.Flush();
        Main.RetryConnection();
    }

    static Settings Settings => Storage.Settings;
    static bool IsFirstStart => ConnectionManager.conn_reason == "FIRST_TIME";

    /// <summary>Number of the slot, from 0 to 8, in which the current login is stored.</summary>
    static int Slot { get => Settings.Number("loginPlace" + ServerSuffix); set => Settings.Set("loginPlace" + ServerSuffix, value); }

    /// <summary>Number of the next slot that contains a login; -1 if there is none.</summary>
    static int OtherSlot => Enumerable.Range(Slot + 1, Slots - 1).Select(slot => slot % Slots).FirstOrDefault(IsSlotTaken, -1);

    static bool IsSlotTaken(int slot) => Settings.Text(SettingName("loginAuth", slot)) != "";

    /// <summary>
    /// Returns the name under which a login slot's password is stored, as an array with one element. For a free slot, the array is empty.
    /// </summary>
    static string[] PasswordNames(int slot)
    {
        if (!IsSlotTaken(slot)) return [];
        var isEmail = Settings.Text(SettingName("loginAuth", slot)) == "EMAIL";
        return [SettingName(isEmail ? "loginPassword" : "loginSecret", slot)];
    }

    /// <summary>Suffix of the names under which logins are stored, different for each server. Empty for the local server.</summary>
    static string ServerSuffix
    {
        get
        {
            var configuredFingerprint = EncryptionManager.Fingerprint(GameClient.Options.ServerKey);
            var current = ServerVisit.ConfigAddress.Split('#') is [_, var fingerprint] ? fingerprint : configuredFingerprint;
            return current == (GameClient.Options.LocalServerFingerprint ?? configuredFingerprint) ? "" : "-" + current;
        }
    }
}
