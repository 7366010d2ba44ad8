using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Match;

/// <summary>Panel with emotes: animations that the player's soldier performs for everybody.</summary>
public sealed class UICanvasEmotesPanel : Component
{
    /// <summary>Index of the first emote that only members of the Dragon Order (paying players) can use.</summary>
    const int FirstOfDragons = 10;
    /// <summary>Index of the emote that only soldiers in football shirts can use.</summary>
    const int Football = 16;

    const string FootballJump = "victory leap";

    public bool isVip;

    Element Items = null!;

    protected override void Created()
    {
        isVip = AccountManagement_helper.GetMyAccountRank() == "dragon";
        Items.Fill("emote", [.. VxSoldier.emotionAnimationsStatic.Except([FootballJump]).Append(FootballJump).Index()], (item, emote) =>
        {
            item.Name = "Item" + emote.Index;
            item.Need<Icon>("Icon").IconName = "emotes/" + emote.Item;
            var button = item.GetOrAdd<Button>();
            button.Enabled = isVip || emote.Index is < FirstOfDragons or Football;
            item.Show("Lock", !button.Enabled);
            button.OnClick(() => OnItemClick(emote.Item));
        });
        ShowFootball();
    }

    protected override void Frame() => ShowFootball();

    void ShowFootball() => Items.Show("Item" + Football, GameEngineV2Main.myPlayer is { } me && me.vipskin.Contains("SOCC"));

    public void OnItemClick(string id)
    {
        ConnectionManager.SendEmoteMsg(id);
        OnClose();
    }

    public void OnClose() => Node.SetActive(false);
}
