using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>
/// What is seen through is drawn on a sheet of its own first. Skia asks the system for a large one anew in each picture, and
/// without a graphics card that takes longer than the drawing: here such sheets stay as long as something fades.
/// </summary>
public sealed partial class Interface
{
    /// <summary>Points from which on a sheet is large.</summary>
    const int LargeSheet = 200_000;

    readonly Stack<SKSurface> sheets = [];
    bool hasFaded;

    /// <param name="canvas">Becomes the one on which to draw until <see cref="EndFading"/>.</param>
    /// <returns>The sheet, when it is one of ours.</returns>
    SKSurface? BeginFading(ref SKCanvas canvas, float opacity)
    {
        var area = canvas.DeviceClipBounds;
        if (Skia is not SkiaInMemory || area.Width * area.Height < LargeSheet)
        {
            using var paint = Faint(opacity);
            canvas.SaveLayer(paint);
            return null;
        }
        hasFaded = true;
        var sheet = sheets.TryPop(out var known) ? known : Skia.CreateLayer(window.Width, window.Height);
        sheet.Canvas.Save();
        sheet.Canvas.ClipRect(area);
        sheet.Canvas.Clear(SKColors.Transparent);
        sheet.Canvas.SetMatrix(canvas.TotalMatrix);
        canvas = sheet.Canvas;
        return sheet;
    }

    /// <param name="canvas">The one below.</param>
    void EndFading(SKCanvas canvas, SKSurface? sheet, float opacity)
    {
        if (sheet is null)
        {
            canvas.Restore();
            return;
        }
        sheet.Canvas.RestoreToCount(1);
        using var paint = Faint(opacity);
        using var points = sheet.PeekPixels();
        using var picture = SKImage.FromPixels(points); // the surface itself would be copied first
        canvas.Save();
        canvas.ResetMatrix();
        canvas.DrawImage(picture, 0, 0, SKSamplingOptions.Default, paint);
        canvas.Restore();
        sheets.Push(sheet);
    }

    void ForgetSheets()
    {
        if (!hasFaded)
            while (sheets.TryPop(out var sheet)) sheet.Dispose();
        hasFaded = false;
    }

    static SKPaint Faint(float opacity) => new() { Color = SKColors.White.WithAlpha((byte)MathF.Round(255 * opacity)) };
}
