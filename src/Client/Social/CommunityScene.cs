namespace Vexillora.Client.Social;

/// <summary>The inn's common room, where everybody talks with everybody.</summary>
public sealed class CommunityScene : Component
{
    ChatHub chatHub = null!;

    protected override void Created() => LoadingRibbon.Hide();

    protected override void FirstFrame() => Open();

    /// <summary>The profile of somebody has lain on top.</summary>
    protected override void Shown()
    {
        if (chatHub.IsShown && chatHub.state != "opened") Open();
    }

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
