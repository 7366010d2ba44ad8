using System.Numerics;
using Vexillora.Client.Map.Areas;
using Vexillora.Client.Miniatures.Buildings;

namespace Vexillora.Client.Map.Castles;

/// <summary>3D model of a fallen castle with the stumps of its towers. It appears as soon as its meshes are built.</summary>
sealed class Ruin : Node3D
{
    readonly Model3D[] parts;

    /// <summary>
    /// Creates the ruin of a castle with the design "recipe". If "piece" is true, as on the map, only the sides that the player can see are
    /// built.
    /// </summary>
    public Ruin(string recipe, bool piece = true) : base("ruin " + recipe)
    {
        Scale = Castle.RuinSize;
        parts = [.. Enumerable.Range(0, 4).Select(_ => Add(new Model3D("Rubble") { Material = AreaParts.Paint, IsStatic = true }))];
        var castle = Castle.Get(recipe, piece);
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
        var (seen, whole) = (castle.Result, castle.Result.Whole ?? castle.Result);
        (parts[0].Mesh, parts[0].ShadowMesh) = (seen.Fallen, whole.Fallen);
        for (var i = 0; i < 3; i++) (parts[i + 1].Mesh, parts[i + 1].ShadowMesh) = (seen.Ruins[i], whole.Ruins[i]);
    }
}
