using System.Numerics;

namespace Vexillora.Client.Map;

/// <summary>Keeps a camera's image at a fixed aspect ratio in the middle of the window. Unused.</summary>
public sealed class AspectRatioCameraFitter : Component
{
    /// <summary>The camera to adjust; null for the one that this component belongs to.</summary>
    public Camera3D? cam;

    public Vector2 targetAspectRatio = new(16, 9), rectCenter = new(.5f);
    public Vector2 lastResolution;

    protected override void Frame()
    {
        var units = GameClient.Interface.Size;
        if (lastResolution == new Vector2(units.Width, units.Height)) return;
        lastResolution = new(units.Width, units.Height);
        CalculateCameraRect(units.Width, units.Height);
    }

    public void CalculateCameraRect(float width, float height)
    {
        var size = targetAspectRatio / new Vector2(width, height);
        size /= MathF.Max(size.X, size.Y);
        var corner = rectCenter - size / 2;
        if ((cam ?? Node as Camera3D) is { } camera) camera.Viewport = new(corner.X, corner.Y, size.X, size.Y);
    }
}
