namespace Vexillora.Client.Social;

/// <summary>Screen that shows only the chat.</summary>
public sealed class CommunityScene : Component
{
    ChatHub chatHub = null!;

    protected override void Created() => LoadingRibbon.Hide();

    protected override void FirstFrame() => Open();

    protected override void ShownAgain()
    {
        if (chatHub.IsShown && chatHub.state != "opened") Open(); // another screen that covered this one has closed it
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
