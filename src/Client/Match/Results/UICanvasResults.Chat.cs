using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Match;

/// <summary>Part of the results page with the chat, which is only available after friendly matches.</summary>
public sealed partial class UICanvasResults
{
    TextField chatInput = null!;
    VirtualList chatScrollContent = null!;

    readonly List<(GamePlayer Who, string Text)> lines = [];

    void OpenChat()
    {
        UICanvasPlayerbox.predefDisabledByChat = true;
        chat.SetActive(true);
    }

    public void OnChatInput()
    {
        var text = chatInput.Value.Trim();
        if (text != "") ConnectionManager.SendEmoteMsg(text);
        chatInput.Value = "";
    }

    /// <summary>Adds the message that has just arrived from a player to the chat on the results page.</summary>
    public void DrawMessageDataChange()
    {
        if (!chat.ActiveSelf || GameEngineV2Main.messageData is not { } message) return;
        if (message.IsHint || VxSoldier.emotionAnimationsStatic.Contains(message.message)) return;
        if (GameEngineV2Main.GetPlayerFromUserId(message.from) is not { } speaker || MutedPlayers.Messages.Contains(speaker.gpId)) return;
        lines.Add((speaker, message.message.Contains("predef_msg_") ? Lang.Get(message.message) : message.message));
        chatScrollContent.Fill("line", lines, (row, line) => ((Text)row).Value = $"{line.Who.name}: {line.Text}");
        chatScrollContent.ScrollTo(lines.Count - 1, alignment: 1);
    }
}
