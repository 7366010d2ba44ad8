namespace Vexillora.Client.Home;

/// <summary>A kind of tile: in which phases it may stand, on which side, and how those of now are made. None is fine.</summary>
public sealed record HomeTile(string[] Phases, bool IsLeft, Func<IEnumerable<Element>> Make);

/// <summary>The tiles of the home screen in the order in which they stand there. A new kind joins by a line.</summary>
public static class HomeTiles
{
    static readonly string[] full = ["default"];

    public static readonly HomeTile[] All =
    [
        new(full, true, WolforderAlert),
        new(full, true, Blog),
    ];

    /// <summary>A tile from the shared template; its click calls only this.</summary>
    public static Element Tile(string name, string icon, string label, Action<Element> click, Dictionary<string, string>? more = null)
    {
        var tile = GameClient.Layouts.Get("Parts").Make("tile", new(more ?? []) { ["icon"] = icon, ["label"] = label });
        tile.Name = name;
        tile.GetOrAdd<Button>().OnClick(() => click(tile));
        return tile;
    }

    /// <summary>Reminds guests that an account keeps their castle.</summary>
    static IEnumerable<Element> WolforderAlert()
    {
        if (AccountManagement_helper.GetMyAccountRank() == "fox")
            yield return Tile("wolforderAlertScrollItem", "ranks/wolf", "@home_wolforder", _ => Main.DrawWolforderAlertWindow());
    }

    static IEnumerable<Element> Blog()
    {
        var key = "blog_url_" + Lang.langId;
        if (ConnectionManager.connectionConfigJson[key].Text is not { Length: > 0 } address) yield break;
        var tile = Tile("blogScrollItem", "scroll", "@home_news", tile => HomeSceneV2.instance?.OnClick("blog", tile), new() { ["alert"] = "!" });
        tile.Show("ALERT", Storage.Settings.Text(key) != address);
        yield return tile;
    }
}
