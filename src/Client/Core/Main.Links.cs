namespace Vexillora.Client.Core;

/// <summary>Invitations by link, and what the server hears of a newcomer's way through the game.</summary>
public sealed partial class Main
{
    /// <summary>Invitations begin with this address; the room's code follows. A server that others reach by another name tells it.</summary>
    public static string InvitationAddress => ConnectionManager.connectionConfigJson["invitation_url"].Text is { Length: > 0 } told ? told : new Uri(new Uri(Visit.ConfigAddress), "/app").ToString();

    /// <summary>A link has started the game or called the running one. It is followed when the player's data come next.</summary>
    public static void OnDeepLinkActivated(string url)
    {
        deeplinkURL = url;
        TraceLog("Vexillora.Main.OnDeepLinkActivated: " + url);
    }

    /// <summary>Follows the stored link; true when it leads into a room. Before it leads to another computer, the player is asked, once he is at home.</summary>
    public static bool ProcessDeepLink()
    {
        if (deeplinkURL == "") return false;
        TraceLog("Vexillora.Main.ProcessDeepLink: " + deeplinkURL);
        var invitation = Invitation.Read(deeplinkURL);
        if (invitation is { IsElsewhere: true } && IsOnWaitingScene) return false;
        deeplinkURL = "";
        if (invitation is null) return false;
        if (invitation.IsElsewhere)
        {
            Visit.Ask(invitation);
            return true;
        }
        ConnectionManager.SendRoomEnter(invitation.Code);
        if (!LeadsIntoRooms(NextScene)) LoadScene("WaitingScene");
        return true;
    }

    public static void CreateDeepLinkToPasteboard(string id, string code)
    {
        if (id == "friendlygame") Clipboard.Text = Invitation.Write(InvitationAddress, code);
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
    public static bool IsTestFlightBuild() => OperatingSystem.IsIOS() && File.Exists(Path.Combine(AppContext.BaseDirectory, "../StoreKit/sandboxReceipt"));
}
