using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>A camera's view at one moment: its matrix, position and light, and the models that it can see.</summary>
sealed record RenderView(Matrix4x4 ViewProjection, int Height, Vector3 Eye, Light3D? Light, float Time, List<Model3D> Models)
{
    /// <summary>Hash of the camera's matrix and light. While it stays the same, unchanged models look the same.</summary>
    public int LookHash => HashCode.Combine(ViewProjection, Light?.Lighting, Light?.Lighting.Uniforms.Version, Light?.Intensity);

    public Vector3 TowardsLight => Light?.Lighting.KeyLightDirection ?? Vector3.UnitY;

    public static RenderView Create(Camera3D camera, IEnumerable<Model3D> all, int width, int height, float time)
    {
        var view = camera.ViewProjection(width / (float)height);
        var planes = GetFrustumPlanes(view);
        List<Model3D> visible = [.. all.Where(model => (model.Layer & camera.LayerMask) != 0 && IsInView(model))];
        return new RenderView(view, height, camera.WorldPosition, camera.GetCurrentLight(), time, visible);

        bool IsInView(Model3D model)
        {
            var (centre, radius) = model.BoundingSphere;
            foreach (var side in planes)
                if (Plane.DotCoordinate(side, centre) < -radius) return false;
            return true;
        }
    }

    public float GetSquaredDistance(Model3D model)
    {
        var (centre, radius) = model.BoundingSphere;
        return float.IsFinite(radius) ? Vector3.DistanceSquared(centre, Eye) : float.MaxValue;
    }

    /// <summary>Returns the part of the view that a model covers, including its coloured outline.</summary>
    public ViewRect GetArea(Model3D model)
    {
        var (low, high) = model.WorldBounds ?? model.LocalBounds ?? model.Mesh!.BoundingBox;
        if (!float.IsFinite(high.X)) return ViewRect.Whole;
        var toView = model.WorldBounds is null ? model.WorldMatrix * ViewProjection : ViewProjection;
        Vector2 from = new(float.MaxValue), to = new(float.MinValue);
        for (var corner = 0; corner < 8; corner++)
        {
            var x = (corner & 1) == 0 ? low.X : high.X;
            var y = (corner & 2) == 0 ? low.Y : high.Y;
            var z = (corner & 4) == 0 ? low.Z : high.Z;
            var p = Vector4.Transform(new Vector4(x, y, z, 1), toView);
            if (p.W <= .01f) return ViewRect.Whole; // it reaches behind the camera
            var at = new Vector2(p.X, p.Y) / p.W;
            from = Vector2.Min(from, at);
            to = Vector2.Max(to, at);
        }
        var marginPixels = 4 + model.OutlineWidth * MathF.Sign(model.Outline.W) * Height / 720;
        var margin = new Vector2(marginPixels * 2 / Height);
        return new(from - margin, to + margin);
    }

    /// <summary>Estimates how many pixels a triangle of the model covers.</summary>
    public float PixelsPerTriangle(Model3D model, Mesh mesh)
    {
        var (centre, radius) = model.BoundingSphere;
        var depth = Vector4.Transform(new Vector4(centre, 1), ViewProjection).W;
        var upright = new Vector3(ViewProjection.M12, ViewProjection.M22, ViewProjection.M32).Length();
        var pixels = radius * upright / MathF.Max(depth, .01f) * Height / 2;
        // A model fills about a third of its bounding sphere, and half of its triangles face away.
        return pixels * pixels * MathF.PI / 3 / Math.Max(1, mesh.IndexCount / 6);
    }

    /// <summary>The six planes of the camera's view frustum, facing inwards.</summary>
    static Plane[] GetFrustumPlanes(Matrix4x4 m)
    {
        var x = new Vector4(m.M11, m.M21, m.M31, m.M41);
        var y = new Vector4(m.M12, m.M22, m.M32, m.M42);
        var z = new Vector4(m.M13, m.M23, m.M33, m.M43);
        var w = new Vector4(m.M14, m.M24, m.M34, m.M44);
        return [.. new[] { w + x, w - x, w + y, w - y, w + z, w - z }.Select(p => Plane.Normalize(new Plane(p)))];
    }
}
