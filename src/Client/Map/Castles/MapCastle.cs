using System.Numerics;
using Vexillora.Client.Map.Areas;
using Vexillora.Client.Miniatures.Buildings;

namespace Vexillora.Client.Map.Castles;

/// <summary>Castle on the map. Its design depends on the owner's level, and it shows the towers that still stand.</summary>
public sealed class MapCastle : Component
{
    Vector3 tint = Vector3.One;
    Ruin? ruin;

    /// <summary>3D model of the castle that is shown now; null until the castle is drawn.</summary>
    public Castle? actCastle;

    /// <summary>Unused, always null: node that would be shown while the castle's owner tries to rebuild a tower.</summary>
    public Node? buildingGraph;

    /// <summary>Level of the castle that is shown, 1 to 25.</summary>
    public int level = 1;

    /// <summary>Number of towers that the castle shows now.</summary>
    public int actTowersCnt;

    /// <summary>Colour of the castle's owner.</summary>
    public Vector3 Tint
    {
        get => tint;
        set
        {
            tint = value;
            if (actCastle is not null) actCastle.Tint = value;
            if (ruin is not null) ruin.Tint = value;
        }
    }

    /// <summary>Returns the level of a player's castle, 1 to 25. It is the level of his soldier.</summary>
    public static int LevelOf(GamePlayer? owner) => Math.Clamp(owner?.soldier ?? 1, 1, 25);

    /// <summary>
    /// Returns the name of the castle's design: "1" to "25" for the owner's level, or "dark" for the dark lord, the opponent in coop matches.
    /// </summary>
    public static string RecipeOf(MapAreaData land) => RecipeOf(land.ownerData, land.owner);

    static string RecipeOf(GamePlayer? owner, int seat) => GameEngineV2Main.gameData is { gamerule: "coop" } && seat == 3 ? "dark" : $"{LevelOf(owner)}";

    protected override void Created() => buildingGraph?.SetActive(false);

    /// <summary>Builds the castle models of all players. The task completes when they are ready.</summary>
    public static Task Prepare(GameState game) => Task.WhenAll(game.Seats.Where(p => p.userid != 0).Select(p => Castle.Get(RecipeOf(p, p.gpId), isForMap: true)));

    /// <summary>Shows the castle of this area with its current towers, and animates a rebuilt or destroyed one.</summary>
    public void Draw(MapAreaData land)
    {
        level = LevelOf(land.ownerData);
        var recipe = RecipeOf(land);
        if (actCastle?.Recipe != recipe)
        {
            actCastle?.Destroy();
            actCastle = Node.Add(new Castle(recipe, AreaParts.Paint, isForMap: true) { Scale = Castle.PieceSize, Position = new(0, MapMeshes.Floor, 0), Tint = tint });
            actCastle.SetTowers(actTowersCnt);
        }
        buildingGraph?.SetActive(land.ownerData is { attacker: true, defender: true });
        if (land.towers == actTowersCnt) return;
        if (actTowersCnt > 0 && land.towers > actTowersCnt) ShowBuildVFX();
        if (actTowersCnt > 0 && land.towers < actTowersCnt) ShowExplodeVFX();
        actCastle.SetTowers(actTowersCnt = land.towers);
    }

    /// <summary>
    /// Shows the castle's ruin as a child of "place". If the player has reconnected since the castle fell, its design is unknown, and a standard ruin
    /// appears.
    /// </summary>
    public void DrawRuin(Node3D place)
    {
        if (ruin is not null) return;
        ruin = place.Add(new Ruin(actCastle?.Recipe ?? "12") { Tint = tint });
    }

    public void ShowCreateVFX() => Play("create");

    public void ShowBuildVFX()
    {
        Play("build");
        SoundManager.Play(SoundManager.instance.boosterBuildSounds);
    }

    public void ShowExplodeVFX()
    {
        Play("explode");
        actCastle?.Shake();
        Area3D.instance?.mapAreaCamera?.Shake();
        SoundManager.Play(SoundManager.instance.castleCollapseSounds);
    }

    void Play(string effect) => ParticleEffect.Play(Node, Assets3D.Effects[effect], new(0, MapMeshes.Floor, 0));
}
