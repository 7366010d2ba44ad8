namespace Vexillora.Client.Core;

/// <summary>Part of Main that handles invitation links, and reports a new player's first steps to the server.</summary>
public sealed partial class Main
{
    /// <summary>
    /// Base address of invitation links, to which the code of a room (where friends meet for a match) is added. The server can set another one.
    /// </summary>
    public static string InvitationAddress
    {
        get
        {
            var configured = ConnectionManager.connectionConfigJson["invitation_url"].Text;
            return configured != "" ? configured : new Uri(new Uri(ServerVisit.ConfigAddress), "/app").ToString();
        }
    }

    /// <summary>
    /// Stores an invitation link that the player has opened. <see cref="ProcessDeepLink"/> handles it when the player is logged in and not in a
    /// match.
    /// </summary>
    public static void OnDeepLinkActivated(string url)
    {
        deeplinkURL = url;
        TraceLog("Vexillora.Main.OnDeepLinkActivated: " + url);
    }

    /// <summary>
    /// Handles the stored invitation link: enters the room to which it invites, but asks the player first if that room is on another server.
    /// Returns false if no link could be handled.
    /// </summary>
    public static bool ProcessDeepLink()
    {
        if (deeplinkURL == "") return false;
        TraceLog("Vexillora.Main.ProcessDeepLink: " + deeplinkURL);
        var invitation = Invitation.Parse(deeplinkURL);
        if (invitation is { IsOnOtherServer: true } && IsOnWaitingScene) return false; // the home screen asks later whether to go there
        deeplinkURL = "";
        if (invitation is null) return false;
        if (invitation.IsOnOtherServer)
        {
            if (IsInTournament) AlertDraw("", Lang.Get("champ_blocker"), true, false, ""); // he would miss its next match
            else ServerVisit.Ask(invitation);
            return true;
        }
        ConnectionManager.SendRoomEnter(invitation.Code);
        if (!ClosesWhenRoomOpens(NextScene)) LoadScene("WaitingScene");
        return true;
    }

    /// <summary>
    /// Follows an invitation link that has arrived during a match, as soon as the player is back in his room, or his tournament is over. The home screen
    /// follows links itself.
    /// </summary>
    static void FollowLinkAfterMatch(Scene opened)
    {
        if (clientState == "CLIENT_READY" && IsLobby(opened.Name) && !IsInTournament) ProcessDeepLink();
    }

    /// <summary>Whether the player takes part in a tournament, so that he can't play with friends now.</summary>
    static bool IsInTournament => tournamentData.Exists && tournamentData["state"] != "end";

    /// <summary>Copies an invitation link to the clipboard. Friends who open this link enter the player's room.</summary>
    /// <param name="id">Must be "friendlygame"; with any other value, nothing is copied.</param>
    /// <param name="code">Code of the room.</param>
    public static void CreateDeepLinkToPasteboard(string id, string code)
    {
        if (id == "friendlygame") Clipboard.Text = Invitation.CreateLink(InvitationAddress, code);
    }

    /// <summary>Reports to the server which screen or message box a new player sees. Does nothing for players who aren't new.</summary>
    public static void ClientLog(string scene, string alert)
    {
        if (!EncryptionManager.handshake_in_progress && IsNewPlayer)
            ConnV2.Send(new ClientLogData { deviceid = Device.Id, client_scene = scene, client_alert = alert });
    }

    static bool IsNewPlayer => myData.Exists
        ? CoopUtil.GetTimeDiffTo(myData["regtime"].Int) < ConnectionManager.connectionConfigJson["client_log_days"].Int * 86400L
        : !Storage.Settings.Has("langId");

    public static bool IsRunningBlueStacks() => OperatingSystem.IsAndroid() && s_BlueStacksDirSigs.Any(Directory.Exists);
    public static bool IsTestFlightBuild() => OperatingSystem.IsIOS() && File.Exists(Path.Combine(AppContext.BaseDirectory, "../StoreKit/sandboxReceipt"));
}
