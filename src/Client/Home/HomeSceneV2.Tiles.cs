namespace Vexillora.Client.Home;

/// <summary>The two lists of tiles at the sides, and what a press on a tile opens.</summary>
public sealed partial class HomeSceneV2
{
    /// <summary>Room that the tiles leave: to the edges, and to the header and footer.</summary>
    const float Side = 4, WiderSide = 50, Above = 82, Below = 84;

    Element scrollViewLeft = null!, scrollViewRight = null!;
    float lastScreenWidth, lastScreenHeight;

    /// <summary>The tile of the feast that is on: its window comes from there.</summary>
    public Element? SalesTile => Node.Find("marketSalesOfferScrollViewItem") as Element;

    void KeepTilesInPlace()
    {
        var (width, height) = ((int)GameClient.Interface.Units.Width, (int)GameClient.Interface.Units.Height);
        if (width == lastScreenWidth && height == lastScreenHeight) return;
        (lastScreenWidth, lastScreenHeight) = (width, height);
        SetScrollViewsSize();
    }

    /// <summary>Wide screens keep a margin beside the lists.</summary>
    void SetScrollViewsSize()
    {
        var side = GameEngineV2Main.GetWholeAspectName() is "18:9" or "21:9" ? Side + WiderSide : Side;
        (scrollViewLeft.X, scrollViewRight.X) = (side, -side);
        foreach (var list in (Element[])[scrollViewLeft, scrollViewRight])
        {
            list.Y = Above;
            list.Height = Math.Max(0, GameClient.Interface.Units.Height - Above - Below);
        }
    }

    void DrawTiles()
    {
        RemoveAllScrollViewItem(scrollViewLeft);
        RemoveAllScrollViewItem(scrollViewRight);
        foreach (var tile in HomeTiles.All)
        {
            if (!tile.Phases.Contains(drawPhase)) continue;
            foreach (var made in tile.Make()) (tile.IsLeft ? scrollViewLeft : scrollViewRight).Need<Element>("Content").Add(made);
        }
    }

    static void RemoveAllScrollViewItem(Element list) => list.Need<Element>("Content").DestroyChildren();

    public void OnClick(string id, Element item)
    {
        switch (id)
        {
            case "tournament": Main.ChangeScene(ConnectionManager.loginAuth == "GUID" ? "AccountManagement" : "ChampionshipScene"); break;
            case "bank": Main.ChangeScene("MarketScene"); break;
            case "library_question_testing": Main.ChangeScene("Library_mini_quiz"); break;
            case "library_question_rating": Main.ChangeScene("Library_question_rating"); break;
            case "blog": OpenNews(item); break;
        }
    }

    /// <summary>What was read once is remembered, so that the tile only calls for attention when there is something new.</summary>
    static void OpenNews(Element item)
    {
        item.Show("ALERT", false);
        var key = "blog_url_" + Lang.langId;
        var address = ConnectionManager.connectionConfigJson[key].Text;
        Storage.Settings.Set(key, address);
        Storage.Settings.Flush();
        WebAddress.Open(address);
    }
}
