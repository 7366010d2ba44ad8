using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Modes.Islands;

/// <summary>A section of the path: a small island or the harbour, followed by a bridge.</summary>
sealed class PathSection : Node3D
{
    /// <summary>Number of pieces in each bridge.</summary>
    public const int Pieces = 3;

    static readonly Mesh water = Meshes.Flat(1, 1);

    readonly Model3D land, shallows, flag;
    readonly Model3D[] bridge = new Model3D[Pieces];
    IslandMeshes kit = null!;
    float shore; // where the land ends and the bridge begins

    public PathSection()
    {
        land = Add(new Model3D("land") { Material = IslandMaterials.Current.Near });
        shallows = Add(new Model3D("shallows") { Mesh = water, Material = IslandMaterials.Shallows });
        flag = Add(new Model3D("flag") { Material = IslandMaterials.Current.Flag });
        flag.Uniforms.Set("tint", new Vector3(.86f, .16f, .14f));
        for (var i = 0; i < Pieces; i++) bridge[i] = Add(new Model3D("bridge") { Material = IslandMaterials.Current.Near });
    }

    /// <summary>Distance along the path at which the section begins, in metres.</summary>
    public float From { get; private set; }
    /// <summary>Distance along the path at which the section ends, in metres.</summary>
    public float To { get; private set; }

    /// <summary>
    /// Builds the section again at another distance along the path. It gets the small island with the number "islet", or the harbour if that is null.
    /// </summary>
    public void Rebuild(IslandMeshes shapes, int? islet, float from)
    {
        (kit, From) = (shapes, from);
        var isHarbour = islet is null;
        shore = isHarbour ? IslandShapes.Quay : IslandShapes.Islet;
        land.Mesh = islet is { } number ? kit.Islets[number % kit.Islets.Length] : kit.Harbour;
        land.Position = new(isHarbour ? 0 : shore / 2, 0, 0);
        flag.Mesh = isHarbour ? kit.Flag : null;
        shallows.Position = new(shore / 2, IslandShapes.Water + .02f, isHarbour ? -1.4f : -.85f);
        shallows.Scale = new(shore * 1.86f, 1, 8.2f);
        for (var i = 0; i < Pieces; i++)
        {
            bridge[i].Mesh = Whole(i);
            bridge[i].Position = new(shore + i * IslandShapes.Plank, 0, 0);
        }
        To = from + shore + Pieces * IslandShapes.Plank;
    }

    /// <summary>Removes the pieces of the bridge that begin beyond this distance, which mustn't be visible yet. Returns the section's new end.</summary>
    public float CutAt(float place)
    {
        var kept = Math.Clamp((int)MathF.Ceiling((place - From - shore) / IslandShapes.Plank), 0, Pieces);
        for (var i = kept; i < Pieces; i++) bridge[i].Mesh = null;
        To = From + shore + kept * IslandShapes.Plank;
        return To;
    }

    /// <summary>Distances along the path at which the pieces of the bridge begin, with the numbers of the pieces.</summary>
    public IEnumerable<(float At, int Piece)> Joints => Enumerable.Range(0, Pieces)
        .Where(i => bridge[i].Mesh is not null)
        .Select(i => (From + shore + i * IslandShapes.Plank, i));

    /// <summary>Breaks a piece of the bridge: two planks fall into the sea.</summary>
    public void Break(int piece)
    {
        bridge[piece].Mesh = kit.Broken;
        var at = bridge[piece].Position;
        for (var i = 0; i < 2; i++)
        {
            var (from, side) = (at + new Vector3(.5f + i * .5f, 0, 0), i == 0 ? -1 : 1);
            var board = Add(new Model3D("board", kit.Board, IslandMaterials.Current.Near) { Position = from });
            World!.Tweens.Number(board, 0, 1, .95, t =>
            {
                board.Position = from + new Vector3(side * .12f * t, .5f * t - 2.6f * t * t, .2f * t * side);
                board.Rotation = Quaternion.CreateFromYawPitchRoll(side * t * .8f, side * t * 1.5f, -side * t * 1.9f);
            }).With(Ease.Linear).After(i * .07).Then(board.Destroy);
        }
    }

    Mesh Whole(int piece) => piece < Pieces - 1 ? kit.Planks : kit.LastPlanks;

    /// <summary>Repairs a broken piece of the bridge: new planks drop into place.</summary>
    public void Mend(int piece)
    {
        var mended = bridge[piece];
        if (mended.Mesh != kit.Broken) return;
        mended.Mesh = Whole(piece);
        var at = mended.Position;
        World!.Tweens.Number(mended, .9f, 0, .28, lift => mended.Position = at with { Y = lift }).With(Ease.InQuad);
    }
}
