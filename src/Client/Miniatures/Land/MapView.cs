using System.Numerics;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>How the player looks at the table: from the south, steeply down, without perspective.</summary>
static class MapView
{
    const float Tilt = 56 * MathF.PI / 180;

    /// <summary>Points from the table to the player.</summary>
    public static readonly Vector3 ToPlayer = new(0, MathF.Sin(Tilt), MathF.Cos(Tilt));

    /// <summary>Points up in the picture.</summary>
    public static readonly Vector3 Up = new(0, MathF.Cos(Tilt), -MathF.Sin(Tilt));

    /// <summary>The middle of the picture.</summary>
    public static readonly Vector3 Middle = new(0, .12f, 0);

    /// <summary>Map files hold the land as the player sees it; this undoes the foreshortening of the tilted view.</summary>
    public static readonly float DepthStretch = 1 / MathF.Sin(Tilt);

    /// <summary>Turns something upright so that it faces the player squarely.</summary>
    public static readonly Quaternion Facing = Quaternion.CreateFromAxisAngle(Vector3.UnitX, -Tilt);

    /// <summary>In a match the players' panels cover the lower edge of the window, so the map is seen a little higher.</summary>
    public static readonly Vector3 MiddleInMatch = Middle + new Vector3(0, 0, .76f);

    /// <summary>Half the height of the table's middle part, as the player sees it; and while he chooses, a little nearer.</summary>
    public const float HalfHeight = 4.6f, HalfHeightNear = 4.4f;

    /// <summary>Half the width of what lies on the table; beyond it is bare wood.</summary>
    public const float HalfWidth = HalfHeight * 16 / 9;

    /// <summary>
    /// Where a match looks at a map, and how high it must see at least: from the top of the highest castle that can be built
    /// down to the last land above the players' panels. In narrow windows the strip of rounds lies over the upper edge.
    /// </summary>
    public static (Vector3 Middle, float HalfHeight) InMatch(MapFile map, bool isNarrow)
    {
        const float castle = 1.35f, margin = .05f, abovePanels = .72f;
        var belowStrip = isNarrow ? .85f : 1;
        float Seen(Vector2 place) => place.Y / DepthStretch;
        var land = map.Areas.SelectMany(area => area.Outlines).SelectMany(outline => outline).Select(Seen).ToList();
        var (top, low) = (MathF.Min(land.Min(), map.Areas.Min(area => Seen(area.Anchor)) - castle * map.PieceSize - margin), land.Max());
        var half = MathF.Max((low - top) / (belowStrip + abovePanels), HalfHeightNear);
        var usual = -Vector3.Dot(MiddleInMatch, Up);
        var middle = MathF.Min(MathF.Max(usual, low - abovePanels * half), MathF.Max(top + belowStrip * half, low - abovePanels * half));
        return (MiddleInMatch + new Vector3(0, 0, (middle - usual) * DepthStretch), half);
    }

    /// <summary>How large a picture must lie on the table to fill the view.</summary>
    public static (float Width, float Depth) Cover(int width, int height)
    {
        var scale = MathF.Max(HalfWidth * 2 / width, HalfHeight * 2 / height);
        return (width * scale, height * scale * DepthStretch);
    }
}
