using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Match;

/// <summary>Chat on the results page. It only exists after friendly matches.</summary>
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

    public void DrawMessageDataChange()
    {
        if (!chat.ActiveSelf || GameEngineV2Main.messageData is not { } said) return;
        if (said.IsHint || VxSoldier.emotionAnimationsStatic.Contains(said.message)) return;
        if (GameEngineV2Main.GetPlayerFromUserId(said.from) is not { } speaker || Mutes.Messages.Contains(speaker.gpId)) return;
        lines.Add((speaker, said.message.Contains("predef_msg_") ? Lang.Get(said.message) : said.message));
        chatScrollContent.Fill("line", lines, (row, line) => ((Text)row).Value = $"{line.Who.name}: {line.Text}");
        chatScrollContent.ScrollTo(lines.Count - 1, place: 1);
    }
}
