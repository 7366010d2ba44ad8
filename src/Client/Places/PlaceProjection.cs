using System.Numerics;
using SkiaSharp;

namespace Vexillora.Client.Places;

/// <summary>Converts positions in the 3D scene behind a page to positions on the page.</summary>
public static class PlaceProjection
{
    /// <summary>
    /// Converts a point of the 3D scene behind a page into the page's coordinates. Call it in every frame, because the camera sways.
    /// </summary>
    public static SKPoint ToPagePoint(this PlaceView page, Vector3 point)
    {
        var stage = (Node3D)PlaceStage.Of(page.World!).Node;
        var box = page.Bounds;
        var camera = stage.Children.OfType<Camera3D>().First();
        if (box.IsEmpty) return box.Location; // the page has no size before its first frame
        var seen = camera.Project(stage.ToWorld(point), box.Width / box.Height);
        return new(box.Left + seen.X * box.Width, box.Top + seen.Y * box.Height);
    }
}
