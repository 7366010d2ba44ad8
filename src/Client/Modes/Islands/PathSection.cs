using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Modes.Islands;

/// <summary>
/// A section of the path on which the soldier runs in the islands game (a quiz for one player). It is a small island or a harbour, followed by a
/// bridge.
/// </summary>
sealed class PathSection : Node3D
{
    /// <summary>Number of pieces in a complete bridge.</summary>
    public const int Pieces = 3;

    static readonly Mesh water = Meshes.Flat(1, 1);

    readonly Model3D land, shallows, flag;
    readonly Model3D[] bridge = new Model3D[Pieces];
    IslandMeshes meshes = null!;
    float landLength; // where the land ends and the bridge begins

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
        meshes = shapes;
        From = from;
        var isHarbour = islet is null;
        landLength = isHarbour ? IslandShapes.HarbourLength : IslandShapes.IsletLength;
        land.Mesh = islet is { } number ? meshes.Islets[number % meshes.Islets.Length] : meshes.Harbour;
        land.Position = new(isHarbour ? 0 : landLength / 2, 0, 0);
        flag.Mesh = isHarbour ? meshes.Flag : null;
        shallows.Position = new(landLength / 2, IslandShapes.SeaLevel + .02f, isHarbour ? -1.4f : -.85f);
        shallows.Scale = new(landLength * 1.86f, 1, 8.2f);
        for (var i = 0; i < Pieces; i++)
        {
            bridge[i].Mesh = IntactMesh(i);
            bridge[i].Position = new(landLength + i * IslandShapes.PlankLength, 0, 0);
        }
        To = from + landLength + Pieces * IslandShapes.PlankLength;
    }

    /// <summary>
    /// Shortens the section's bridge: removes the pieces that begin after "place", a distance along the path in metres. Returns the section's new
    /// end.
    /// </summary>
    public float RemovePiecesBeyond(float place)
    {
        var kept = Math.Clamp((int)MathF.Ceiling((place - From - landLength) / IslandShapes.PlankLength), 0, Pieces);
        for (var i = kept; i < Pieces; i++) bridge[i].Mesh = null;
        To = From + landLength + kept * IslandShapes.PlankLength;
        return To;
    }

    /// <summary>Distances along the path at which the pieces of the bridge begin, with the numbers of the pieces.</summary>
    public IEnumerable<(float At, int Piece)> PieceStarts => Enumerable.Range(0, Pieces)
        .Where(i => bridge[i].Mesh is not null)
        .Select(i => (From + landLength + i * IslandShapes.PlankLength, i));

    /// <summary>Breaks a piece of the bridge: two planks fall into the sea.</summary>
    public void Break(int piece)
    {
        bridge[piece].Mesh = meshes.Broken;
        var at = bridge[piece].Position;
        for (var i = 0; i < 2; i++)
        {
            var from = at + new Vector3(.5f + i * .5f, 0, 0);
            var side = i == 0 ? -1 : 1;
            var board = Add(new Model3D("board", meshes.Board, IslandMaterials.Current.Near) { Position = from });
            World!.Tweens.Number(board, 0, 1, .95, t =>
            {
                board.Position = from + new Vector3(side * .12f * t, .5f * t - 2.6f * t * t, .2f * t * side);
                board.Rotation = Quaternion.CreateFromYawPitchRoll(side * t * .8f, side * t * 1.5f, -side * t * 1.9f);
            }).With(Ease.Linear).After(i * .07).Then(board.Destroy);
        }
    }

    Mesh IntactMesh(int piece) => piece < Pieces - 1 ? meshes.Planks : meshes.LastPlanks;

    /// <summary>Repairs a broken piece of the bridge: new planks drop into place.</summary>
    public void Repair(int piece)
    {
        var mended = bridge[piece];
        if (mended.Mesh != meshes.Broken) return;
        mended.Mesh = IntactMesh(piece);
        var at = mended.Position;
        World!.Tweens.Number(mended, .9f, 0, .28, lift => mended.Position = at with { Y = lift }).With(Ease.InQuad);
    }
}
