using SkiaSharp;

namespace Vexillora.Client.Home;

/// <summary>Element that shows an uncropped image in a golden frame. In a layout: <c>&lt;gildedpicture name="img" w="*" h="*"/&gt;</c>.</summary>
[LayoutExtension]
public sealed class GildedPicture() : Picture("gildedpicture")
{
    /// <summary>Width of the golden frame, in layout units.</summary>
    const float Frame = 12;

    static void Register() => Layouts.ElementFactories["gildedpicture"] = () => new GildedPicture();

    protected override float DrawMargin(Painter painter) => Frame + painter.Theme.DrawMargin("promotion.frame");

    protected override void DrawOver(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        if (Image is not { Width: > 0, Height: > 0 } image) return;
        var scale = Math.Min(Bounds.Width / image.Width, Bounds.Height / image.Height);
        var place = SKRect.Create(Bounds.MidX - image.Width * scale / 2, Bounds.MidY - image.Height * scale / 2, image.Width * scale, image.Height * scale);
        place.Inflate(Frame, Frame);
        painter.DrawBox(canvas, place, painter.Theme.Box("promotion.frame"));
    }
}
