using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// Cache of drawn boxes, such as the backgrounds of panels and buttons. Shadows, gradients and textures are slow, so a box of each style and size is
/// drawn once and then copied.
/// </summary>
sealed class BoxCache(Action<SKCanvas, SKRect, BoxStyle> paint)
{
    /// <summary>
    /// Maximum size of the cache in bytes for a window of 1280 x 720 pixels: enough for about ten screens. It grows with the window's number of
    /// pixels.
    /// </summary>
    const long BaseSize = 40_000_000;

    /// <summary>Maximum size of the cache in bytes, however large the window is.</summary>
    const long MaxSize = 160_000_000;

    /// <summary>Maximum size in bytes of a cached box, such as the drawn background of a panel. Larger boxes are drawn each time.</summary>
    const long MaxBoxSize = 40_000_000;

    readonly record struct Key(BoxStyle Style, float Width, float Height, float Scale);

    sealed record Entry(SKImage Image, int Margin)
    {
        /// <summary>Value of useCount at the last use: the higher, the more recent.</summary>
        public long LastUse;

        public long Bytes => Image.Width * 4L * Image.Height;
    }

    readonly Dictionary<Key, Entry> entries = [];
    long usedBytes, useCount;

    /// <summary>Draws a box from the cache, and adds it if necessary. Returns false without drawing if the box is too large for the cache.</summary>
    public bool Draw(SKCanvas canvas, SKRect r, BoxStyle style, float scale)
    {
        if ((r.Width + 60) * (r.Height + 60) * scale * scale * 4 > MaxBoxSize) return false;
        var key = new Key(style, r.Width, r.Height, scale);
        if (!entries.TryGetValue(key, out var entry)) entries[key] = entry = Make(r, style, scale);
        entry.LastUse = ++useCount;
        DrawEntry(canvas, r, entry, scale);
        return true;
    }

    static void DrawEntry(SKCanvas canvas, SKRect r, Entry entry, float scale)
    {
        var matrix = canvas.TotalMatrix;
        var hasItsScale = Math.Abs(matrix.ScaleX - scale) < 1e-4 && Math.Abs(matrix.ScaleY - scale) < 1e-4;
        if (hasItsScale && matrix is { SkewX: 0, SkewY: 0 })
        {
            // Aligned to whole pixels, the copy stays sharp.
            var at = matrix.MapPoint(r.Left, r.Top);
            canvas.Save();
            canvas.SetMatrix(SKMatrix.Identity);
            canvas.DrawImage(entry.Image, MathF.Round(at.X) - entry.Margin, MathF.Round(at.Y) - entry.Margin, new SKSamplingOptions(SKFilterMode.Nearest));
            canvas.Restore();
            return;
        }
        var margin = entry.Margin / scale;
        // Only a smaller copy needs mipmaps, not a rotated one.
        var shrinks = Math.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY) < scale * scale * .98f;
        var sampling = new SKSamplingOptions(SKFilterMode.Linear, shrinks ? SKMipmapMode.Linear : SKMipmapMode.None);
        var target = SKRect.Create(r.Left - margin, r.Top - margin, entry.Image.Width / scale, entry.Image.Height / scale);
        canvas.DrawImage(entry.Image, target, sampling);
    }

    Entry Make(SKRect r, BoxStyle style, float scale)
    {
        var margin = (int)MathF.Ceiling((style.DrawMargin + 2) * scale);
        var width = (int)MathF.Ceiling(r.Width * scale) + 2 * margin;
        var height = (int)MathF.Ceiling(r.Height * scale) + 2 * margin;
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        surface.Canvas.Translate(margin, margin);
        surface.Canvas.Scale(scale);
        paint(surface.Canvas, SKRect.Create(r.Width, r.Height), style);
        var entry = new Entry(surface.Snapshot(), margin);
        usedBytes += entry.Bytes;
        if (usedBytes > Math.Min(MaxSize, BaseSize * scale * scale)) RemoveOldest();
        return entry;
    }

    /// <summary>Removes the least recently used half of the boxes.</summary>
    void RemoveOldest()
    {
        foreach (var (key, entry) in entries.OrderBy(p => p.Value.LastUse).Take(entries.Count / 2).ToList())
        {
            entries.Remove(key);
            usedBytes -= entry.Bytes;
            entry.Image.Dispose();
        }
    }
}
