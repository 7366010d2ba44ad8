using System.Numerics;
using Vexillora.Client.Map.Areas;
using Vexillora.Client.Map.Buildings;

namespace Vexillora.Client.Map.Castles;

/// <summary>A fallen castle with the stumps of its towers. It appears as soon as it has been shaped.</summary>
sealed class Ruin : Node3D
{
    readonly Model3D[] parts;

    public Ruin(string recipe, float bold) : base("ruin " + recipe)
    {
        parts = [.. Enumerable.Range(0, 4).Select(_ => Add(new Model3D("Rubble") { Material = AreaParts.Paint, Still = true }))];
        var castle = Castle.Get(recipe, bold);
        Attach(new Arrival { Shapes = castle, Then = () => Show(castle) });
    }

    public Vector3 Tint
    {
        set
        {
            foreach (var part in parts) part.Values.Set("tint", value);
        }
    }

    void Show(Task<CastleModel> castle)
    {
        if (!castle.IsCompletedSuccessfully) return;
        parts[0].Mesh = castle.Result.Fallen;
        for (var i = 0; i < 3; i++) parts[i + 1].Mesh = castle.Result.Ruins[i];
    }
}
