using SkiaSharp;

namespace Vexillora.Client.Map;

/// <summary>A small flat picture of a map, for choices and lists. In layouts: art="land" with the map's id as data.</summary>
public static class MapSketch
{
    static readonly Dictionary<string, SKPath?> lands = [];

    public static void Register() => Art.Register("land", (canvas, place, painter, art) =>
    {
        if (!lands.TryGetValue(art.Data, out var land)) lands[art.Data] = land = Load(art.Data);
        if (land is not null) Draw(canvas, place, painter.Theme, land);
    });

    static void Draw(SKCanvas canvas, SKRect place, Theme theme, SKPath land)
    {
        const float edge = 4;
        var box = land.Bounds;
        place.Inflate(-edge, -edge);
        var scale = Math.Min(place.Width / box.Width, place.Height / box.Height);
        canvas.Translate(place.MidX - box.MidX * scale, place.MidY - box.MidY * scale);
        canvas.Scale(scale);
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round, Style = SKPaintStyle.Stroke, StrokeWidth = 2 * edge / scale, Color = theme.Color("wood.deep") };
        canvas.DrawPath(land, paint);
        paint.Style = SKPaintStyle.Fill;
        using (paint.Shader = SKShader.CreateLinearGradient(new(0, box.Top), new(0, box.Bottom), [theme.Color("green+34"), theme.Color("green+8")], SKShaderTileMode.Clamp)) canvas.DrawPath(land, paint);
        paint.Shader = null;
        (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 1.2f / scale, theme.Color("wood.deep/70"));
        canvas.DrawPath(land, paint);
    }

    /// <summary>All areas as one path. Their outlines name borders by number; those walked backwards are written as -number - 1.</summary>
    static SKPath? Load(string id)
    {
        try
        {
            var map = JsonValue.Parse(File.ReadAllText(Path.Combine(GameClient.Options.Home, "data", "maps", id + ".json")));
            var borders = map["borders"].Select(border => Points(border["points"])).ToArray();
            return Shapes.Path(path =>
            {
                foreach (var outline in map["areas"].SelectMany(area => area["outlines"]))
                    path.AddPoly([.. outline.Select(number => number.Int).SelectMany(n => n >= 0 ? borders[n] : borders[~n].Reverse())], true);
            });
        }
        catch (Exception e) when (e is IOException or System.Text.Json.JsonException)
        {
            Log.Warn($"The map '{id}' can't be drawn: {e.Message}");
            return null;
        }
    }

    static SKPoint[] Points(JsonValue numbers) => [.. numbers.Select(n => n.Float).Chunk(2).Select(p => new SKPoint(p[0], p[1]))];
}
