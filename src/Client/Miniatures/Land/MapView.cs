using System.Numerics;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>Camera settings for maps. A map lies on a table, and the camera looks down on it steeply from the south, without perspective.</summary>
static class MapView
{
    /// <summary>Angle at which the camera looks down on the map, in radians.</summary>
    const float Tilt = 56 * MathF.PI / 180;

    /// <summary>Direction from the map to the camera.</summary>
    public static readonly Vector3 ToPlayer = new(0, MathF.Sin(Tilt), MathF.Cos(Tilt));

    /// <summary>Direction that is up on the screen.</summary>
    public static readonly Vector3 Up = new(0, MathF.Cos(Tilt), -MathF.Sin(Tilt));

    /// <summary>Point that the camera shows in the middle of the screen: the middle of the map, at half the height of its raised land.</summary>
    public static readonly Vector3 Middle = new(0, .12f, 0);

    /// <summary>Factor by which maps are stretched from north to south, because they look flattened from the tilted camera.</summary>
    public static readonly float DepthStretch = 1 / MathF.Sin(Tilt);

    /// <summary>Rotation that makes an upright object face the camera.</summary>
    public static readonly Quaternion Facing = Quaternion.CreateFromAxisAngle(Vector3.UnitX, -Tilt);

    /// <summary>
    /// Point that the camera shows in the middle of the screen during a match. It lies south of <see cref="Middle"/>, because the players' panels
    /// cover the lower edge.
    /// </summary>
    public static readonly Vector3 MiddleInMatch = Middle + new Vector3(0, 0, .76f);

    /// <summary>
    /// Half the height of the camera's view of a map, in metres: usually (HalfHeight), and closer during the local player's turn (HalfHeightNear).
    /// Large maps need more.
    /// </summary>
    public const float HalfHeight = 4.6f, HalfHeightNear = 4.4f;

    /// <summary>Half the width of the map, in metres. Beyond it, the camera sees the wooden table on which the map lies.</summary>
    public const float HalfWidth = HalfHeight * 16 / 9;

    /// <summary>
    /// Returns the point at which the camera looks in a match, and half the height that it must show so that all land and castles are visible.
    /// </summary>
    /// <param name="isNarrow">Whether the window is so narrow that the list of rounds covers its upper edge.</param>
    public static (Vector3 Middle, float HalfHeight) InMatch(MapFile map, bool isNarrow)
    {
        const float castleHeight = 1.35f, margin = .05f;
        // Free fractions of the view's lower and upper half. The players' panels cover the lower edge; in narrow windows, the list of rounds covers the upper one.
        const float lowerPart = .72f;
        var upperPart = isNarrow ? .85f : 1;
        float ScreenY(Vector2 place) => place.Y / DepthStretch;
        var land = map.Areas.SelectMany(area => area.Outlines).SelectMany(outline => outline).Select(ScreenY).ToList();
        var top = MathF.Min(land.Min(), map.Areas.Min(area => ScreenY(area.Anchor)) - castleHeight * map.PieceSize - margin);
        var low = land.Max();
        var half = MathF.Max((low - top) / (upperPart + lowerPart), HalfHeightNear);
        var usual = -Vector3.Dot(MiddleInMatch, Up);
        var middle = MathF.Min(MathF.Max(usual, low - lowerPart * half), MathF.Max(top + upperPart * half, low - lowerPart * half));
        return (MiddleInMatch + new Vector3(0, 0, (middle - usual) * DepthStretch), half);
    }

    /// <summary>
    /// Returns the size in metres at which an image fills the camera's view if it lies flat below the map. "width" and "height" are the image's size
    /// in pixels.
    /// </summary>
    public static (float Width, float Depth) Cover(int width, int height)
    {
        var scale = MathF.Max(HalfWidth * 2 / width, HalfHeight * 2 / height);
        return (width * scale, height * scale * DepthStretch);
    }
}
