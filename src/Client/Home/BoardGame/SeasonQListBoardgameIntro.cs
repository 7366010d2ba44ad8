namespace Vexillora.Client.Home;

/// <summary>Introduces the board game version of this game, with a link to its shop.</summary>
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
