using SkiaSharp;
using Vexillora.Client.Miniatures.Land;

namespace Vexillora.Client.Map;

/// <summary>
/// Small flat image of a map for selections and lists. Layouts show it with art="land" and the map's id as data. An unknown id shows
/// a rolled-up map, and "random" a map with a question mark.
/// </summary>
[LayoutExtension]
public static class MapThumbnail
{
    /// <summary>Colours of the areas. Neighbours get different ones.</summary>
    static readonly string[] Tints = ["#86AD58", "#D9C783", "#A9C46E", "#C3A95E", "#EBDDAF"];

    static readonly Dictionary<string, SKPicture> drawn = [];

    public static void Register() => Art.Register("land", (canvas, place, painter, art) =>
    {
        if (!drawn.TryGetValue(art.Data, out var picture))
        {
            var isMap = MapFile.Ids.Contains(art.Data.ToLowerInvariant());
            drawn[art.Data] = picture = isMap ? Draw(MapFile.Get(art.Data), painter.Theme) : RolledMap.Draw(painter.Theme, art.Data == "random");
        }
        var box = picture.CullRect;
        var scale = Math.Min(place.Width / box.Width, place.Height / box.Height);
        canvas.Translate(place.MidX - box.MidX * scale, place.MidY - box.MidY * scale);
        canvas.Scale(scale);
        canvas.DrawPicture(picture);
    });

    /// <summary>Draws the map as a wooden slab with painted areas. One unit of the 3D map becomes 100 units of the image.</summary>
    static SKPicture Draw(MapFile map, Theme theme)
    {
        var areas = map.Areas.Select(area => (area.Id, Shape: CreatePath(area.Outlines))).ToList();
        using var land = CreatePath([.. map.Areas.SelectMany(area => area.Outlines)]);
        var box = land.Bounds;
        box.Inflate(12, 12);
        box.Bottom += 14;
        using var recorder = new SKPictureRecorder();
        var canvas = recorder.BeginRecording(box);
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round, Style = SKPaintStyle.StrokeAndFill, StrokeWidth = 10, Color = theme.Color("wood.deep") };
        canvas.Translate(0, 14);
        canvas.DrawPath(land, paint);
        canvas.Translate(0, -14);
        canvas.DrawPath(land, paint);

        var tints = AssignColours(map);
        foreach (var (id, shape) in areas)
        {
            var tint = theme.Color(Tints[tints[id]]);
            var bounds = shape.Bounds;
            paint.Style = SKPaintStyle.Fill;
            paint.Color = SKColors.White;
            SKColor[] shades = [Theme.Lighten(tint, .12f), Theme.Lighten(tint, -.08f)];
            using (paint.Shader = SKShader.CreateLinearGradient(new(0, bounds.Top), new(0, bounds.Bottom), shades, SKShaderTileMode.Clamp))
                canvas.DrawPath(shape, paint);
            paint.Shader = null;
            (paint.Style, paint.StrokeWidth, paint.Color) = (SKPaintStyle.Stroke, 5, theme.Color("wood.deep"));
            canvas.DrawPath(shape, paint);
            shape.Dispose();
        }
        return recorder.EndRecording();
    }

    /// <summary>Gives each area a colour that none of its neighbours has.</summary>
    static Dictionary<int, int> AssignColours(MapFile map)
    {
        var tints = new Dictionary<int, int>();
        foreach (var area in map.Areas)
        {
            var taken = area.Neighbours.Where(tints.ContainsKey).Select(neighbour => tints[neighbour]).ToHashSet();
            tints[area.Id] = Enumerable.Range(0, Tints.Length).Select(i => (i + area.Id) % Tints.Length).FirstOrDefault(tint => !taken.Contains(tint));
        }
        return tints;
    }

    /// <summary>Converts outlines on the 3D map to a path, as the tilted camera shows them.</summary>
    static SKPath CreatePath(IReadOnlyList<System.Numerics.Vector2[]> outlines) => Shapes.Path(path =>
    {
        foreach (var outline in outlines) path.AddPoly([.. outline.Select(p => new SKPoint(p.X * 100, p.Y * 100 / MapView.DepthStretch))], true);
    });
}
