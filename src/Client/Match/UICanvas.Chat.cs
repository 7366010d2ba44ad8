namespace Vexillora.Client.Match;

/// <summary>Part of UICanvas with the chat for players who wait until a mass duel (a match of two teams) starts.</summary>
public sealed partial class UICanvas
{
    public ChatHub chatHub = null!;
    public Element chatHubOpenBtn = null!;
    Element chatWindow = null!;

    void OnChatHubOpenBtnClick() => ShowChatHub();
    void OnChatCloseClick() => HideChatHub();

    public static void ShowChatHub()
    {
        if (instance is not { chatHub.IsDestroyed: false } canvas) return;
        canvas.chatWindow.SetActive(true);
        canvas.chatWindow.MoveToFront();
        canvas.chatHub.HubOpen(ChatHub.ROOM.LOBBY, "all");
        canvas.chatHub.ReDrawRoom(canvas.chatHub.actRoom);
    }

    public static void HideChatHub()
    {
        if (instance is not { chatHub.IsDestroyed: false } canvas) return;
        canvas.chatHub.Hide();
        canvas.chatWindow.SetActive(false);
    }

    void RemoveChat()
    {
        chatHubOpenBtn.SetActive(false);
        if (chatHub.IsDestroyed) return;
        chatHub.HubClose();
        chatWindow.Destroy();
    }
}
