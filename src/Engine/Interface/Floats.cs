using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Part of UserInterface that draws floating elements. They lie above everything else, so that their changes redraw nothing else.</summary>
public sealed partial class UserInterface
{
    /// <summary>An element drawn above all others, with the look, clip area and opacity that its parents give it.</summary>
    readonly record struct FloatingElement(Element Element, InheritedLook Inherited, SKRect Clip, float Opacity);

    readonly List<FloatingElement> floatingElements = [];

    /// <summary>Areas where floating elements must be drawn again.</summary>
    readonly Graphics.DirtyRegion dirtyFloatingRegion = [];

    /// <summary>The element that <see cref="DrawFloats"/> is drawing now; otherwise null.</summary>
    Element? drawnFloatingElement;

    /// <summary>Draws the floating elements (those that lie above all others) over the finished interface.</summary>
    public void DrawFloats(SKCanvas canvas)
    {
        Prepare();
        var window = SKRect.Create(windowSize.Width, windowSize.Height);
        var start = canvas.TotalMatrix;
        foreach (var (element, inherited, clip, opacity) in floatingElements)
        {
            canvas.Save();
            canvas.ClipRect(clip);
            var below = canvas;
            var surface = opacity < 1 ? BeginFading(ref canvas, opacity) : null;
            drawnFloatingElement = element;
            Draw(canvas, element, window, inherited, start);
            drawnFloatingElement = null;
            canvas = below;
            if (opacity < 1) EndFading(canvas, surface, opacity);
            canvas.Restore();
        }
    }

    internal void Invalidate(Element e, SKRect where) => AddDirtyArea(e.DrawnFloating ? dirtyFloatingRegion : dirtyRegion, where);

    /// <summary>Requests a redraw where floating elements have disappeared, because they can extend beyond their hidden parent.</summary>
    /// <param name="before">The floating elements of the last frame.</param>
    void InvalidateRemovedFloats(List<FloatingElement> before)
    {
        foreach (var (element, _, _, _) in before)
            if (element.DrawnInPass != passNumber) AddDirtyArea(dirtyFloatingRegion, element.DrawnAreaWithChildren);
    }
}
