using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Modes.Islands;

/// <summary>
/// The meshes of the islands game (a quiz for one player). The constructor needs them in the order in which IslandShapes builds them.
/// </summary>
sealed class IslandMeshes
{
    public IslandMeshes((Mesh<SolidVertex> Solid, Mesh<SolidVertex> Animated)[] built)
    {
        var rest = built[^11..];
        Islets = [.. built[..^11].Select(item => item.Solid)];
        Planks = rest[0].Solid;
        LastPlanks = rest[1].Solid;
        Broken = rest[2].Solid;
        Board = rest[3].Solid;
        (Harbour, Flag) = rest[4];
        Far = [.. rest[5..9].Select(item => item.Solid)];
        Gull = rest[9].Solid;
        Wings = rest[10].Solid;
    }

    public Mesh<SolidVertex>[] Islets { get; }
    /// <summary>A piece of a bridge.</summary>
    public Mesh<SolidVertex> Planks { get; }
    /// <summary>The last piece of a bridge, which has one more post.</summary>
    public Mesh<SolidVertex> LastPlanks { get; }
    /// <summary>A piece of a bridge whose planks have broken.</summary>
    public Mesh<SolidVertex> Broken { get; }

    /// <summary>A single plank, for a bridge that breaks.</summary>
    public Mesh<SolidVertex> Board { get; }

    public Mesh<SolidVertex> Harbour { get; }
    public Mesh<SolidVertex> Flag { get; }

    /// <summary>Three islands and a ship, for the background.</summary>
    public Mesh<SolidVertex>[] Far { get; }
    public Mesh<SolidVertex> Gull { get; }
    /// <summary>Wings of the gull.</summary>
    public Mesh<SolidVertex> Wings { get; }
}
