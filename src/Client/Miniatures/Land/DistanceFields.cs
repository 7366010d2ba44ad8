using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>
/// Distance fields of a map: how far each point is from borders, coasts and lakes. From them, shaders draw lines, glows and surf that are sharp at
/// any size.
/// </summary>
sealed class DistanceFields
{
    /// <summary>Width and depth of the area that the distance fields cover, in metres.</summary>
    public static readonly Vector2 Size = new(16.6f, 14.2f);

    /// <summary>Distance between neighbouring points of a distance field in metres, at the highest graphics quality.</summary>
    const float MinStep = .0125f;

    /// <summary>Width and height of the tiles into which a field is divided while it is filled, in points of the field.</summary>
    const int Tile = 16;

    /// <summary>Distance between neighbouring points of a distance field, in metres.</summary>
    readonly float step;
    /// <summary>Number of points in a row and in a column of each field.</summary>
    readonly int width, height;

    /// <summary>Distance from each point to the nearest border of a playable area, in metres.</summary>
    readonly float[] toBorder;

    /// <summary>Distance from each point to the edge of the playable land, in metres.</summary>
    readonly float[] toOutline;

    /// <summary>Distance from each point to the nearest coast, in metres.</summary>
    readonly float[] toCoast;

    /// <summary>
    /// Distance in metres from each point to the nearest line that is drawn inside the land: the shore of a lake, or a border between countries that
    /// aren't playable. Negative in lakes.
    /// </summary>
    readonly float[] toInnerLine;

    public DistanceFields(MapFile map)
    {
        step = MinStep * Quality.Current.TextureReduction;
        width = (int)(Size.X / step);
        height = (int)(Size.Y / step);
        var home = map.Areas.SelectMany(a => a.Outlines).ToList();
        var shores = map.Lakes.Select(lake => lake.Append(lake[0]).ToArray());
        var foreignBorders = map.Borders.Where(b => !b.TouchesHome && !b.IsCoast).Select(b => b.Points);
        (float[] Field, Action Make)[] fields =
        [
            CreateField(map.Borders.Where(b => b.TouchesHome).Select(b => b.Points), .7f),
            CreateField(map.Borders.Where(b => b.IsHomeOutline).Select(b => b.Points), 1.5f, home),
            CreateField(map.Borders.Where(b => b.IsCoast).Select(b => b.Points), 1.5f, [.. home, .. map.Foreign.SelectMany(f => f)]),
            CreateField([.. shores, .. foreignBorders], .5f, map.Lakes),
        ];
        Parallel.ForEach(fields, field => field.Make());
        toBorder = fields[0].Field;
        toOutline = fields[1].Field;
        toCoast = fields[2].Field;
        toInnerLine = fields[3].Field;
    }

    /// <summary>Returns the distance to the nearest border of a playable area.</summary>
    public float ToBorder(Vector2 p) => At(toBorder, p);

    /// <summary>Returns the distance to the edge of the playable land; negative inside.</summary>
    public float ToOutline(Vector2 p) => At(toOutline, p);

    /// <summary>Returns the distance to the nearest coast; negative on land.</summary>
    public float ToCoast(Vector2 p) => At(toCoast, p);

    /// <summary>
    /// Returns the distance to the nearest line that is drawn inside the land: the shore of a lake, or a border between countries that aren't
    /// playable. In lakes, it is negative.
    /// </summary>
    public float ToInnerLine(Vector2 p) => At(toInnerLine, p);

    /// <summary>
    /// Returns a texture with distances: to the borders of playable areas (red), to the edge of the playable land (green), to coasts (blue), and to
    /// lakes and the borders of other countries (alpha).
    /// </summary>
    public Texture ToTexture()
    {
        var points = new Half[width * height * 4];
        Parallel.For(0, height, y =>
        {
            for (var i = y * width; i < (y + 1) * width; i++)
            {
                points[i * 4] = (Half)toBorder[i];
                points[i * 4 + 1] = (Half)toOutline[i];
                points[i * 4 + 2] = (Half)toCoast[i];
                points[i * 4 + 3] = (Half)toInnerLine[i];
            }
        });
        return Texture.From(points, width, height, TextureKind.HalfFloats, TextureUse.Smooth);
    }

    float At(float[] field, Vector2 p)
    {
        var x = Math.Clamp((int)((p.X / Size.X + .5f) * width), 0, width - 1);
        var y = Math.Clamp((int)((p.Y / Size.Y + .5f) * height), 0, height - 1);
        return field[y * width + x];
    }

    Vector2 PointAt(float x, float y) => new((x + .5f) * step - Size.X / 2, (y + .5f) * step - Size.Y / 2);

    /// <summary>Creates an empty distance field, and returns it with the action that fills it with the distances to "lines".</summary>
    /// <param name="reach">Distance in metres up to which the field is exact. Larger distances are stored as this value.</param>
    /// <param name="inside">Closed outlines inside which distances are negative.</param>
    (float[], Action) CreateField(IEnumerable<Vector2[]> lines, float reach, IReadOnlyList<Vector2[]>? inside = null)
    {
        var field = new float[width * height];
        return (field, Make);

        void Make()
        {
            FillDistances(field, [.. lines.SelectMany(l => l.Skip(1).Zip(l, (b, a) => (a, b)))], reach);
            if (inside is not null) NegateInside(field, [.. inside.SelectMany(r => r.Select((p, i) => (p, r[(i + 1) % r.Length])))]);
        }
    }

    /// <summary>
    /// Fills a field with the distance of each point to the nearest line, or with "reach" if no line is that near. For speed, each tile of the field
    /// only checks the lines near it.
    /// </summary>
    void FillDistances(float[] field, (Vector2 A, Vector2 B)[] lines, float reach)
    {
        var half = Tile * step * .71f;
        Parallel.For(0, (height + Tile - 1) / Tile, row =>
        {
            var far = new float[lines.Length];
            var near = new List<(Vector2 A, Vector2 B)>();
            for (var left = 0; left < width; left += Tile)
            {
                var middle = PointAt(left + Tile / 2f, row * Tile + Tile / 2f);
                var nearest = reach + half;
                for (var i = 0; i < lines.Length; i++)
                {
                    far[i] = MathF.Sqrt(SquaredDistance(middle, lines[i]));
                    nearest = MathF.Min(nearest, far[i]);
                }
                near.Clear();
                for (var i = 0; i < lines.Length; i++)
                    if (far[i] <= nearest + half * 2) near.Add(lines[i]);
                for (var y = row * Tile; y < Math.Min(height, (row + 1) * Tile); y++)
                    for (var x = left; x < Math.Min(width, left + Tile); x++)
                    {
                        var p = PointAt(x, y);
                        var least = reach * reach;
                        foreach (var line in near) least = MathF.Min(least, SquaredDistance(p, line));
                        field[y * width + x] = MathF.Sqrt(least);
                    }
            }
        });
    }

    static float SquaredDistance(Vector2 p, (Vector2 A, Vector2 B) line)
    {
        Vector2 along = line.B - line.A, from = p - line.A;
        var fraction = Math.Clamp(Vector2.Dot(from, along) / MathF.Max(along.LengthSquared(), 1e-12f), 0, 1);
        return (from - along * fraction).LengthSquared();
    }

    /// <summary>Makes the distances inside closed outlines negative.</summary>
    void NegateInside(float[] field, (Vector2 A, Vector2 B)[] edges) => Parallel.For(0, height, y =>
    {
        var row = PointAt(0, y).Y;
        var turns = new int[width + 1];
        foreach (var (a, b) in edges)
        {
            if (a.Y <= row == b.Y <= row) continue;
            var x = a.X + (row - a.Y) / (b.Y - a.Y) * (b.X - a.X);
            turns[Math.Clamp((int)MathF.Ceiling((x + Size.X / 2) / step - .5f), 0, width)] += a.Y < b.Y ? 1 : -1;
        }
        var depth = 0;
        for (var x = 0; x < width; x++)
        {
            depth += turns[x];
            if (depth != 0) field[y * width + x] *= -1;
        }
    });
}
