using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Shape that reacts to the pointer, in the local coordinates of its node.</summary>
public abstract class TouchShape
{
    /// <summary>Distance along a ray at which it hits the shape; null if it misses.</summary>
    public abstract float? Hit(Vector3 origin, Vector3 direction);

    /// <summary>Creates a horizontal area at a height. It is bounded by polygons (x and z); a polygon within another one is a hole.</summary>
    public static TouchShape Ground(IReadOnlyList<Vector2[]> rings, float height) => new GroundShape(rings, height);

    public static TouchShape Box(Vector3 low, Vector3 high) => new BoxShape(low, high);

    /// <summary>Creates a shape from a mesh, whose triangles can be hit from both sides.</summary>
    public static TouchShape Of(Mesh mesh) => new MeshShape(mesh);

    sealed class GroundShape(IReadOnlyList<Vector2[]> rings, float height) : TouchShape
    {
        public override float? Hit(Vector3 origin, Vector3 direction)
        {
            var distance = (height - origin.Y) / direction.Y;
            if (!float.IsFinite(distance) || distance < 0) return null;
            var at = origin + direction * distance;
            var inside = false;
            foreach (var ring in rings)
                for (var i = 0; i < ring.Length; i++)
                    if (CrossesSide(at, ring[i], ring[i > 0 ? i - 1 : ring.Length - 1])) inside = !inside;
            return inside ? distance : null;
        }

        /// <summary>Whether a ray from the point towards +x crosses the side of a polygon between two corners.</summary>
        static bool CrossesSide(Vector3 at, Vector2 a, Vector2 b)
        {
            if (a.Y > at.Z == b.Y > at.Z) return false;
            var crossing = (b.X - a.X) * (at.Z - a.Y) / (b.Y - a.Y) + a.X;
            return at.X < crossing;
        }
    }

    sealed class BoxShape(Vector3 low, Vector3 high) : TouchShape
    {
        public override float? Hit(Vector3 origin, Vector3 direction)
        {
            Vector3 a = (low - origin) / direction, b = (high - origin) / direction, first = Vector3.Min(a, b), last = Vector3.Max(a, b);
            var enter = MathF.Max(first.X, MathF.Max(first.Y, first.Z));
            var leave = MathF.Min(last.X, MathF.Min(last.Y, last.Z));
            return leave >= MathF.Max(enter, 0) ? MathF.Max(enter, 0) : null;
        }
    }

    sealed class MeshShape(Mesh mesh) : TouchShape
    {
        public override float? Hit(Vector3 origin, Vector3 direction)
        {
            float? nearest = null;
            var triangles = mesh.Triangles;
            for (var i = 0; i < triangles.Count; i += 3)
            {
                Vector3 a = mesh.GetPosition(triangles[i]), u = mesh.GetPosition(triangles[i + 1]) - a, v = mesh.GetPosition(triangles[i + 2]) - a;
                var across = Vector3.Cross(direction, v);
                var size = Vector3.Dot(u, across);
                if (MathF.Abs(size) < 1e-9f) continue;
                var to = origin - a;
                var first = Vector3.Dot(to, across) / size;
                var turned = Vector3.Cross(to, u);
                var second = Vector3.Dot(direction, turned) / size;
                var distance = Vector3.Dot(v, turned) / size;
                var isInTriangle = first >= 0 && second >= 0 && first + second <= 1;
                if (isInTriangle && distance >= 0 && !(distance > nearest)) nearest = distance;
            }
            return nearest;
        }
    }
}
