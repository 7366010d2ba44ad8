using SkiaSharp;
using Vexillora.Engine;
using Vexillora.Engine.Graphics;

namespace Vexillora.Tour;

/// <summary>Finds faults on a screen: missing or cut-off texts, buttons without a function, overlaps, and areas that weren't redrawn.</summary>
public sealed class Inspector(UserInterface ui)
{
    const float TooMuchOverlap = .12f;

    /// <summary>
    /// Size in pixels of the tiles in which two screenshots are compared, and the total colour difference that is allowed in a tile.
    /// Edges differ slightly where only a part of the window was redrawn.
    /// </summary>
    const int Tile = 16, Rounding = 1200;

    public List<string> FindFaults(SKBitmap bitmap)
    {
        var faults = new List<string>();
        var shown = Shown;
        foreach (var text in shown.OfType<Text>().Where(t => t.Value.Contains("missing: "))) faults.Add($"'{text.Path}' says '{text.Value}'");
        faults.AddRange(ui.Painter.Typesetter.Misfits);
        var buttons = shown.Where(e => e.Get<Button>() is { Enabled: true }).ToList();
        faults.AddRange(buttons.Where(b => !b.Get<Button>()!.HasAction).Select(b => $"'{b.Path}' can be pressed but does nothing"));
        faults.AddRange(Overlaps(buttons));
        if (IsEmpty(bitmap)) faults.Add("the picture is empty");
        return faults;
    }

    /// <summary>Finds areas where the window differs from a full redraw, because a redraw was missed. Areas that are just moving don't count.</summary>
    /// <param name="before">Screenshot from a moment earlier.</param>
    public List<string> Compare(SKBitmap before, SKBitmap shown, SKBitmap fresh)
    {
        var places = new DirtyRegion();
        for (var y = 0; y < fresh.Height; y += Tile)
            for (var x = 0; x < fresh.Width; x += Tile)
            {
                var tile = SKRectI.Create(x, y, Math.Min(Tile, fresh.Width - x), Math.Min(Tile, fresh.Height - y));
                if (Difference(shown, fresh, tile) > Rounding && Difference(before, shown, tile) == 0) places.Add(tile);
            }
        return [.. places.Select(place => $"at {place.Left}, {place.Top} ({place.Width} x {place.Height}) the window doesn't show what is there now: '{Smallest(place)?.Path}'")];
    }

    static int Difference(SKBitmap one, SKBitmap other, SKRectI where)
    {
        ReadOnlySpan<byte> a = one.GetPixelSpan(), b = other.GetPixelSpan();
        var difference = 0;
        for (var y = where.Top; y < where.Bottom; y++)
            for (var i = y * one.RowBytes + where.Left * 4; i < y * one.RowBytes + where.Right * 4; i += 4)
                difference += Math.Max(Math.Abs(a[i] - b[i]), Math.Max(Math.Abs(a[i + 1] - b[i + 1]), Math.Abs(a[i + 2] - b[i + 2])));
        return difference;
    }

    Element? Smallest(SKRectI place) =>
        Shown.Where(e => e.BoundsInPixels.Contains(place.MidX, place.MidY)).MinBy(e => e.BoundsInPixels.Width * e.BoundsInPixels.Height);

    List<Element> Shown => [.. ui.World.Scenes.Append(ui.World.PersistentScene).SelectMany(s => s.Root.Descendants()).OfType<Element>().Where(IsVisible)];

    bool IsVisible(Element e)
    {
        if (!e.Active) return false;
        for (Node? n = e; n is Element above; n = n.Parent)
            if (above.Opacity < .05f) return false;
        var at = e.MiddleInPixels;
        return at.X >= 0 && at.Y >= 0 && at.X < ui.Size.Width * ui.Scale && at.Y < ui.Size.Height * ui.Scale;
    }

    /// <summary>Returns the drawing layer of an element or its container. Menus are in a higher layer and may cover other elements.</summary>
    static int LayerOf(Element e) => e.Layer != 0 || e.Parent is not Element above ? e.Layer : LayerOf(above);

    /// <summary>Returns the visible area of an element, without what its containers cut off.</summary>
    static SKRect GetVisibleArea(Element e)
    {
        var seen = e.BoundsInPixels;
        for (Node? n = e.Parent; n is Element above; n = n.Parent)
            if (above.ClipsChildren) seen = SKRect.Intersect(seen, above.BoundsInPixels);
        return seen;
    }

    IEnumerable<string> Overlaps(List<Element> buttons)
    {
        // Only buttons whose middle can be clicked are compared, so that those behind a dialog don't count. A button as large as the
        // window is the background that closes a dialog, and doesn't count either.
        var reachable = buttons.Where(b => b.BoundsInPixels.Width < ui.Size.Width * ui.Scale - 1 || b.BoundsInPixels.Height < ui.Size.Height * ui.Scale - 1).Where(b => ui.Hit(b.MiddleInPixels) is { } hit && (ReferenceEquals(hit, b) || hit.FindAbove<Button>()?.Node == b)).ToList();
        for (var i = 0; i < reachable.Count; i++)
            for (var j = i + 1; j < reachable.Count; j++)
            {
                var (a, b) = (GetVisibleArea(reachable[i]), GetVisibleArea(reachable[j]));
                if (!a.IntersectsWith(b) || Contains(reachable[i], reachable[j]) || Contains(reachable[j], reachable[i]) || LayerOf(reachable[i]) != LayerOf(reachable[j])) continue;
                var both = SKRect.Intersect(a, b);
                if (both.Width * both.Height > TooMuchOverlap * Math.Min(a.Width * a.Height, b.Width * b.Height))
                    yield return $"'{reachable[i].Path}' and '{reachable[j].Path}' lie on top of each other";
            }
    }

    static bool Contains(Node outer, Node inner)
    {
        for (var n = inner.Parent; n is not null; n = n.Parent)
            if (ReferenceEquals(n, outer)) return true;
        return false;
    }

    /// <summary>Whether the whole screenshot has a single colour.</summary>
    static bool IsEmpty(SKBitmap bitmap)
    {
        var first = bitmap.GetPixel(0, 0);
        for (var y = 0; y < bitmap.Height; y += 7)
            for (var x = 0; x < bitmap.Width; x += 7)
                if (bitmap.GetPixel(x, y) is var c && Math.Abs(c.Red - first.Red) + Math.Abs(c.Green - first.Green) + Math.Abs(c.Blue - first.Blue) > 12) return false;
        return true;
    }
}
