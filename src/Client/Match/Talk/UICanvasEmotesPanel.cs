namespace Vexillora.Client.Match;

/// <summary>The movements that the player's soldier can show to the others.</summary>
public sealed class UICanvasEmotesPanel : Component
{
    public bool isVip;

    Element Items = null!;

    protected override void Created()
    {
        isVip = AccountManagement_helper.GetMyAccountRank() == "dragon";
        Items.Fill("emote", Emotes.All, (item, emote) =>
        {
            item.Name = "Item" + Array.IndexOf(Emotes.All, emote);
            item.Need<Icon>("Icon").Picture = "emotes/" + emote;
            var button = item.GetOrAdd<Button>();
            button.Usable = isVip || !Emotes.Vip.Contains(emote);
            item.Show("Lock", !button.Usable);
            button.OnClick(() => OnItemClick(emote));
        });
        ShowFootball();
    }

    protected override void Frame() => ShowFootball();

    void ShowFootball() => Items.Show("Item" + Array.IndexOf(Emotes.All, Emotes.Football), GameEngineV2Main.myPlayer is { } me && me.vipskin.Contains("SOCC"));

    public void OnItemClick(string id)
    {
        ConnectionManager.SendEmoteMsg(id);
        OnClose();
    }

    public void OnClose() => Node.SetActive(false);
}
