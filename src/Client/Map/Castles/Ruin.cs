using System.Numerics;
using Vexillora.Client.Map.Areas;
using Vexillora.Client.Miniatures.Buildings;

namespace Vexillora.Client.Map.Castles;

/// <summary>3D model of a fallen castle with the stumps of its towers. It appears as soon as its meshes are built.</summary>
sealed class Ruin : Node3D
{
    readonly Model3D[] parts;

    /// <summary>
    /// Creates the ruin of a castle. "recipe" is the castle's name in castles.json: "1" to "25" by the owner's level, or "dark". "isForMap" leaves
    /// out the sides that the player can't see.
    /// </summary>
    public Ruin(string recipe, bool isForMap = true) : base("ruin " + recipe)
    {
        Scale = Castle.RuinSize;
        parts = [.. Enumerable.Range(0, 4).Select(_ => Add(new Model3D("Rubble") { Material = AreaParts.Paint, IsStatic = true }))];
        var castle = Castle.Get(recipe, isForMap);
        Attach(new RunWhenDone { Task = castle, Then = () => Show(castle) });
    }

    /// <summary>Whether the ruin's meshes are built, so that it can be seen.</summary>
    public bool IsBuilt => parts[0].Mesh is not null;

    public Vector3 Tint
    {
        set
        {
            foreach (var part in parts) part.Uniforms.Set("tint", value);
        }
    }

    void Show(Task<CastleModel> castle)
    {
        if (!castle.IsCompletedSuccessfully) return;
        var visible = castle.Result;
        var whole = castle.Result.Whole ?? castle.Result;
        parts[0].Mesh = visible.Fallen;
        parts[0].ShadowMesh = whole.Fallen;
        for (var i = 0; i < 3; i++)
        {
            parts[i + 1].Mesh = visible.Ruins[i];
            parts[i + 1].ShadowMesh = whole.Ruins[i];
        }
    }
}
