namespace Vexillora.Client.Modes;

/// <summary>Palette from which the player chooses the colour of a team.</summary>
public sealed class CustomGameColorsPalette : Component
{
    /// <summary>Team for which a colour is chosen. Teams are named by their default colours: "red", "blue", "green" or "black".</summary>
    public string colorId = "";

    Element items = null!;

    static GamePlayerColorsManager Manager => GamePlayerColorsManager.instance;

    protected override void Created()
    {
        colorId = ((Element)Node).Argument;
        items = Node.Need<Element>("Items");
    }

    /// <summary>Draws the colours and marks the chosen one. The first colour, black, can't be chosen.</summary>
    void Draw()
    {
        var chosen = colorId switch
        {
            "red" => Manager.redIndex,
            "blue" => Manager.blueIndex,
            "green" => Manager.greenIndex,
            "black" => Manager.blackIndex,
            _ => -1,
        };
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

    protected override void Shown() => Draw(); // the colours may have changed since it was last open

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

/// <summary>Button that shows the selected map. It opens the list of all maps.</summary>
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

/// <summary>List of all maps. The name of each item is the map's id.</summary>
public sealed class MapSelectorPanel : Component
{
    void OnItemClick(Button item) => Main.BroadcastToAll("MAP_SELECTOR_PANEL_ON_SELECT", item.Node.Name);
    void OnClick() => Main.BroadcastToAll("OPEN_MAP_SELECTOR_PANEL");
}
