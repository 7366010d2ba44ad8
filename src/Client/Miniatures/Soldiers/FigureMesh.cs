using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>A vertex of a soldier, which follows up to four bones.</summary>
[StructLayout(LayoutKind.Sequential)]
public record struct FigureVertex : IVertex
{
    public Vector3 At, Normal;
    /// <summary>Red, green, blue and glow, each as a byte from 0 to 255. Red is the lowest byte.</summary>
    public uint Colour;
    /// <summary>
    /// Metalness, glossiness, ambient occlusion (255 for full light) and edge highlight, each as a byte from 0 to 255. Metalness is the lowest byte.
    /// </summary>
    public uint Surface;
    /// <summary>
    /// On the head: texture coordinates (x, y) of the painted face, and its opacity (z). On chain mail: z is -1, and x is the position of the
    /// vertical axis around which the mail's rings run.
    /// </summary>
    public Vector3 Face;
    /// <summary>Numbers of up to four bones that move the vertex, and their weights: one byte each, the first in the lowest bits.</summary>
    public uint Bones, Weights;

    public static IReadOnlyList<VertexAttribute> Attributes { get; } =
    [
        new(3, ComponentType.Float), new(3, ComponentType.Float), new(4, ComponentType.Byte, true), new(4, ComponentType.Byte, true),
        new(3, ComponentType.Float), new(4, ComponentType.Byte), new(4, ComponentType.Byte, true),
    ];

    public readonly Vector3 Position => At;
}

/// <summary>Builds a soldier's meshes from the parts of its look: colours them, shades their crevices and binds them to the bones.</summary>
public static class FigureMesh
{
    /// <summary>Width and height in metres of the area onto which the face is painted.</summary>
    const float FaceSize = .46f;

    sealed record PaintedPiece(Piece Piece, SurfaceFinish Paint)
    {
        public FigureVertex[] Vertices = [];
        /// <summary>For each vertex, whether other parts cover it in every pose.</summary>
        public bool[] Hidden = [];
    }

    /// <summary>Returns the mesh of the head with the painted face (empty for skeletons and weapons), and the mesh of everything else.</summary>
    public static (Mesh<FigureVertex> Face, Mesh<FigureVertex> Body) Build(
        IReadOnlyList<string> recipe, bool female, IReadOnlyDictionary<string, SurfaceFinish> paints, SurfaceFinish? skin)
    {
        Parallel.ForEach(recipe, line => SoldierParts.Get(line.Split(' ')[0], female));
        var pieces = new List<PaintedPiece>();
        foreach (var words in recipe.Select(line => line.Split(' ')))
            foreach (var piece in SoldierParts.Get(words[0], female).Pieces)
            {
                var paint = words.Length > 1 ? words[Math.Min(piece.Slot + 1, words.Length - 1)] : "skin";
                pieces.Add(new(piece, paint == "skin" ? skin ?? paints["bone"] : paints[paint]));
            }
        Parallel.ForEach(pieces, piece => Shade(piece, pieces));
        return (Join(pieces.Where(p => p.Piece.HasFace)), Join(pieces.Where(p => !p.Piece.HasFace)));
    }

    static void Shade(PaintedPiece own, List<PaintedPiece> all)
    {
        var piece = own.Piece;
        var paint = own.Paint;
        var shape = piece.Shape;
        var limb = LimbOf(piece.Bones[0]);
        var near = all.Where(p => LimbOf(p.Piece.Bones[0]) == limb && !IsLoose(p.Piece)).Select(p => p.Piece.Solid).ToArray();
        own.Vertices = new FigureVertex[shape.Points.Length];
        own.Hidden = new bool[shape.Points.Length];
        for (var v = 0; v < shape.Points.Length; v++)
        {
            var at = shape.Points[v];
            var normal = shape.Normals[v];
            var (bones, weights) = BindToBones(piece.Bones, at);
            own.Hidden[v] = IsHidden(all, piece, (Bone)(bones & 255), at);
            var face = piece.HasFace
                ? new Vector3(at.X / FaceSize + .5f, (1.735f - at.Y) / FaceSize, Math.Clamp(normal.Z * 4 + .4f, 0, 1))
                : new Vector3(piece.Axis, 0, piece.Mail ? -1 : 0);
            own.Vertices[v] = new()
            {
                At = at,
                Normal = normal,
                Colour = Packed.Colour(paint.Colour, paint.Glow),
                Surface = Packed.Four(paint.Metal, paint.Gloss, Openness(near, at, normal), shape.Edge[v] * paint.EdgeHighlight),
                Bones = bones,
                Weights = weights,
                Face = face,
            };
        }
    }

    /// <summary>Joins pieces into one mesh and leaves out the hidden triangles.</summary>
    static Mesh<FigureVertex> Join(IEnumerable<PaintedPiece> pieces)
    {
        var seen = new List<FigureVertex>();
        var triangles = new List<int>();
        foreach (var piece in pieces)
        {
            var index = new int[piece.Vertices.Length];
            Array.Fill(index, -1);
            foreach (var corners in piece.Piece.Shape.Triangles.Chunk(3))
            {
                if (corners.All(v => piece.Hidden[v])) continue;
                foreach (var v in corners)
                {
                    if (index[v] < 0)
                    {
                        index[v] = seen.Count;
                        seen.Add(piece.Vertices[v]);
                    }
                    triangles.Add(index[v]);
                }
            }
        }
        return new([.. seen], [.. triangles]);
    }

    /// <summary>Whether a point is hidden in every pose, such as skin below armour, because it lies inside a solid that follows the same bone.</summary>
    static bool IsHidden(List<PaintedPiece> pieces, Piece own, Bone bone, Vector3 at)
    {
        foreach (var other in pieces.Select(p => p.Piece))
        {
            // two parts that follow a single bone never move against each other
            float depth = own.Bones.Length == 1 && other.Bones.Length == 1 ? 0.003f : 0.011f;
            if (other == own || Array.IndexOf(other.Bones, bone) < 0) continue;
            if (other.Solid.Bounds.Distance(at) != 0) continue;
            if (other.Solid.Distance(at) < -depth) return true;
        }
        return false;
    }

    public static Mesh<FigureVertex> Combine(Mesh<FigureVertex> a, Mesh<FigureVertex> b) =>
        new([.. a.Vertices, .. b.Vertices], [.. a.Triangles, .. b.Triangles.Select(corner => corner + a.Vertices.Length)]);

    /// <summary>Returns a copy with fewer triangles, in which vertices of the same bone are merged if they lie in the same cube of "cell" metres.</summary>
    public static Mesh<FigureVertex> Simplify(Mesh<FigureVertex> mesh, float cell)
    {
        var cells = new Dictionary<(int, int, int, uint), int>();
        var points = new List<FigureVertex>();
        var index = new int[mesh.Vertices.Length];
        for (var i = 0; i < index.Length; i++)
        {
            var v = mesh.Vertices[i];
            var p = v.At / cell;
            var key = ((int)MathF.Floor(p.X), (int)MathF.Floor(p.Y), (int)MathF.Floor(p.Z), v.Bones & 255);
            if (cells.TryGetValue(key, out index[i])) continue;
            index[i] = points.Count;
            cells[key] = index[i];
            points.Add(v);
        }
        var triangles = new List<int>();
        var known = new HashSet<(int, int, int)>();
        foreach (var t in mesh.Triangles.Chunk(3))
        {
            var (a, b, c) = (index[t[0]], index[t[1]], index[t[2]]);
            var isFlat = a == b || b == c || c == a;
            if (!isFlat && known.Add((a, b, c))) triangles.AddRange([a, b, c]);
        }
        return new([.. points], [.. triangles]);
    }

    /// <summary>Whether a piece doesn't block ambient light from its neighbours: the cape, and hands in other shapes than a fist.</summary>
    static bool IsLoose(Piece p) => p.Bones[0] is Bone.Cape1 or (>= Bone.OpenHandL and <= Bone.SoftHandL) or (>= Bone.OpenHandR and <= Bone.SoftHandR);

    /// <summary>Returns the number of the limb to which a bone belongs: arms 1 and 2, lower legs 3 and 4, and 0 for the rest of the body.</summary>
    static int LimbOf(Bone b) => b switch
    {
        >= Bone.UpperArmL and <= Bone.SoftHandL => 1,
        >= Bone.UpperArmR and <= Bone.SoftHandR => 2,
        >= Bone.ShinL and <= Bone.FootL => 3,
        >= Bone.ShinR and <= Bone.FootR => 4,
        _ => 0,
    };

    /// <summary>Returns how much ambient light reaches a point, from 0 to 1. It measures the distance to other parts along the normal.</summary>
    static float Openness(SdfSolid[] solids, Vector3 at, Vector3 normal)
    {
        float shut = 0, weight = 1;
        foreach (float h in (ReadOnlySpan<float>)[.018f, .040f, .075f, .13f])
        {
            var p = at + normal * h;
            float d = h;
            foreach (var s in solids)
                if (s.Bounds.Distance(p) < d)
                    d = MathF.Min(d, s.Distance(p));
            shut += (h - MathF.Max(d, -h * 0.2f)) / h * weight;
            weight *= 0.72f;
        }
        return Math.Clamp(1 - shut * 0.42f, 0, 1);
    }

    static (uint Bones, uint Weights) BindToBones(Bone[] bones, Vector3 at)
    {
        if (bones.Length == 1) return ((uint)bones[0], 255);
        if (bones[^1] == Bone.Nock)
        {
            // a bow string runs straight from the tips to the nock
            uint pull = Packed.Byte(1 - MathF.Abs(at.Z) / 0.44f);
            return ((uint)bones[0] | (uint)Bone.Nock << 8, 255 - pull | pull << 8);
        }
        if (bones is [Bone.Hips, Bone.ThighL, Bone.ThighR])
        {
            // a skirt hangs from the hips and is pushed by the nearer thigh
            float low = Math.Clamp((0.78f - at.Y) / 0.16f, 0, 1) * 0.9f, side = Math.Clamp(at.X / 0.16f + 0.5f, 0, 1);
            uint toLeft = Packed.Byte(low * side), toRight = Packed.Byte(low * (1 - side));
            return ((uint)Bone.Hips | (uint)Bone.ThighL << 8 | (uint)Bone.ThighR << 16, 255 - toLeft - toRight | toLeft << 8 | toRight << 16);
        }
        Span<(int Bone, float Weight)> w = stackalloc (int, float)[bones.Length];
        float sum = 0;
        for (int i = 0; i < bones.Length; i++)
        {
            int b = (int)bones[i];
            var a = Skeleton.Rest[b];
            var ab = Skeleton.End[b] - a;
            var d = at - (a + ab * Math.Clamp(Vector3.Dot(at - a, ab) / ab.LengthSquared(), 0, 1));
            // resting bones are upright, so the height counts more than the distance to the side
            float near = d.Y * d.Y + 0.10f * (d.X * d.X + d.Z * d.Z) + 0.0004f;
            w[i] = (b, 1 / (near * near));
        }
        w.Sort((x, y) => y.Weight.CompareTo(x.Weight));
        int count = Math.Min(4, w.Length);
        for (int i = 0; i < count; i++)
            sum += w[i].Weight;
        uint ids = 0, weights = 0;
        int left = 255;
        for (int i = count - 1; i >= 0; i--)
        {
            int part = i == 0 ? left : (int)(w[i].Weight / sum * 255);
            left -= part;
            ids |= (uint)w[i].Bone << i * 8;
            weights |= (uint)part << i * 8;
        }
        return (ids, weights);
    }
}
