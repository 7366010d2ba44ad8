namespace Vexillora.Client.Social;

/// <summary>Screen that shows only the chat.</summary>
public sealed class CommunityScene : Component
{
    ChatHub chatHub = null!;

    protected override void Created() => LoadingRibbon.Hide();

    protected override void FirstFrame() => Open();

    /// <summary>Opens the chat again when the player returns to this screen, because other screens can close the chat.</summary>
    protected override void Shown()
    {
        if (chatHub.IsShown && chatHub.state != "opened") Open();
    }

    /// <summary>Opens the chat, with the list of rooms beside the messages.</summary>
    void Open()
    {
        chatHub.HubOpen(ChatHub.ROOM.LOBBY, "all");
        chatHub.ReDrawFriendList();
    }

    void OnClose()
    {
        chatHub.HubClose();
        Main.HistoryBack();
    }

    protected override void Destroyed() => chatHub.HubClose();
}
