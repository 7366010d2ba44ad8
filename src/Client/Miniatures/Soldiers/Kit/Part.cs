using System.Collections.Concurrent;
using System.Numerics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>One solid of a soldier's part, such as the guard of a sword.</summary>
/// <param name="Slot">Index of the solid's paint in the part's list of paints.</param>
/// <param name="Axis">Position (x) of the vertical axis around which the rings of chain mail are drawn.</param>
public sealed record Piece(MeshData Shape, SdfSolid Solid, int Slot, Bone[] Bones, bool HasFace, bool Mail = false, float Axis = 0);

/// <summary>Collects the solids of one part of a soldier, such as a helmet, while the part is built.</summary>
public sealed class Part(bool female)
{
    public readonly bool Female = female;
    public readonly List<Piece> Pieces = [];

    /// <summary>Height above which hair is left out, because a hat or helmet covers it, in metres.</summary>
    public float HairTop = 9;

    /// <summary>
    /// Adds hair, except where a hat or helmet covers it. "slot" is the index of its paint in the part's list of paints, "cell" the size of its
    /// smallest details in metres, and "bones" move it.
    /// </summary>
    public void AddHair(int slot, SdfSolid solid, float cell, params Bone[] bones)
    {
        if (solid.Bounds.Min.Y > HairTop - 0.04f)
            return; // the hat or helmet covers all of this hair
        if (HairTop < 2)
            solid = solid.Intersect(SdfSolid.Block(new(0, HairTop - 1, 0), new(1, 1, 1), 0), 0.02f);
        Pieces.Add(new(Mesh(solid, cell * .92f, .32f), solid, slot, bones, false));
    }

    /// <summary>
    /// Adds a solid shape. "slot" is the index of its paint in the part's list of paints, "cell" the size of its smallest details in metres, and
    /// "bones" move it.
    /// </summary>
    public void Add(int slot, SdfSolid solid, float cell, params Bone[] bones) =>
        Pieces.Add(new(Mesh(solid, cell, .4f), solid, slot, bones, false));

    /// <summary>
    /// Adds the head with the face. "slot" is the index of its paint in the part's list of paints, "cell" the size of its smallest details in metres,
    /// and "bones" move it.
    /// </summary>
    public void AddFace(int slot, SdfSolid solid, float cell, params Bone[] bones) =>
        Pieces.Add(new(Mesh(solid, cell, .32f), solid, slot, bones, true));

    static MeshData Mesh(SdfSolid solid, float cell, float simplification) => SurfaceNets.Build(solid, cell, simplification * Quality.Current.Simplification);

    /// <summary>Draws rings of chain mail on the last added solid, around the vertical axis at x = "axis".</summary>
    public void MarkLastAsMail(float axis = 0) => Pieces[^1] = Pieces[^1] with { Mail = true, Axis = axis };

    /// <summary>Adds a thin cloth, whose shape the function "surface" defines.</summary>
    /// <param name="slot">Index of the cloth's paint in the part's list of paints.</param>
    /// <param name="surface">Returns the position for u from -1 to 1 (across) and v from 0 to 1 (down).</param>
    /// <param name="across">Number of columns into which the mesh is divided.</param>
    /// <param name="down">Number of rows into which the mesh is divided.</param>
    /// <param name="from">Value of v at which the cloth begins.</param>
    /// <param name="to">Value of v at which the cloth ends.</param>
    /// <param name="bones">Bones that move the cloth.</param>
    public void AddCloth(int slot, Func<float, float, Vector3> surface, int across, int down, float thickness, float from, float to, params Bone[] bones) =>
        Pieces.Add(new(Cloth.Build(surface, across, down, thickness, from, to), SdfSolid.Nothing, slot, bones, false));

    /// <summary>Adds a solid shape on the soldier's left side, and its mirror image on the right.</summary>
    /// <param name="slot">Index of their paint in the part's list of paints.</param>
    /// <param name="cell">Size of the smallest details, in metres.</param>
    /// <param name="bones">Bones on the left side that move the shape.</param>
    public void AddPair(int slot, SdfSolid solid, float cell, params Bone[] bones)
    {
        Add(slot, solid, cell, bones);
        Pieces.Add(Mirrored(Pieces[^1]));
    }

    /// <summary>Adds a shape of chain mail on the soldier's left side, and its mirror image on the right.</summary>
    /// <param name="slot">Index of the shape's paint in the part's list of paints.</param>
    /// <param name="cell">Size of the smallest details, in metres.</param>
    /// <param name="axis">Position (x) of the vertical axis around which the rings of the mail run.</param>
    /// <param name="bones">Bones on the left side that move the shape.</param>
    public void AddMailPair(int slot, SdfSolid solid, float cell, float axis, params Bone[] bones)
    {
        Add(slot, solid, cell, bones);
        MarkLastAsMail(axis);
        Pieces.Add(Mirrored(Pieces[^1]));
    }

    /// <summary>Adds a solid shape on the soldier's right side. It is designed for the left side, and then mirrored.</summary>
    /// <param name="slot">Index of the shape's paint in the part's list of paints.</param>
    /// <param name="solidOnLeft">The shape, as it would be on the left side.</param>
    /// <param name="cell">Size of the smallest details, in metres.</param>
    /// <param name="bones">Bones that would move the shape on the left side. The mirrored shape gets their counterparts on the right.</param>
    public void AddRight(int slot, SdfSolid solidOnLeft, float cell, params Bone[] bones)
    {
        Add(slot, solidOnLeft, cell, bones);
        Pieces[^1] = Mirrored(Pieces[^1]);
    }

    /// <summary>Replaces the last added solid by its mirror image on the other side of the body.</summary>
    public void MirrorLast() => Pieces[^1] = Mirrored(Pieces[^1]);

    static Piece Mirrored(Piece p)
    {
        var flip = new Vector3(-1, 1, 1);
        var s = p.Shape;
        var t = s.Triangles;
        var turned = new int[t.Length];
        for (int i = 0; i < t.Length; i += 3)
        {
            turned[i] = t[i];
            turned[i + 1] = t[i + 2];
            turned[i + 2] = t[i + 1];
        }
        var box = p.Solid.Bounds;
        return p with
        {
            Shape = new()
            {
                Points = [.. s.Points.Select(v => v * flip)],
                Normals = [.. s.Normals.Select(v => v * flip)],
                Edge = s.Edge,
                Triangles = turned
            },
            Solid = new(q => p.Solid.Distance(q * flip), Box3.Around(box.Min * flip, box.Max * flip)),
            Bones = [.. p.Bones.Select(Skeleton.MirroredBone)],
            Axis = -p.Axis,
        };
    }
}

/// <summary>Builds the parts of soldiers: bodies, hair, clothes, armour and weapons. Each part is built once and shared by all soldiers.</summary>
public static partial class SoldierParts
{
    /// <summary>All parts that were built, by name and by whether they are for a woman.</summary>
    static readonly ConcurrentDictionary<(string, bool), Lazy<Part>> parts = new();

    public static Part Get(string name, bool female) =>
        parts.GetOrAdd((name, female), key => new(() =>
        {
            // "hair-long@cap" is the hair that shows below a cap, "@hat" below a brim, "@helm" below a closed helmet
            var words = name.Split('@');
            var hairTop = words.ElementAtOrDefault(1) switch
            {
                null => 9,
                "hat" => 1.635f,
                "cap" => 1.555f,
                _ => 1.345f,
            };
            var part = new Part(female) { HairTop = hairTop };
            if (!builders.TryGetValue(words[0], out var make)) throw new InvalidDataException($"looks.json: there is no part \"{name}\".");
            make(part);
            return part;
        })).Value;

    static Vector3 V(float x, float y, float z) => new(x, y, z);
    static Vector2 V(float x, float y) => new(x, y);
}
