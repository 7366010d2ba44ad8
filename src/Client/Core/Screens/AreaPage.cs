namespace Vexillora.Client.Core;

/// <summary>Stands in for a screen that isn't built yet: says where the player is, and leads back.</summary>
public sealed class AreaPage : Component
{
    /// <summary>Areas by the first letters of their scenes: the key of the name, and a sign.</summary>
    static readonly (string Scene, string Key, string Icon)[] areas =
    [
        ("GameEngineIslands", "area_modes", "map"), ("GameEngine", "area_match", "swords"),
        ("Friendly", "area_modes", "friends"), ("MassGame", "area_modes", "friends"), ("Islands", "area_modes", "map"), ("Game", "area_modes", "swords"),
        ("Quest", "area_quests", "scroll"), ("Reward", "area_quests", "gift"),
        ("Library", "area_library", "book"), ("Clan", "area_clans", "banner"),
        ("Community", "area_social", "friends"), ("Profile", "area_social", "shield"), ("Chat", "area_social", "chat"), ("Friend", "area_social", "friends"),
        ("Champ", "area_champ", "trophy"), ("Ranklist", "area_champ", "medal"),
        ("", "area_market", "stall"),
    ];

    Text Title = null!;
    Icon Sign = null!;

    public static Element Make(string scene)
    {
        var page = GameClient.Layouts.Make(nameof(AreaPage));
        page.Name = scene;
        return page;
    }

    protected override void Created()
    {
        var area = areas.First(a => Node.Name.StartsWith(a.Scene));
        Title.SetKey(area.Key);
        Sign.Picture = area.Icon;
    }

    void HistoryBack()
    {
        if (World.ActiveScene.Name == Node.Name) Main.HistoryBack();
        else World.Unload(Node.Name); // it lies on top of another one
    }
}
