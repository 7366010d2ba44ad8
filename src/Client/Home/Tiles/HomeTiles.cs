namespace Vexillora.Client.Home;

/// <summary>Describes a kind of tile on the home screen.</summary>
/// <param name="Phases">
/// Players who see the tile: "onboarding_fox" (new players), "onboarding_fox_2" (after the first match), "beginner", or "default" (all others).
/// </param>
/// <param name="IsLeft">Whether the tile is in the left column.</param>
/// <param name="Make">Creates the tiles, or none if there is nothing to show.</param>
public sealed record HomeTile(string[] Phases, bool IsLeft, Func<IEnumerable<Element>> Make);

/// <summary>
/// Creates the tiles on the home screen, in the order of <see cref="All"/>. A new kind of tile needs an entry there, and a template in HomeTileSet.xml or
/// a layout of its own.
/// </summary>
public static partial class HomeTiles
{
    const string TemplateLayout = "HomeTileSet";

    /// <summary>Value of <see cref="HomeTile.Phases"/> for tiles that only experienced players see.</summary>
    static readonly string[] defaultOnly = ["default"];

    /// <summary>Value of <see cref="HomeTile.Phases"/> for tiles that beginners and experienced players see.</summary>
    static readonly string[] fromBeginner = ["default", "beginner"];

    /// <summary>Value of <see cref="HomeTile.Phases"/> for tiles that players see after their first match.</summary>
    static readonly string[] fromSecondMatch = ["default", "beginner", "onboarding_fox_2"];

    /// <summary>Value of <see cref="HomeTile.Phases"/> for tiles that all players see.</summary>
    static readonly string[] allPhases = ["default", "beginner", "onboarding_fox_2", "onboarding_fox"];

    public static readonly HomeTile[] All =
    [
        new(defaultOnly, true, PutSavePoints),
        new(defaultOnly, true, PutWolforderAlert),
        new(fromSecondMatch, true, PutMyProgress),
        new(defaultOnly, true, PutLegendBonus),
        new(defaultOnly, true, PutCampaignItem),
        new(defaultOnly, true, PutBlogScrollItem),
        new(defaultOnly, true, PutMarketSalesOffer),
        new(defaultOnly, true, PutMarketDailyOffer),
        new(fromBeginner, true, PutVideoAd),
        new(allPhases, false, PutSeasonQListBoardgame),
        new(defaultOnly, false, PutCustomQuests),
        new(defaultOnly, false, PutQuestScrollItems),
        new(allPhases, false, PutOwnTournament),
        new(defaultOnly, false, PutNextTournament),
        new(defaultOnly, true, PutQlistTournamentScrollItems),
        new(defaultOnly, false, PutLibraryItems),
    ];

    /// <summary>Creates a tile from a template in HomeTileSet.xml, and sets what a click does.</summary>
    static Element CreateTile(string template, Action click, Dictionary<string, string>? values = null)
    {
        var tile = GameClient.Layouts.Get(TemplateLayout).Make(template, values);
        tile.Name = template;
        tile.GetOrAdd<Button>().OnClick(click);
        return tile;
    }

    static void Open(string id, Element? tile = null) => HomeSceneV2.instance?.OnClick(id, tile);

    /// <summary>Adds three test tiles to each column, with which developers can test scrolling.</summary>
    public static void PutTestScrollItems()
    {
        if (HomeSceneV2.instance is not { } home) return;
        for (var index = 0; index < 3; index++)
        {
            var number = index;
            home.PutTile(CreateTile("scrollViewItem", () => OnTestListItemClick(number), new() { ["text"] = index + "Ez egy elem." }), isLeft: true);
        }
        for (var index = 0; index < 3; index++)
        {
            var tile = CreateTile("scrollViewItem", () => { }, new() { ["text"] = index + " Ez egy elem." });
            home.PutTile(tile, isLeft: false);
        }
    }

    /// <summary>
    /// Sample list of quests, which developers open and close by clicking a sample tile (see <see cref="PutTestScrollItems"/>); null if it was never
    /// opened.
    /// </summary>
    [ResetOn(ResetEvent.ClientEnd)] static Element? questView;

    /// <summary>Handles a click on a test tile, which developers add to the home screen. The first two tiles show quests.</summary>
    static void OnTestListItemClick(int index)
    {
        if (index == 1) QuestsV2Manager.LoadAndDraw(SceneMode.OnTop, "OpenQuestHub");
        if (index == 0)
        {
            if (questView is { IsDestroyed: false }) questView.Destroy();
            else questView = QuestsV2Manager.CreateQuestV2QuestsView(HomeSceneV2.instance!.Node);
        }
        SoundManager.Play(SoundManager.instance.clickListSound);
    }
}
