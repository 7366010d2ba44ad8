namespace Vexillora.Client.Net;

/// <summary>
/// Manages the player's visit to a friend's server on another computer. It begins with an invitation to a room, and ends when the player leaves
/// the room.
/// </summary>
public static class ServerVisit
{
    /// <summary>Screens that guests on a friend's server can't open.</summary>
    static readonly string[] homeScenes = ["HomeScene", "FriendlyGameMainScene", "AccountManagement"];

    /// <summary>The invitation to a friend's game server that the player has accepted; null if he is on his usual server.</summary>
    [ResetOn(ResetEvent.ClientEnd)] static Invitation? accepted;
    /// <summary>The invitation to a friend's game server while a message box asks the player whether to accept it.</summary>
    [ResetOn(ResetEvent.ClientEnd)] static Invitation? pending;

    /// <summary>
    /// Sex of the player's soldier (his character): 1 male, 2 female. On a friend's game server, he gets a soldier of the same sex.
    /// </summary>
    [ResetOn(ResetEvent.ClientEnd)] public static int sex;

    /// <summary>
    /// Fingerprint of the public key of the player's usual game server. An invitation with the same fingerprint leads to that server.
    /// </summary>
    [ResetOn(ResetEvent.ClientEnd)] static string homeFingerprint = "";

    // Settings with the invitation link of a visit that hasn't ended, and the time when it began (Unix time).
    const string LinkSetting = "visitLink", TimeSetting = "visitTime";

    /// <summary>Number of seconds after which a player who starts the game again is no longer asked whether he returns to his friend's server.</summary>
    const int MaxVisitAge = 6 * 3600;

    /// <summary>Invitation link of a visit during which the game was closed or crashed; "" for none.</summary>
    public static string InterruptedLink =>
        CoopUtil.GetEpochTimeNow() - Storage.Settings.Number(TimeSetting) < MaxVisitAge ? Storage.Settings.Text(LinkSetting) : "";

    /// <summary>Whether the player is on a friend's server instead of his usual one.</summary>
    public static bool IsActive => accepted is not null;

    /// <summary>Address of the current server's configuration. It can end with "#" and the fingerprint of the server's key.</summary>
    public static string ConfigAddress => accepted?.ConfigAddress ?? GameClient.Options.ConfigAddress;

    /// <summary>Host name of the current server, for messages.</summary>
    public static string HostName => new Uri(ConfigAddress).Host;

    /// <summary>Asks the player whether to follow an invitation to another server.</summary>
    public static void Ask(Invitation invitation)
    {
        Main.WithdrawAlert("VISIT"); // a newer invitation replaces the last one
        pending = invitation;
        var question = invitation.Link == InterruptedLink ? "visit_return" : "visit_ask";
        Main.AlertDraw("", Lang.Get(question).With("#address", new Uri(invitation.Link).Host), true, true, "VISIT");
    }

    /// <summary>Connects to the friend's server to which the player has accepted an invitation.</summary>
    [OnOk("VISIT")]
    public static void Begin()
    {
        if (!IsActive)
        {
            sex = Math.Max(1, Main.myData["sex"].Int);
            homeFingerprint = EncryptionManager.Fingerprint(EncryptionManager.pubKey);
        }
        if (pending?.Fingerprint != homeFingerprint) ConnectTo(pending);
        else
        {
            // The invitation leads to a room on the player's own server.
            Main.OnDeepLinkActivated(pending.Link);
            End();
        }
    }

    /// <summary>Connects to the player's usual server again.</summary>
    [OnOk("VISIT_END"), OnCancel("VISIT_LOST")]
    public static void End() => ConnectTo(null);

    /// <summary>Connects to the friend's server to which an invitation leads, or to the player's usual server if "invitation" is null.</summary>
    static void ConnectTo(Invitation? invitation)
    {
        ConnectionManager.End();
        Main.instance.CancelCall(nameof(Main.Reconnect));
        accepted = invitation;
        StoreLink();
        if (GameClient.Options.ServerKey != "") EncryptionManager.pubKey = GameClient.Options.ServerKey;
        StaticState.SetPlayer(0);
        Main.StartClient();
    }

    /// <summary>Saves the link of the current visit at once, in case the game crashes. Without a visit, deletes the saved link.</summary>
    [OnCancel("VISIT")]
    static void StoreLink()
    {
        var settings = Storage.Settings;
        if (accepted is null)
        {
            settings.Delete(LinkSetting);
            settings.Delete(TimeSetting);
        }
        else
        {
            settings.Set(LinkSetting, accepted.Link);
            settings.Set(TimeSetting, (int)CoopUtil.GetEpochTimeNow());
        }
        settings.Flush();
    }

    /// <summary>
    /// Takes the public key for encrypting the connection from the server's configuration. Returns false if the key doesn't match the fingerprint in
    /// <see cref="ConfigAddress"/>.
    /// </summary>
    public static bool UseServerKey()
    {
        if (ConfigAddress.Split('#') is not [_, var fingerprint]) return true; // the usual server, whose key the client already has
        var key = ConnectionManager.connectionConfigJson["server_key"].Text;
        if (EncryptionManager.Fingerprint(key) != fingerprint) return false;
        EncryptionManager.pubKey = key;
        return true;
    }

    /// <summary>Creates a guest account on the game server to which a friend has invited the player.</summary>
    public static void CreateGuestAccount() => ConnectionManager.LogInAsNewGuest(sex, 2);

    /// <summary>
    /// Enters the room to which a friend on another server has invited the player. Returns false if the player hasn't accepted such an invitation.
    /// </summary>
    public static bool EnterRoom()
    {
        if (accepted is null) return false;
        ConnectionManager.SendRoomEnter(accepted.Code);
        if (Main.NextScene == Main.MatchScene) Main.LoadScene("WaitingScene"); // the player's match has ended while he was disconnected
        return true;
    }

    /// <summary>
    /// Returns the screen to open when "scene" is requested, because guests on a friend's server can't open all screens. Returns null if the guest's
    /// visit ends; the client then restarts.
    /// </summary>
    public static string? RedirectScene(string scene)
    {
        if (!IsActive || !homeScenes.Contains(scene)) return scene;
        if (Main.fgData.Exists && Main.myData.Exists) return Main.SceneAfterMatch; // without "myData" he isn't logged in there
        End();
        return null;
    }
}
