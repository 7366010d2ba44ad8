namespace Vexillora.Client.Core;

/// <summary>Part of Main that handles invitation links, and reports a new player's first steps to the server.</summary>
public sealed partial class Main
{
    /// <summary>Address with which all invitation links begin; the room's code follows. The server's configuration can name another one.</summary>
    public static string InvitationAddress => ConnectionManager.connectionConfigJson["invitation_url"].Text is { Length: > 0 } told ? told : new Uri(new Uri(ServerVisit.ConfigAddress), "/app").ToString();

    /// <summary>Stores an invitation link that has started the game or reached the running game. <see cref="ProcessDeepLink"/> follows it.</summary>
    public static void OnDeepLinkActivated(string url)
    {
        deeplinkURL = url;
        TraceLog("Vexillora.Main.OnDeepLinkActivated: " + url);
    }

    /// <summary>Follows the stored invitation link, and returns whether it could. If the room is on another computer, asks the player first.</summary>
    public static bool ProcessDeepLink()
    {
        if (deeplinkURL == "") return false;
        TraceLog("Vexillora.Main.ProcessDeepLink: " + deeplinkURL);
        var invitation = Invitation.Parse(deeplinkURL);
        if (invitation is { IsOnOtherServer: true } && IsOnWaitingScene) return false; // the question waits for the home screen
        deeplinkURL = "";
        if (invitation is null) return false;
        if (invitation.IsOnOtherServer)
        {
            ServerVisit.Ask(invitation);
            return true;
        }
        ConnectionManager.SendRoomEnter(invitation.Code);
        if (!ClosesWhenRoomOpens(NextScene)) LoadScene("WaitingScene");
        return true;
    }

    public static void CreateDeepLinkToPasteboard(string id, string code)
    {
        if (id == "friendlygame") Clipboard.Text = Invitation.CreateLink(InvitationAddress, code);
    }

    /// <summary>Reports a new player's current screen or message to the server.</summary>
    public static void ClientLog(string scene, string alert)
    {
        if (!EncryptionManager.handshake_in_progress && IsNewcomer)
            ConnV2.Send(new ClientLogData { deviceid = Device.Id, client_scene = scene, client_alert = alert });
    }

    static bool IsNewcomer => myData.Exists
        ? CoopUtil.GetTimeDiffTo(myData["regtime"].Int) < ConnectionManager.connectionConfigJson["client_log_days"].Int * 86400L
        : !Storage.Settings.Has("langId");

    public static bool IsRunningBlueStacks() => OperatingSystem.IsAndroid() && s_BlueStacksDirSigs.Any(Directory.Exists);
    public static bool IsTestFlightBuild() => OperatingSystem.IsIOS() && File.Exists(Path.Combine(AppContext.BaseDirectory, "../StoreKit/sandboxReceipt"));
}
