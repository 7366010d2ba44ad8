using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine.Modelling;

/// <summary>Builds a mesh from blocks, poles and other solids with rounded edges.</summary>
/// <param name="finishes">Materials by name, such as "oak".</param>
public sealed class MeshBuilder(IReadOnlyDictionary<string, SurfaceFinish> finishes)
{
    readonly List<SolidVertex> vertices = [];
    readonly List<int> triangles = [];
    Matrix4x4 transform = Matrix4x4.Identity;

    /// <summary>Random numbers that are the same in each run, so that the same calls always build the same mesh.</summary>
    public Random Random { get; } = new(5);

    /// <summary>Returns a material (colour, pattern, gloss) by its name, such as "oak". Throws an exception if there is none.</summary>
    public SurfaceFinish Finish(string name) => finishes.TryGetValue(name, out var f) ? f : throw new InvalidDataException($"There is no finish \"{name}\".");
    public bool Has(string finish) => finishes.ContainsKey(finish);
    public Mesh<SolidVertex> Build() => new([.. vertices], [.. triangles]);

    /// <summary>Runs an action that builds something at another position. Turn is in degrees to the left; size is a factor.</summary>
    public void At(float x, float y, float z, float turn, Action build, float size = 1) =>
        Within(Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(turn * MathF.PI / 180) * Matrix4x4.CreateTranslation(x, y, z), build);

    /// <summary>Runs an action that builds something in local coordinates, and transforms the result by a matrix.</summary>
    public void Within(Matrix4x4 local, Action build)
    {
        var outer = transform;
        transform = local * outer;
        build();
        transform = outer;
    }

    /// <summary>Adds a vertex and returns its index. "along" contains its texture coordinates, in metres.</summary>
    public int Point(Vector3 at, Vector3 normal, Vector2 along, SurfaceFinish f)
    {
        vertices.Add(new()
        {
            At = Vector3.Transform(at, transform),
            Normal = Vector3.Normalize(Vector3.TransformNormal(normal, transform)),
            Along = along,
            Colour = Packed.Colour(f.Colour, f.Tint),
            Surface = f.Surface,
            Shade = Packed.Four(1, 0, 1, 0), // the third number lets the shader detect edges, where interpolated normals are shorter than 1
        });
        return vertices.Count - 1;
    }

    /// <summary>Adds a triangle that faces the way its vertices' normals point, whatever the order of the vertices.</summary>
    public void Triangle(int a, int b, int c)
    {
        var (p, q, r) = (vertices[a], vertices[b], vertices[c]);
        var face = Vector3.Cross(q.At - p.At, r.At - p.At);
        if (face.LengthSquared() < 1e-14f) return;
        triangles.AddRange(Vector3.Dot(face, p.Normal + q.Normal + r.Normal) >= 0 ? [a, b, c] : [a, c, b]);
    }

    public void Quad(int a, int b, int c, int d)
    {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }

    /// <summary>Adds a solid whose width changes with the height, such as a vase or a tower.</summary>
    /// <param name="o">Horizontal outline of the solid.</param>
    /// <param name="finish">Name of the material, such as "oak".</param>
    /// <param name="profile">
    /// Points of the wall from bottom to top: distance outwards from the outline (negative for inwards) and height, in metres. For a hollow solid,
    /// the points of its inner wall follow from top to bottom.
    /// </param>
    public void Loft(Outline o, string finish, params ReadOnlySpan<(float Wider, float Y)> profile) => Loft(o, Finish(finish), .010f, profile);

    public void Loft(Outline o, SurfaceFinish f, float bevel, params ReadOnlySpan<(float Wider, float Y)> profile)
    {
        // Equal neighbours, as at the tip of a pointed pole, are skipped, because there is no direction between them.
        var points = new List<Vector2>();
        foreach (var (wider, y) in profile)
            if (points.Count == 0 || points[^1] != new Vector2(wider, y)) points.Add(new(wider, y));

        var rings = new List<(Vector2 At, Vector2 Normal, float Up)>();
        float up = 0;
        for (int i = 0; i < points.Count; i++)
        {
            var at = points[i];
            Vector2 before = default, after = default;
            float lengthBefore = 0, lengthAfter = 0;
            if (i > 0)
            {
                before = at - points[i - 1];
                lengthBefore = before.Length();
                before /= lengthBefore;
                up += lengthBefore;
            }
            if (i < points.Count - 1)
            {
                after = points[i + 1] - at;
                lengthAfter = after.Length();
                after /= lengthAfter;
            }
            Vector2 nBefore = new(before.Y, -before.X), nAfter = new(after.Y, -after.X);
            if (i == 0)
                rings.Add((at, nAfter, up));
            else if (i == points.Count - 1)
                rings.Add((at, nBefore, up));
            else if (Vector2.Dot(before, after) > .82f)
                rings.Add((at, Vector2.Normalize(nBefore + nAfter), up));
            else
            {
                float b = MathF.Min(bevel, MathF.Min(lengthBefore, lengthAfter) * .35f);
                rings.Add((at - before * b, nBefore, up - b));
                rings.Add((at + after * b, nAfter, up + b));
            }
        }
        int first = vertices.Count, n = o.Count;
        foreach (var (at, normal, v) in rings)
            for (int i = 0; i < n; i++)
            {
                var p = o.At(i, at.X);
                var facing = o.Facing(i);
                Point(new(p.X, at.Y, p.Y), new(facing.X * normal.X, normal.Y, facing.Y * normal.X), new(o.Along(i), v), f);
            }
        for (int r = 0; r < rings.Count - 1; r++)
            for (int i = 0; i < n - 1; i++)
            {
                int a = first + r * n + i;
                Quad(a, a + 1, a + n + 1, a + n);
            }
    }

    /// <summary>Adds a block with rounded edges.</summary>
    /// <param name="foot">Centre of the block's base.</param>
    /// <param name="turn">Degrees by which the block is turned to the left.</param>
    /// <param name="top">Width at the top, as a fraction of the width at the base.</param>
    /// <param name="soft">Width of the bevelled edges, in metres.</param>
    /// <param name="finish">Name of the material, such as "oak".</param>
    public void Block(string finish, Vector3 foot, Vector3 size, float turn = 0, float top = 1, float soft = .010f) =>
        Within(Matrix4x4.CreateRotationY(turn * MathF.PI / 180) * Matrix4x4.CreateTranslation(foot), () => Block(Finish(finish), size, top, soft));

    /// <summary>Adds a block with rounded edges, whose base is centred at the origin.</summary>
    /// <param name="top">Width at the top, as a fraction of the width at the base.</param>
    /// <param name="soft">Width of the bevelled edges, in metres.</param>
    public void Block(SurfaceFinish f, Vector3 size, float top = 1, float soft = .010f)
    {
        var half = size / 2;
        soft = MathF.Min(soft, MathF.Min(half.X, MathF.Min(half.Y, half.Z)) * .6f);
        Span<int> ids = stackalloc int[24];
        for (int c = 0; c < 8; c++)
        {
            var sign = new Vector3((c & 1) * 2 - 1, (c >> 1 & 1) * 2 - 1, (c >> 2) * 2 - 1);
            float narrow = sign.Y > 0 ? top : 1;
            for (int axis = 0; axis < 3; axis++)
            {
                var inset = new Vector3(soft);
                inset[axis] = 0;
                var p = sign * (half - inset) * new Vector3(narrow, 1, narrow);
                p.Y += half.Y;
                var n = Vector3.Zero;
                n[axis] = sign[axis];
                var along = axis switch
                {
                    0 => new Vector2(p.Z, p.Y),
                    1 => new Vector2(p.X, -p.Z),
                    _ => new Vector2(p.X, p.Y)
                };
                ids[c * 3 + axis] = Point(p, n, along + new Vector2(size.X * 3.7f, 0), f);
            }
        }
        for (int axis = 0; axis < 3; axis++)
        {
            int u = 1 << (axis + 1) % 3, w = 1 << (axis + 2) % 3, s = 1 << axis;
            for (int side = 0; side < 2; side++)
            {
                int b = side * s;
                Quad(ids[b * 3 + axis], ids[(b + u) * 3 + axis], ids[(b + u + w) * 3 + axis], ids[(b + w) * 3 + axis]);
            }
            int second = (axis + 1) % 3, third = (axis + 2) % 3;
            for (int k = 0; k < 4; k++)   // the four edges along this axis
            {
                int b = (k & 1) * u + (k >> 1) * w;
                Quad(ids[b * 3 + second], ids[b * 3 + third], ids[(b + s) * 3 + third], ids[(b + s) * 3 + second]);
            }
        }
        for (int c = 0; c < 8; c++)
            Triangle(ids[c * 3], ids[c * 3 + 1], ids[c * 3 + 2]);
    }

    /// <summary>Adds a rectangular beam between two points.</summary>
    /// <param name="wide">Second side of the cross-section; 0 for a square one.</param>
    /// <param name="finish">Name of the material, such as "oak".</param>
    public void Beam(string finish, Vector3 a, Vector3 b, float thick, float wide = 0) => Within(MatrixBetween(a, b), () =>
    {
        var size = new Vector3(wide > 0 ? wide : thick, (b - a).Length(), thick);
        Block(Finish(finish), size, 1, thick * .25f);
    });

    /// <summary>Adds a round pole between two points.</summary>
    /// <param name="end">Radius at the second point; negative for the same as at the first.</param>
    /// <param name="finish">Name of the material, such as "oak".</param>
    public void Pole(string finish, Vector3 a, Vector3 b, float r, float end = -1, int sides = 7) => Within(MatrixBetween(a, b), () =>
    {
        float l = (b - a).Length(), e = (end < 0 ? r : end) - r;
        Loft(Outline.Circle(r, sides), Finish(finish), .006f, (0, 0), (e, l), (-r, l + MathF.Max(r + e, 0) * .3f));
    });

    /// <summary>Returns the matrix that moves the origin to a, and turns the y axis towards b.</summary>
    static Matrix4x4 MatrixBetween(Vector3 a, Vector3 b)
    {
        var up = Vector3.Normalize(b - a);
        var side = MathF.Abs(up.Y) > .999f ? Vector3.UnitX : Vector3.Normalize(Vector3.Cross(up, Vector3.UnitY));
        var front = Vector3.Cross(side, up);
        return new(side.X, side.Y, side.Z, 0, up.X, up.Y, up.Z, 0, front.X, front.Y, front.Z, 0, a.X, a.Y, a.Z, 1);
    }

    /// <summary>Adds a ball around the centre <paramref name="c"/>.</summary>
    /// <param name="tall">Height as a fraction of the width.</param>
    /// <param name="finish">Name of the material, such as "oak".</param>
    public void Ball(string finish, Vector3 c, float r, float tall = 1, int sides = 10)
    {
        Span<(float, float)> p = stackalloc (float, float)[7];
        for (int i = 0; i < 7; i++)
        {
            var (sin, cos) = MathF.SinCos((i / 6f - .5f) * MathF.PI);
            p[i] = (cos * r - r, sin * r * tall);
        }
        var profile = p.ToArray();
        At(c.X, c.Y, c.Z, 0, () => Loft(Outline.Circle(r, sides), Finish(finish), .001f, profile));
    }

    /// <summary>Adds a flat polygon that faces +z, with a bevelled edge.</summary>
    /// <param name="finish">Name of the material, such as "oak".</param>
    /// <param name="outline">Corners of the polygon (x, y).</param>
    public void Plate(string finish, float thick, params ReadOnlySpan<Vector2> outline)
    {
        var f = Finish(finish);
        var middle = Vector2.Zero;
        foreach (var p in outline)
            middle += p / outline.Length;
        int centre = Point(new(middle, thick), Vector3.UnitZ, middle, f), first = vertices.Count, n = outline.Length;
        for (int i = 0; i < n; i++)
        {
            var p = outline[i];
            var d = outline[(i + 1) % n] - outline[(i + n - 1) % n];
            var side = Vector2.Normalize(new(d.Y, -d.X));
            if (Vector2.Dot(side, p - middle) < 0)
                side = -side;
            Point(new(p - side * thick * .35f, thick), Vector3.UnitZ, p, f);
            Point(new(p, thick * .65f), new(side, 0), p, f);
            Point(new(p, 0), new(side, 0), p, f);
        }
        for (int i = 0; i < n; i++)
        {
            int a = first + i * 3, b = first + (i + 1) % n * 3;
            Triangle(centre, a, b);
            Quad(a, b, b + 1, a + 1);
            Quad(a + 1, b + 1, b + 2, a + 2);
        }
    }
}
