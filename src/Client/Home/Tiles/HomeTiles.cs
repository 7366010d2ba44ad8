namespace Vexillora.Client.Home;

/// <summary>
/// A kind of tile on the home screen: the phases in which it is shown (from new to experienced players), its column, and the function that
/// creates its tiles.
/// </summary>
public sealed record HomeTile(string[] Phases, bool IsLeft, Func<IEnumerable<Element>> Make);

/// <summary>
/// Creates the tiles of the home screen, in the order of <c>All</c>. A new kind of tile needs an entry there and a template in HomeTileSet.xml.
/// </summary>
public static partial class HomeTiles
{
    const string Set = "HomeTileSet";

    static readonly string[] full = ["default"], grown = ["default", "beginner"], experienced = ["default", "beginner", "onboarding_fox_2"],
        all = ["default", "beginner", "onboarding_fox_2", "onboarding_fox"];

    public static readonly HomeTile[] All =
    [
        new(full, true, PutSavePoints),
        new(full, true, PutWolforderAlert),
        new(experienced, true, PutMyProgress),
        new(full, true, PutLegendBonus),
        new(full, true, PutCampaignItem),
        new(full, true, PutBlogScrollItem),
        new(full, true, PutMarketSalesOffer),
        new(full, true, PutMarketDailyOffer),
        new(grown, true, PutVideoAd),
        new(all, false, PutSeasonQListBoardgame),
        new(full, false, PutCustomQuests),
        new(full, false, PutQuestScrollItems),
        new(full, false, PutTournamentScrollItems),
        new(full, true, PutQlistTournamentScrollItems),
        new(full, false, PutLibraryItems),
    ];

    /// <summary>Creates a tile from a template, and sets what a click does.</summary>
    static Element Tile(string template, Action click, Dictionary<string, string>? values = null)
    {
        var tile = GameClient.Layouts.Get(Set).Make(template, values);
        tile.Name = template;
        tile.GetOrAdd<Button>().OnClick(click);
        return tile;
    }

    static void Open(string id, Element? tile = null) => HomeSceneV2.instance?.OnClick(id, tile);

    /// <summary>Adds enough tiles to both columns to make them scroll, for tests by developers.</summary>
    public static void PutTestScrollItems()
    {
        if (HomeSceneV2.instance is not { } home) return;
        for (var index = 0; index < 3; index++)
        {
            var number = index;
            home.PutTile(Tile("scrollViewItem", () => OnTestListItemClick(number), new() { ["text"] = index + "Ez egy elem." }), isLeft: true);
        }
        for (var index = 0; index < 3; index++) home.PutTile(Tile("scrollViewItem", () => { }, new() { ["text"] = index + " Ez egy elem." }), isLeft: false);
    }

    /// <summary>Compact list of the quests, which a click on the first test tile opens or closes.</summary>
    [ResetOn(ResetEvent.ClientEnd)] static Element? questView;

    static void OnTestListItemClick(int index)
    {
        if (index == 1) QuestsV2Manager.LoadAndDraw(SceneMode.OnTop, "OpenQuestHub");
        if (index == 0)
        {
            if (questView is { Destroyed: false }) questView.Destroy();
            else questView = QuestsV2Manager.CreateQuestV2QuestsView(HomeSceneV2.instance!.Node);
        }
        SoundManager.Play(SoundManager.instance.clickListSound);
    }
}
