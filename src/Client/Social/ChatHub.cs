namespace Vexillora.Client.Social;

/// <summary>All chats in one place.</summary>
public sealed class ChatHub : Component
{
    public const int SystemMessage = 0;

    /// <summary>The hub of the present screen, if it has one.</summary>
    public static ChatHub? instance;

    public void SendMessageToChat(int msgid, string text, string fromName, int fromId, int messageType, int id, int flag, int time, int vip_expire, int profile) { }
}
