using SkiaSharp;

namespace Vexillora.Client.Map;

/// <summary>Draws an icon for a map that isn't known: a rolled-up paper map, or an open one with a question mark for a random map.</summary>
static class RolledMap
{
    public static SKPicture Draw(Theme theme, bool isOpen)
    {
        var box = new SKRect(0, 0, 400, 300);
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(box);
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round, StrokeCap = SKStrokeCap.Round };
        if (isOpen)
        {
            DrawSheet(canvas, new(62, 46, 338, 254), theme, paint);
            DrawQuestionMark(canvas, theme, paint);
            DrawRoll(canvas, new(40, 22, 360, 66), theme, paint);
            DrawRoll(canvas, new(40, 234, 360, 278), theme, paint);
        }
        else
        {
            canvas.RotateDegrees(-16, 200, 150);
            DrawRoll(canvas, new(32, 106, 368, 194), theme, paint);
            DrawRibbon(canvas, theme, paint);
        }
        return recorder.EndRecording();
    }

    static void Fill(SKCanvas canvas, SKRect r, float radius, SKPaint paint, params SKColor[] colors)
    {
        paint.Style = SKPaintStyle.Fill;
        using (paint.Shader = SKShader.CreateLinearGradient(new(0, r.Top), new(0, r.Bottom), colors, SKShaderTileMode.Clamp))
            canvas.DrawRoundRect(r, radius, radius, paint);
        paint.Shader = null;
    }

    static void DrawOutline(SKCanvas canvas, SKRect r, float radius, Theme theme, SKPaint paint)
    {
        (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 7, theme.Color("wood.deep"));
        canvas.DrawRoundRect(r, radius, radius, paint);
    }

    static void DrawSheet(SKCanvas canvas, SKRect r, Theme theme, SKPaint paint)
    {
        Fill(canvas, r, 4, paint, theme.Color("paper.lo"), theme.Color("paper.hi"), theme.Color("paper.lo"));
        DrawOutline(canvas, r, 4, theme, paint);
    }

    static void DrawRoll(SKCanvas canvas, SKRect r, Theme theme, SKPaint paint)
    {
        var radius = r.Height / 2;
        Fill(canvas, r, radius, paint, theme.Color("paper.hi"), theme.Color("paper.lo"), theme.Color("line"));
        DrawOutline(canvas, r, radius, theme, paint);
        // the spiral at the end of the roll
        (paint.StrokeWidth, paint.Color) = (5, theme.Color("wood.hi"));
        canvas.DrawOval(r.Right - radius, r.MidY, radius * .5f, radius * .62f, paint);
    }

    static void DrawRibbon(SKCanvas canvas, Theme theme, SKPaint paint)
    {
        var red = theme.Color("danger");
        var band = new SKRect(176, 100, 216, 200);
        Fill(canvas, band, 5, paint, Theme.Lighten(red, .2f), Theme.Lighten(red, -.3f));
        DrawOutline(canvas, band, 5, theme, paint);
        paint.Style = SKPaintStyle.Fill;
        paint.Color = Theme.Lighten(red, .08f);
        canvas.DrawCircle(196, 150, 33, paint);
        (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 6, theme.Color("wood.deep"));
        canvas.DrawCircle(196, 150, 33, paint);
        paint.StrokeWidth = 5;
        paint.Color = Theme.Lighten(red, .4f);
        canvas.DrawCircle(196, 150, 20, paint);
    }

    static void DrawQuestionMark(SKCanvas canvas, Theme theme, SKPaint paint)
    {
        using var sign = Shapes.Path(path =>
        {
            path.MoveTo(168, 122);
            path.CubicTo(168, 78, 236, 78, 234, 122);
            path.CubicTo(232, 150, 200, 150, 200, 180);
        });
        (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 20, theme.Color("danger"));
        canvas.DrawPath(sign, paint);
        paint.Style = SKPaintStyle.Fill;
        canvas.DrawCircle(200, 211, 12, paint);
    }
}
