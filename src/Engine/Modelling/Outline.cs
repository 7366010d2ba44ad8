using System.Numerics;

namespace Vexillora.Engine.Modelling;

/// <summary>Horizontal outline of a solid, such as a tower. It can be made wider or narrower; its corners stay rounded.</summary>
public sealed class Outline
{
    /// <summary>Vertex of the outline. A bevelled corner has two.</summary>
    /// <param name="At">Position without the bevel.</param>
    /// <param name="Facing">Direction that the surface faces.</param>
    /// <param name="Outward">Direction in which the vertex moves when the outline becomes wider.</param>
    /// <param name="Slide">Distance and direction from <paramref name="At"/> to the edge of the bevel.</param>
    /// <param name="Along">Distance from the first vertex, measured along the outline.</param>
    readonly record struct Corner(Vector2 At, Vector2 Facing, Vector2 Outward, Vector2 Slide, float Along);
    readonly Corner[] corners;

    /// <summary>Distance from the outline's centre to its nearest side, in metres.</summary>
    public readonly float Inner;
    public int Count => corners.Length;

    Outline(Corner[] corners, float inner) => (this.corners, Inner) = (corners, inner);

    /// <summary>Returns the position of a corner after all sides have moved outwards by this many metres, or inwards if negative.</summary>
    public Vector2 At(int i, float wider)
    {
        var c = corners[i];
        return c.At + c.Outward * wider + c.Slide * Math.Clamp(1 + wider / Inner, 0, 1);
    }

    /// <summary>Returns the direction that the surface faces at a corner.</summary>
    public Vector2 Facing(int i) => corners[i].Facing;

    /// <summary>Returns the distance from the first corner to the corner with index i, measured along the outline.</summary>
    public float Along(int i) => corners[i].Along;

    public static Outline Circle(float r, int sides = 20)
    {
        var c = new Corner[sides + 1];
        for (int i = 0; i <= sides; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
            var d = new Vector2(sin, cos);
            c[i] = new(d * r, d, d, default, i * MathF.Tau * r / sides);
        }
        return new(c, r);
    }

    /// <summary>Creates an outline with equal sides.</summary>
    /// <param name="r">Distance from the centre to the middle of each side.</param>
    /// <param name="soft">Distance from each corner at which its bevel begins, in metres.</param>
    /// <param name="turn">Rotation, in radians.</param>
    public static Outline Regular(float r, int sides, float soft = .012f, float turn = 0)
    {
        var points = new Vector2[sides];
        for (int i = 0; i < sides; i++)
        {
            var (sin, cos) = MathF.SinCos((i + .5f) * MathF.Tau / sides + turn);
            points[i] = new Vector2(sin, cos) * r / MathF.Cos(MathF.PI / sides);
        }
        return Polygon(soft, points);
    }

    public static Outline Rect(float wide, float deep, float soft = .012f) =>
        Polygon(soft, new(wide / 2, deep / 2), new(wide / 2, -deep / 2), new(-wide / 2, -deep / 2), new(-wide / 2, deep / 2));

    /// <summary>
    /// Creates an outline from a polygon, whose corners are given counter-clockwise as seen from above. x points right, y towards the viewer.
    /// </summary>
    /// <param name="soft">Distance from each corner at which its bevel begins, in metres.</param>
    public static Outline Polygon(float soft, params Vector2[] p)
    {
        var c = new List<Corner>();
        float along = 0, inner = float.MaxValue;
        int n = p.Length;
        var middle = p.Aggregate((a, b) => a + b) / n;
        for (int i = 0; i <= n; i++)
        {
            Vector2 at = p[i % n], before = Vector2.Normalize(at - p[(i + n - 1) % n]), after = Vector2.Normalize(p[(i + 1) % n] - at);
            Vector2 facingBefore = Out(before), facingAfter = Out(after);
            var outward = (facingBefore + facingAfter) / (1 + Vector2.Dot(facingBefore, facingAfter));
            inner = MathF.Min(inner, Vector2.Dot(at - middle, facingAfter));
            if (i > 0)
            {
                along += (at - p[i - 1]).Length();
                c.Add(new(at, facingBefore, outward, -before * soft, along));
            }
            if (i < n)
                c.Add(new(at, facingAfter, outward, after * soft, along));
        }
        c.Add(c[0] with
        {
            Along = along
        });
        return new([.. c], inner);
        static Vector2 Out(Vector2 d) => new(-d.Y, d.X);
    }
}
