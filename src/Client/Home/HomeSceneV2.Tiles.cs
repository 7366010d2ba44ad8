namespace Vexillora.Client.Home;

/// <summary>Part of the home screen: the columns of tiles at both sides, and what a click on each tile opens.</summary>
public sealed partial class HomeSceneV2
{
    /// <summary>Margins of the tile columns in layout units. In wide windows, <c>ExtraSideMargin</c> is added to <c>SideMargin</c>.</summary>
    const float SideMargin = 4, ExtraSideMargin = 50, TopMargin = 82, BottomMargin = 84;

    Element scrollViewLeft = null!, scrollViewRight = null!;
    float lastScreenWidth, lastScreenHeight;

    /// <summary>Tile of the current sales event, such as Black Friday; null if there is none.</summary>
    public Element? SalesTile => Node.Find("marketSalesOfferScrollViewItem") as Element;

    /// <summary>Fits the columns of tiles into the window after its size has changed.</summary>
    void FitTileColumns()
    {
        var (width, height) = ((int)GameClient.Interface.Size.Width, (int)GameClient.Interface.Size.Height);
        if (width == lastScreenWidth && height == lastScreenHeight) return;
        lastScreenWidth = width;
        lastScreenHeight = height;
        SetScrollViewsSize();
    }

    /// <summary>Fits the columns of tiles between the header and the footer. Wide windows get a wider margin.</summary>
    void SetScrollViewsSize()
    {
        var side = GameEngineV2Main.GetWholeAspectName() is "18:9" or "21:9" ? SideMargin + ExtraSideMargin : SideMargin;
        scrollViewLeft.X = side;
        scrollViewRight.X = -side;
        foreach (var list in (Element[])[scrollViewLeft, scrollViewRight])
        {
            list.Y = TopMargin;
            list.Height = Math.Max(0, GameClient.Interface.Size.Height - TopMargin - BottomMargin);
        }
    }

    /// <summary>Names of the tiles that are already on the screen. Only new tiles are animated.</summary>
    [ResetOn(ResetEvent.Login)] static HashSet<string> knownTiles = [];

    void DrawTiles()
    {
        RemoveAllScrollViewItem(scrollViewLeft);
        RemoveAllScrollViewItem(scrollViewRight);
        foreach (var tile in HomeTiles.All.Where(tile => tile.Phases.Contains(drawPhase)))
            foreach (var made in tile.Make()) PutTile(made, tile.IsLeft);
        var before = knownTiles;
        var swinging = 0;
        knownTiles = [];
        foreach (var tile in ((Element[])[scrollViewLeft, scrollViewRight]).SelectMany(list => list.Need<Element>("Content").Elements))
        {
            var copies = 0;
            while (!knownTiles.Add(tile.Name + copies)) copies++;
            if (before.Contains(tile.Name + copies)) continue;
            var isRight = tile.FindAbove<ScrollArea>()?.Parent == scrollViewRight;
            tile.Attach(new SwingInAnimation { After = .08 * swinging, FromLeft = isRight });
            swinging++;
        }
        ScrollToEndingSale();
    }

    /// <summary>Number of seconds in a day.</summary>
    const int Day = 24 * 60 * 60;

    /// <summary>Tile to which the left column was scrolled because a sale ends within a day; null if it hasn't been scrolled yet.</summary>
    Element? endingSaleTile;

    /// <summary>Scrolls the left column once, so that the player notices a sale that ends within a day.</summary>
    void ScrollToEndingSale()
    {
        // A tile has no bounds until its first layout. If the tiles were redrawn before that, the column hasn't scrolled yet.
        var hasScrolled = endingSaleTile is { Bounds.IsEmpty: false };
        var secondsLeft = CoopUtil.GetTimeDiff(Main.myData["market"]["salesoffer"]["info"].Long);
        if (hasScrolled || secondsLeft is not (> 0 and <= Day)) return;
        // The daily offer's tile is directly below the sale's, so both become visible.
        endingSaleTile = (Node.Find("marketDailyOfferScrollViewItem") ?? SalesTile) as Element;
        if (endingSaleTile is { } tile) scrollViewLeft.Need<ScrollArea>("Viewport").JumpTo(tile, .85f); // above the edge where the list fades out
    }

    /// <summary>Adds a tile at the end of the left or right column.</summary>
    internal void PutTile(Element tile, bool isLeft) => (isLeft ? scrollViewLeft : scrollViewRight).Need<Element>("Content").Add(tile);

    /// <summary>Removes all tiles from a column.</summary>
    static void RemoveAllScrollViewItem(Element list) => list.Need<Element>("Content").DestroyChildren();

    /// <summary>Opens the screen that belongs to a tile, such as "tournament". "item" is the tile itself.</summary>
    public void OnClick(string id, Element? item)
    {
        switch (id)
        {
            case "tournament": Main.ChangeScene(ConnectionManager.loginAuth == "GUID" ? "AccountManagement" : "ChampionshipScene"); break;
            case "profile": MyProgressWindow.Open(); break;
            case "bank": Main.ChangeScene("MarketScene"); break;
            case "library_question_testing": Main.ChangeScene("Library_mini_quiz"); break;
            case "library_question_rating": Main.ChangeScene("Library_question_rating"); break;
            case "blog": OpenNews(item!); break;
        }
    }

    /// <summary>Opens the page with the latest news, and hides the badge until there is newer news.</summary>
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
