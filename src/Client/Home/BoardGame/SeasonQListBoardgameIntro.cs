namespace Vexillora.Client.Home;

/// <summary>What the board game is, and where it is to be had.</summary>
public sealed class SeasonQListBoardgameIntro : Component
{
    Text getBtnText = null!, descText = null!;

    protected override void FirstFrame() => Draw();

    public void Draw()
    {
        getBtnText.Value = Lang.Get("boardgame_get");
        descText.Value = Lang.Get("boardgame_desc");
    }

    void OnGetBtnClick()
    {
        if (ConnectionManager.connectionConfigJson["boardgame_market_url"].Text is { Length: > 0 } address) WebAddress.Open(address);
    }
}
