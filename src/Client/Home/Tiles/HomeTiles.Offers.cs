namespace Vexillora.Client.Home;

/// <summary>Part of HomeTiles: the tiles for announcements, news, seasonal events, the merchant's daily offer and the board game.</summary>
public static partial class HomeTiles
{
    /// <summary>Characters who can present the daily offer on its tile. Without one of them, the tile shows a chest.</summary>
    static readonly string[] characters = ["MERCHANT", "MESSENGER", "DRAGONMASTER"];

    /// <summary>Creates a tile for each announcement that the server has sent.</summary>
    static IEnumerable<Element> PutCampaignItem()
    {
        var campaign = Main.myData["campaign"];
        JsonValue[] campaigns = campaign.Kind switch
        {
            JsonKind.Object => [campaign],
            JsonKind.Array => [.. campaign],
            _ => [],
        };
        if (HomeSceneV2.instance is not { } home) return [];
        return CampaignV2.UpdatePanels(home.Node, campaigns).Select(window =>
        {
            var tile = CreateTile("campaignScrollItem", window.OnOpen);
            window.iconGo = tile.Need<Picture>("Icon");
            window.Draw();
            return tile;
        });
    }

    /// <summary>Creates the tile for the latest news, with a badge until the player has opened them.</summary>
    static IEnumerable<Element> PutBlogScrollItem()
    {
        var key = "blog_url_" + Lang.langId;
        if (ConnectionManager.connectionConfigJson[key].Text is not { Length: > 0 } address) yield break;
        Element tile = null!;
        tile = CreateTile("blogScrollItem", () => Open("blog", tile));
        tile.Show("ALERT", Storage.Settings.Text(key) != address);
        yield return tile;
    }

    /// <summary>Creates the tile for the current sales event, such as Black Friday, if there is one.</summary>
    static IEnumerable<Element> PutMarketSalesOffer()
    {
        var name = Main.myData["market"]["salesoffer"]["name"];
        if (!Main.myData["market"]["salesoffer"].Exists || name == "") yield break;
        var main = Main.instance;
        var window = name.Text switch
        {
            "BLACKFRIDAY" => main.eventBlackFriday,
            "NEWYEAR" => main.eventNewYear,
            "VALENTINE" => main.eventValentine,
            "DRAGONFOUNDATION" => main.eventDragonFoundation,
            "EASTER" => main.eventEaster,
            _ => "",
        };
        var tile = CreateTile("marketSalesOfferScrollViewItem", () =>
        {
            if (window != "") Main.DrawEventWindow(window);
        });
        foreach (var picture in tile.Need<Element>("Icon").Children) picture.SetActive(picture.Name == name.Text);
        yield return tile;
    }

    /// <summary>Creates the tile for the merchant's daily offer, if there is one.</summary>
    static IEnumerable<Element> PutMarketDailyOffer()
    {
        var offer = Main.myData["market"]["dailyoffer"];
        if (offer["description"] == "") yield break;
        var tile = CreateTile("marketDailyOfferScrollViewItem", MarketDailyOfferWindow.Open);
        var shown = Array.Find(characters, offer["character"].Text.Contains) ?? "CHEST";
        foreach (var character in characters.Append("CHEST")) tile.Show(character, character == shown);
        yield return tile;
    }

    /// <summary>
    /// Creates the tile for the screen that belongs to the board game, a printed version of this game. It exists only in Hungarian.
    /// </summary>
    static IEnumerable<Element> PutSeasonQListBoardgame()
    {
        if (Lang.langId == "hu")
            yield return CreateTile("seasonQListBoardgameScrollItem", () => Main.ChangeScene("SeasonQListBoardgameScene"));
    }

    /// <summary>Creates a tile for today's reward card. Currently unused, because a badge on the market button announces the card.</summary>
    public static IEnumerable<Element> PutMarketCardReward()
    {
        if (Main.myData["market"]["cardreward"] != "") yield return CreateTile("marketCardRewardScrollViewItem", () => Open("bank"));
    }
}
