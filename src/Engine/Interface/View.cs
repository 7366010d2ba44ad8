using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Shows on a page what a camera of the 3D world sees, live.</summary>
public class View : Element
{
    int seen;

    public View(string name = "") : base(name) => Attach(new Glider(_ =>
    {
        if (Camera is { } camera && camera.PictureNumber != seen) Redraw();
    }));

    /// <summary>Its picture gets the size of this element.</summary>
    public Camera3D? Camera { get; set { field = value; Redraw(); } }

    protected internal override void Draw(SKCanvas canvas, Painter painter, Surroundings around)
    {
        base.Draw(canvas, painter, around);
        if (Camera is not { Destroyed: false } camera || Seen?.Skia is not { } skia) return;
        var size = InWindow.Size;
        camera.PictureSize = ((int)MathF.Ceiling(size.Width), (int)MathF.Ceiling(size.Height));
        seen = camera.PictureNumber;
        if (camera.Picture is not { } texture) return;
        using var picture = skia.Show(texture);
        canvas.DrawImage(picture, Bounds, new SKSamplingOptions(SKFilterMode.Linear));
    }

    protected override void Copied() => throw new NotSupportedException("A view belongs to one camera; make another.");
}
