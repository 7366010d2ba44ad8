using System.Numerics;

namespace Vexillora.Engine.Modelling;

/// <summary>A box with sides along the axes.</summary>
public readonly record struct Box3(Vector3 Min, Vector3 Max)
{
    public static Box3 Around(params Vector3[] points)
    {
        var min = points[0];
        var max = points[0];
        foreach (var p in points)
        {
            min = Vector3.Min(min, p);
            max = Vector3.Max(max, p);
        }
        return new(min, max);
    }
    public Box3 Grow(float r) => new(Min - new Vector3(r), Max + new Vector3(r));

    /// <summary>Returns the smallest box that contains this one and another one.</summary>
    public Box3 With(Box3 o) => new(Vector3.Min(Min, o.Min), Vector3.Max(Max, o.Max));
    public float Distance(Vector3 p) => Vector3.Max(Vector3.Max(Min - p, p - Max), Vector3.Zero).Length();
}

/// <summary>An oval cross-section at height Y, for <see cref="SdfSolid.Loft"/>: half its width and depth, and how far its centre is shifted.</summary>
public readonly record struct Slice(float Y, float Wide, float Deep, float Z = 0, float X = 0);

/// <summary>
/// A solid, described by a signed distance function. Solids can be joined, cut and turned, then converted to a mesh by <see cref="SurfaceNets"/>.
/// </summary>
public sealed class SdfSolid(Func<Vector3, float> distance, Box3 bounds)
{
    public readonly Func<Vector3, float> Distance = distance;
    public readonly Box3 Bounds = bounds;

    /// <summary>An empty solid.</summary>
    public static readonly SdfSolid Nothing = new(_ => 10, new(new(90), new(91)));

    public static Vector3 V(float x, float y, float z) => new(x, y, z);

    public static SdfSolid Ball(Vector3 c, float r) =>
        new(p => (p - c).Length() - r, Box3.Around(c).Grow(r));

    /// <summary>Creates an ellipsoid.</summary>
    public static SdfSolid Egg(Vector3 c, Vector3 radii)
    {
        var squared = radii * radii;
        float smallest = MathF.Min(radii.X, MathF.Min(radii.Y, radii.Z));
        return new(p =>
        {
            p -= c;
            float k0 = (p / radii).Length(), k1 = (p / squared).Length();
            return k1 < 1e-4f ? -smallest : k0 * (k0 - 1) / k1;
        }, Box3.Around(c - radii, c + radii));
    }

    /// <summary>Creates a rounded cone between two points, with a radius for each end.</summary>
    public static SdfSolid Limb(Vector3 a, Vector3 b, float ra, float rb)
    {
        var ba = b - a;
        float l2 = ba.LengthSquared(), rr = ra - rb, a2 = l2 - rr * rr, il2 = 1 / l2;
        return new(p =>
        {
            var pa = p - a;
            float y = Vector3.Dot(pa, ba), z = y - l2;
            float x2 = (pa * l2 - ba * y).LengthSquared(), y2 = y * y * l2, z2 = z * z * l2;
            float k = MathF.Sign(rr) * rr * rr * x2;
            if (MathF.Sign(z) * a2 * z2 > k) return MathF.Sqrt(x2 + z2) * il2 - rb;
            if (MathF.Sign(y) * a2 * y2 < k) return MathF.Sqrt(x2 + y2) * il2 - ra;
            return (MathF.Sqrt(x2 * a2 * il2) + y * rr) * il2 - ra;
        }, Box3.Around(a - new Vector3(ra), a + new Vector3(ra), b - new Vector3(rb), b + new Vector3(rb)));
    }

    /// <summary>Creates a rope through several points, each with its own radius.</summary>
    /// <param name="soft">Width of the smooth transition between the sections of the rope.</param>
    public static SdfSolid Rope(float soft, params (Vector3 at, float r)[] points)
    {
        var parts = new List<SdfSolid>();
        for (int i = 1; i < points.Length; i++)
            parts.Add(Limb(points[i - 1].at, points[i].at, points[i - 1].r, points[i].r));
        return Union(soft, [.. parts]);
    }

    /// <summary>Creates a block with rounded edges.</summary>
    /// <param name="c">Centre of the block.</param>
    /// <param name="half">Half the width, height and depth of the block.</param>
    /// <param name="round">Radius of the edges.</param>
    public static SdfSolid Block(Vector3 c, Vector3 half, float round)
    {
        var inner = half - new Vector3(round);
        return new(p =>
        {
            var q = Vector3.Abs(p - c) - inner;
            return Vector3.Max(q, Vector3.Zero).Length() + MathF.Min(MathF.Max(q.X, MathF.Max(q.Y, q.Z)), 0) - round;
        }, Box3.Around(c - half, c + half));
    }

    /// <summary>Creates a horizontal oval ring.</summary>
    /// <param name="wide">Radius of the oval along x, measured to the middle between the ring's inner and outer edge.</param>
    /// <param name="deep">Radius of the oval along z, measured in the same way.</param>
    /// <param name="thick">Half the thickness of the ring.</param>
    /// <param name="tall">Half the height of the ring.</param>
    public static SdfSolid Ring(Vector3 c, float wide, float deep, float thick, float tall)
    {
        return new(p =>
        {
            p -= c;
            float len = MathF.Sqrt(p.X * p.X + p.Z * p.Z) + 1e-6f;
            float edge = len / MathF.Sqrt(p.X * p.X / (wide * wide) + p.Z * p.Z / (deep * deep) + 1e-9f);
            return Rounded(MathF.Abs(len - edge) - thick, MathF.Abs(p.Y) - tall, MathF.Min(thick, tall) * 0.9f);
        }, new(c - V(wide + thick, tall, deep + thick), c + V(wide + thick, tall, deep + thick)));
    }

    /// <summary>Creates a solid from oval cross-sections at several heights.</summary>
    /// <param name="round">Radius by which the edges at the top and the bottom are rounded.</param>
    /// <param name="power">Shape of the cross-sections: 2 for ellipses; from 3 on they look like rounded rectangles.</param>
    /// <param name="s">The cross-sections, from the lowest to the highest.</param>
    public static SdfSolid Loft(float round, float power, params Slice[] s)
    {
        float widest = s.Max(i => MathF.Abs(i.X) + i.Wide), z0 = s.Min(i => i.Z - i.Deep), z1 = s.Max(i => i.Z + i.Deep);
        return new(p =>
        {
            int i = 0;
            while (i < s.Length - 2 && p.Y > s[i + 1].Y)
                i++;
            var (a, b) = (s[i], s[i + 1]);
            float t = Math.Clamp((p.Y - a.Y) / (b.Y - a.Y), 0, 1);
            // cubic interpolation keeps the outline smooth
            var before = s[Math.Max(i - 1, 0)];
            var after = s[Math.Min(i + 2, s.Length - 1)];
            float wide = Interpolate(before.Wide, a.Wide, b.Wide, after.Wide, t);
            float deep = Interpolate(before.Deep, a.Deep, b.Deep, after.Deep, t);
            float x = p.X - Interpolate(before.X, a.X, b.X, after.X, t), z = p.Z - Interpolate(before.Z, a.Z, b.Z, after.Z, t);
            float len = MathF.Sqrt(x * x + z * z);
            float side;
            if (len < 1e-4f)
                side = -MathF.Min(wide, deep);
            else
            {
                float ux = MathF.Abs(x) / wide, uz = MathF.Abs(z) / deep;
                float norm = power == 2 ? MathF.Sqrt(ux * ux + uz * uz) : MathF.Pow(MathF.Pow(ux, power) + MathF.Pow(uz, power), 1 / power);
                side = len - len / norm;
            }
            return Rounded(side, MathF.Max(s[0].Y - p.Y, p.Y - s[^1].Y), round);
        }, new(V(-widest, s[0].Y, z0), V(widest, s[^1].Y, z1)));
    }

    /// <summary>Creates an upright plate from a polygon (x, y).</summary>
    /// <param name="half">Half the thickness of the plate, which lies on both sides of z = 0.</param>
    /// <param name="round">Radius of the edges.</param>
    public static SdfSolid Plate(float half, float round, params Vector2[] outline)
    {
        float x0 = outline.Min(v => v.X), x1 = outline.Max(v => v.X), y0 = outline.Min(v => v.Y), y1 = outline.Max(v => v.Y);
        return new(p => Rounded(DistanceToPolygon(outline, new(p.X, p.Y)), MathF.Abs(p.Z) - half, round), new(V(x0, y0, -half), V(x1, y1, half)));
    }

    /// <summary>Creates a solid of revolution: a polygon (radius, height) that is rotated around the vertical axis.</summary>
    /// <param name="round">Distance by which the solid is enlarged beyond the polygon, which also rounds its edges.</param>
    public static SdfSolid Revolve(float round, params Vector2[] outline)
    {
        float r = outline.Max(v => v.X) + round, y0 = outline.Min(v => v.Y) - round, y1 = outline.Max(v => v.Y) + round;
        return new(p => DistanceToPolygon(outline, new(MathF.Sqrt(p.X * p.X + p.Z * p.Z), p.Y)) - round, new(V(-r, y0, -r), V(r, y1, r)));
    }

    /// <summary>Joins solids, with a smooth transition of the given width between them.</summary>
    public static SdfSolid Union(float soft, params SdfSolid[] parts)
    {
        if (parts.Length == 1) return parts[0];
        var box = parts[0].Bounds;
        foreach (var c in parts)
            box = box.With(c.Bounds);
        return new(p =>
        {
            float d = parts[0].Distance(p);
            for (int i = 1; i < parts.Length; i++)
                d = SoftMin(d, parts[i].Distance(p), soft);
            return d;
        }, box.Grow(soft * 0.25f));
    }

    /// <summary>Joins this solid with another one.</summary>
    /// <param name="soft">Width of the smooth transition between the two; 0 for a sharp edge.</param>
    public SdfSolid And(SdfSolid other, float soft = 0) => Union(soft, this, other);

    /// <summary>Removes the part that lies within another solid.</summary>
    /// <param name="soft">Width by which the edge of the cut is rounded; 0 for a sharp edge.</param>
    public SdfSolid Cut(SdfSolid tool, float soft = 0) =>
        new(p => -SoftMin(-Distance(p), tool.Distance(p), soft), Bounds);

    /// <summary>Returns the intersection with another solid.</summary>
    /// <param name="soft">Width by which the new edge is rounded; 0 for a sharp edge.</param>
    public SdfSolid Intersect(SdfSolid form, float soft = 0) =>
        new(p => -SoftMin(-Distance(p), -form.Distance(p), soft), Bounds);

    /// <summary>Moves the whole surface outwards by this distance.</summary>
    public SdfSolid Swell(float r) => new(p => Distance(p) - r, Bounds.Grow(r));

    /// <summary>Lowers the surface by a depth that depends on the position. Negative depths raise it.</summary>
    /// <param name="most">Greatest amount by which the surface is raised or lowered.</param>
    public SdfSolid Carve(Func<Vector3, float> depth, float most) => new(p => Distance(p) + depth(p), Bounds.Grow(most));

    /// <summary>Replaces the half with negative x by a mirror image of the other half.</summary>
    public SdfSolid MirrorX() =>
        new(p => Distance(new(MathF.Abs(p.X), p.Y, p.Z)), Box3.Around(Bounds.Min, Bounds.Max, Bounds.Min * V(-1, 1, 1), Bounds.Max * V(-1, 1, 1)));

    /// <summary>Rotates the solid around the origin, by angles in degrees.</summary>
    public SdfSolid Rotate(float x, float y, float z) => Place(Vector3.Zero, x, y, z);

    /// <summary>Scales the solid, rotates it by angles in degrees, and moves it.</summary>
    public SdfSolid Place(Vector3 at, float x = 0, float y = 0, float z = 0, float size = 1)
    {
        var turn = Angles.ToQuaternion(new(x, y, z));
        var back = Quaternion.Inverse(turn);
        var corners = new Vector3[8];
        for (int i = 0; i < 8; i++)
        {
            float cornerX = (i & 1) == 0 ? Bounds.Min.X : Bounds.Max.X;
            float cornerY = (i & 2) == 0 ? Bounds.Min.Y : Bounds.Max.Y;
            float cornerZ = (i & 4) == 0 ? Bounds.Min.Z : Bounds.Max.Z;
            corners[i] = at + Vector3.Transform(V(cornerX, cornerY, cornerZ) * size, turn);
        }
        return new(p => Distance(Vector3.Transform(p - at, back) / size) * size, Box3.Around(corners));
    }

    /// <summary>Returns the distance to the intersection of two solids, from the distances to each, with an edge rounded by the radius r.</summary>
    static float Rounded(float a, float b, float r)
    {
        a += r;
        b += r;
        float ax = MathF.Max(a, 0), bx = MathF.Max(b, 0);
        return MathF.Min(MathF.Max(a, b), 0) + MathF.Sqrt(ax * ax + bx * bx) - r;
    }

    static float SoftMin(float a, float b, float softness)
    {
        if (softness <= 0) return MathF.Min(a, b);
        float h = MathF.Max(softness - MathF.Abs(a - b), 0) / softness;
        return MathF.Min(a, b) - h * h * softness * 0.25f;
    }

    /// <summary>
    /// Interpolates between b and c with a Catmull-Rom spline through a, b, c and d. "t" is the position between b and c, from 0 to 1.
    /// </summary>
    static float Interpolate(float a, float b, float c, float d, float t)
    {
        float m0 = (c - a) * 0.5f, m1 = (d - b) * 0.5f, t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * b + (t3 - 2 * t2 + t) * m0 + (-2 * t3 + 3 * t2) * c + (t3 - t2) * m1;
    }

    /// <summary>Returns the distance from a point p to the edge of a polygon; negative if the point is inside.</summary>
    static float DistanceToPolygon(Vector2[] v, Vector2 p)
    {
        float d = (p - v[0]).LengthSquared(), s = 1;
        for (int i = 0, j = v.Length - 1; i < v.Length; j = i, i++)
        {
            var e = v[j] - v[i];
            var w = p - v[i];
            var b = w - e * Math.Clamp(Vector2.Dot(w, e) / e.LengthSquared(), 0, 1);
            d = MathF.Min(d, b.LengthSquared());
            bool c1 = p.Y >= v[i].Y, c2 = p.Y < v[j].Y, c3 = e.X * w.Y > e.Y * w.X;
            if ((c1 && c2 && c3) || (!c1 && !c2 && !c3))
                s = -s;
        }
        return s * MathF.Sqrt(d);
    }
}
