namespace Vexillora.Client.Economy;

/// <summary>Tabs of the barracks, for the soldier's outfits, his next level, and the castle.</summary>
public sealed class BarrackV2_page_toggle_group_menu : Component
{
    /// <summary>Names of the barracks screens, by the name of the tab that opens them.</summary>
    static readonly Dictionary<string, string> scenes = new()
    {
        ["SOLDIER"] = "BarrackV2_soldier",
        ["SOLDIER_UPDATE"] = "BarrackV2_soldier_update",
        ["CASTLE"] = "BarrackV2_castle",
    };

    /// <summary>Selects a tab by its index. Also shows the next soldier level that the player can buy, on the tab for buying levels.</summary>
    public void Draw(int page)
    {
        Node.SetText("SOLDIER/Label", Lang.Get("soldier"));
        Node.SetText("SOLDIER_UPDATE/Label", Lang.Get("soldier_update"));
        Node.SetText("CASTLE/Label", Lang.Get("castle_update"));
        DrawShield(BarrackV2_helper.NextLevel().lvl);
        var tabs = Node.Get<VexlToggleGroup>()!;
        tabs.active = null; // drawing the active tab a second time would remove its mark
        tabs.Draw(tabs.allChildren[page]);
    }

    public void DrawShield(int _lvl) => Node.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(_lvl);

    public void OnToggleMenuClick(Button _go)
    {
        if (scenes.TryGetValue(_go.Node.Name, out var scene)) Main.ChangeScene(scene);
    }
}
