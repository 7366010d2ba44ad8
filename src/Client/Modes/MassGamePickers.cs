namespace Vexillora.Client.Modes;

/// <summary>The colours that a side can have. Who picks one hears of it by a broadcast.</summary>
public sealed class CustomGameColorsPalette : Component
{
    /// <summary>The side whose colour it changes, by its usual one; the element's argument.</summary>
    public string colorId = "";

    Element items = null!;

    static GamePlayerColorsManager Manager => GamePlayerColorsManager.instance;

    protected override void Created()
    {
        colorId = ((Element)Node).Argument;
        items = Node.Need<Element>("Items");
        Draw();
    }

    /// <summary>The first entry of the table is nobody's to choose.</summary>
    void Draw()
    {
        var chosen = colorId switch { "red" => Manager.redIndex, "blue" => Manager.blueIndex, "green" => Manager.greenIndex, "black" => Manager.blackIndex, _ => -1 };
        foreach (var (i, swatch) in items.Elements.Index())
        {
            var entry = i + 1;
            swatch.Name = entry.ToString();
            swatch.Tint = Manager.colorTable[entry].UIColor.ToString();
            var button = swatch.GetOrAdd<Button>();
            button.Selected = entry == chosen;
            button.OnClick(() => OnItemClick(entry));
        }
    }

    protected override void Shown()
    {
        if (items is not null) Draw(); // the other palette, or a new game, may have changed it
    }

    public void OnItemClick(int index)
    {
        GamePlayerColorsManager.SetGameEngineV2Color(colorId, index);
        Draw();
        Main.BroadcastToAll("MASS_GAME_CREATE_COLORISE_BTN_BROADCAST");
    }

    public void OnClose()
    {
        Node.SetActive(false);
        Main.BroadcastToAll("ON_VXSOLDIER_ROTATE_ENABLE");
    }
}

/// <summary>Shows the chosen map, or a rolled one when it has no picture; a press asks for the others.</summary>
public sealed class MapSelectorButton : Component
{
    bool wasDrawn;

    protected override void Created()
    {
        if (!wasDrawn) Draw("HU");
    }

    public void Draw(string id)
    {
        wasDrawn = true;
        Node.Need<Art>("Land").Data = id;
    }

    public void OnClick() => Main.BroadcastToAll("OPEN_MAP_SELECTOR_PANEL");
}

/// <summary>All maps. Each item bears its map's id as its name.</summary>
public sealed class MapSelectorPanel : Component
{
    void OnItemClick(Button item) => Main.BroadcastToAll("MAP_SELECTOR_PANEL_ON_SELECT", item.Node.Name);
    void OnClick() => Main.BroadcastToAll("OPEN_MAP_SELECTOR_PANEL");
}
