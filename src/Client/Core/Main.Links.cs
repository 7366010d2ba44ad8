namespace Vexillora.Client.Core;

/// <summary>Invitations by link, and what the server hears of a newcomer's way through the game.</summary>
public sealed partial class Main
{
    const string InvitationKey = "friendlygame";

    /// <summary>Invitations begin with this address; the room's code follows.</summary>
    public static string InvitationAddress => new Uri(new Uri(GameClient.Options.ConfigAddress), "/app").ToString();

    /// <summary>A link has started the game or called the running one. It is followed when the player's data come next.</summary>
    public static void OnDeepLinkActivated(string url)
    {
        deeplinkURL = url;
        TraceLog("Vexillora.Main.OnDeepLinkActivated: " + url);
    }

    /// <summary>Follows the stored link; true when it leads into a room.</summary>
    public static bool ProcessDeepLink()
    {
        if (deeplinkURL == "") return false;
        TraceLog("Vexillora.Main.ProcessDeepLink: " + deeplinkURL);
        var query = deeplinkURL.Split('?').ElementAtOrDefault(1) ?? "";
        deeplinkURL = "";
        if (query.Split('=') is not [InvitationKey, { Length: > 4 } code, ..]) return false;
        ConnectionManager.SendRoomEnter(code);
        if (!LeadsIntoRooms(NextScene)) LoadScene("WaitingScene");
        return true;
    }

    public static void CreateDeepLinkToPasteboard(string id, string code)
    {
        if (id == InvitationKey) Clipboard.Text = $"{InvitationAddress}?{InvitationKey}={code}";
    }

    /// <summary>Tells the server which screens and messages a newcomer sees.</summary>
    public static void ClientLog(string scene, string alert)
    {
        if (!EncryptionManager.handshake_in_progress && IsNewcomer)
            ConnV2.Send(new ClientLogData { deviceid = Device.Id, client_scene = scene, client_alert = alert });
    }

    static bool IsNewcomer => myData.Exists
        ? CoopUtil.GetTimeDiffTo(myData["regtime"].Int) < ConnectionManager.connectionConfigJson["client_log_days"].Int * 86400L
        : !Storage.Settings.Has("langId");

    public static bool IsRunningBlueStacks() => OperatingSystem.IsAndroid() && s_BlueStacksDirSigs.Any(Directory.Exists);
    public static bool IsTestFlightBuild() => OperatingSystem.IsIOS() && File.Exists(Path.Combine(GameClient.Options.Home, "../StoreKit/sandboxReceipt"));
}
