namespace Vexillora.Client.Map;

/// <summary>Manages all areas of a map. Most methods call the method with a similar name on each area.</summary>
public sealed class MapAreasManager : Component
{
    readonly List<MapAreaElement> areas = [];

    public IReadOnlyList<MapAreaElement> Areas => areas;

    public void Draw()
    {
        DrawColors();
        DrawTowns();
    }

    /// <summary>Redraws the areas that have a new owner, in his colour.</summary>
    public void DrawColors()
    {
        foreach (var area in areas)
            if (area.data.color != area.color) area.DrawMyColor();
    }

    public void DrawTowns() => areas.ForEach(area => area.DrawMyTown());
    /// <summary>Updates all areas after a message about a player's move, such as his vote for an area.</summary>
    public void DrawInfoChange() => areas.ForEach(area => area.DrawInfochange());
    public void HideAvailables() => areas.ForEach(area => area.HideMyAvailable());
    public void DisableClickAreas() => areas.ForEach(area => area.clickable = false);
    /// <summary>Moves all towns below the ground, where they are invisible. Unused.</summary>
    public void SetStartHidePositions() => areas.ForEach(area => area.SetStartHidePosition());
    /// <summary>Makes all towns rise out of the ground. Unused.</summary>
    public void SetStartShowPositions() => areas.ForEach(area => area.SetStartShowPosition());

    /// <summary>Marks the areas whose bits are set in <see cref="GameState.available"/>. Only the player whose turn it is can click them.</summary>
    public void ShowAvailables()
    {
        var game = GameEngineV2Main.gameData!;
        var acting = GameEngineV2Main.actActionPlayer;
        if (game.phase != "SELECTION") DisableClickAreas();
        if (game.available <= 0) return;
        var isMine = UICanvas.CanChoose(game);
        foreach (var area in areas.Take(31))
        {
            if ((game.available >> (area.data.id - 1) & 1) == 0) continue;
            area.clickable = isMine;
            area.available = true;
            area.ShowMyAvailable(acting?.color ?? "none");
        }
    }

    internal void Add(MapAreaElement area) => areas.Add(area);
}
