using System.Numerics;

namespace Vexillora.Engine;

/// <summary>One look through a camera: what it sees, from where and in which light.</summary>
sealed record Shot(Matrix4x4 View, Vector3 Eye, Light3D? Light, float Time, List<Model3D> Things)
{
    /// <summary>Changes whenever the same things would look different.</summary>
    public int Look => HashCode.Combine(View, Light?.Mood, Light?.Mood.Values.Version, Light?.Intensity);

    public Vector3 TowardsLight => Light?.Mood.Key ?? Vector3.UnitY;

    public static Shot Of(Camera3D camera, IEnumerable<Model3D> all, float aspect, float time)
    {
        var view = camera.View(aspect);
        var sides = Sides(view);
        return new Shot(view, camera.WorldPosition, camera.LightNow(), time, [.. all.Where(t => (t.Layer & camera.Sees) != 0 && Inside(t))]);

        bool Inside(Model3D thing)
        {
            var (middle, radius) = thing.Around;
            foreach (var side in sides)
                if (Plane.DotCoordinate(side, middle) < -radius) return false;
            return true;
        }
    }

    public float Distance(Model3D thing)
    {
        var (middle, radius) = thing.Around;
        return float.IsFinite(radius) ? Vector3.DistanceSquared(middle, Eye) : float.MaxValue;
    }

    /// <summary>The sides of what the camera sees, pointing inwards.</summary>
    static Plane[] Sides(Matrix4x4 m)
    {
        Vector4 x = new(m.M11, m.M21, m.M31, m.M41), y = new(m.M12, m.M22, m.M32, m.M42), z = new(m.M13, m.M23, m.M33, m.M43), w = new(m.M14, m.M24, m.M34, m.M44);
        return [.. new[] { w + x, w - x, w + y, w - y, w + z, w - z }.Select(p => Plane.Normalize(new Plane(p)))];
    }
}
