using System.Globalization;
using Vexillora.Client.Core.Paintings;

namespace Vexillora.Client.Economy;

/// <summary>
/// Panel in the shape of a shield that describes one of today's matches: its season points, kind and result. Layout template "pointshield".
/// </summary>
public sealed class PointShield : Component
{
    /// <summary>Number that stands for unknown points. The shield is then empty.</summary>
    public const int UnknownPoints = -1;

    /// <summary>Season points from which DrawPoints shows a silver icon instead of a bronze one. From twice as many on, it is golden.</summary>
    const int PointsForSilver = 50;

    /// <summary>Names of colours and icons for matches with few, more and many points.</summary>
    static readonly string[] metals = ["bronze", "silver", "gold"];

    /// <summary>Season points that the player won in the match.</summary>
    public int points;

    /// <summary>Result of the match: 0 to 2 stars, -1 for a skull (a bad result), or -2 if the player left early.</summary>
    public int score;

    /// <summary>Type of the match, as a number of Main.GAMETYPES.</summary>
    public int gameType = (int)Main.GAMETYPES.COMP_SHORT_NORMAL;

    /// <summary>Position among the seven matches that count today, from 1 to 7; 0 for a later match that could replace one of them.</summary>
    public int index;

    /// <summary>Whether a match of this type was played among friends.</summary>
    public static bool IsFriendly(int gameType) => Main.real_friendly_types.Contains((Main.GAMETYPES)gameType);

    /// <summary>Shows a match on this shield-shaped panel.</summary>
    /// <param name="points">Season points that the player won in the match.</param>
    /// <param name="gameType">Type of the match, as a number of <see cref="Main.GAMETYPES"/>.</param>
    /// <param name="index">
    /// Position among the seven matches that count today, from 1 to 7; 0 for a later match that could replace one of them.
    /// </param>
    /// <param name="score">Result of the match: 0 to 2 stars, or -1 for a skull (a bad result). With any other number, no result is shown.</param>
    public void Draw(int points, int gameType, int index, int score)
    {
        this.points = points;
        this.gameType = gameType;
        this.index = index;
        this.score = score;
        var metal = score switch
        {
            2 => "gold",
            1 => "silver",
            0 or -1 => "bronze",
            _ => "",
        };
        var colour = metal == "" ? "gray" : metal;
        Draw(IsFriendly(gameType) ? "green" : colour, metal);
        Node.Show("Friends", IsFriendly(gameType));
        if (metal != "") Node.Need<StarsForBox>("Score").DrawStars(score);
    }

    /// <summary>Shows a match on this shield-shaped panel, without its result. The colour depends on the season points.</summary>
    /// <param name="points">Season points that the player won in the match, or <see cref="UnknownPoints"/> for an empty shield.</param>
    /// <param name="gameType">Type of the match, as a number of <see cref="Main.GAMETYPES"/>.</param>
    public void DrawPoints(int points, int gameType)
    {
        (this.points, this.gameType) = (points, gameType);
        var tier = Array.FindLastIndex(CoopUtil.daily_season_history, from => points >= from);
        var colour = points == UnknownPoints ? "gray" : metals[Math.Min(2, tier)];
        Draw(colour, metals[Math.Clamp(points / PointsForSilver, 0, 2)]);
        Node.Show("Game types", points != UnknownPoints);
    }

    /// <summary>
    /// Draws the shield in the given colour, and the icon for the type of match in the given metal ("bronze", "silver" or "gold"; empty for a plain
    /// icon).
    /// </summary>
    void Draw(string colour, string metal)
    {
        var rule = (gameType / 10) switch
        {
            1 => "coop",
            2 => "long",
            4 => "duel",
            _ => "short",
        };
        Node.SetText("Label", points == UnknownPoints ? "" : points.ToString(CultureInfo.InvariantCulture));
        Node.Need<Art>("Bg").Data = colour;
        Node.Need<Icon>("Type").IconName = metal == "" ? "rules/" + rule : $"results/{rule}_{metal}";
        Node.Need<StarsForBox>("Score").HideAll();
        HideHighlight();
    }

    public void ShowHighlight() => Node.Show("Highlight", true);
    public void HideHighlight() => Node.Show("Highlight", false);
}

/// <summary>
/// Draws the background of a <see cref="PointShield"/>, the shield-shaped panel that describes a match. Its colour tells how good the match was, or
/// that it was played among friends.
/// </summary>
[LayoutExtension]
static class PointShieldPainting
{
    static readonly Dictionary<string, string> colours = new()
    {
        ["gray"] = "common",
        ["bronze"] = "bronze",
        ["silver"] = "silver",
        ["gold"] = "goldtier",
        ["green"] = "success",
    };

    static void Register() => Sketch.Register("pointshield", 112, 134, (s, result) =>
    {
        var colour = colours.GetValueOrDefault(result, "common");
        s.Fill("wood.lo", Shield(0), 3);
        s.Fill(colour, Shield(6), 2);
        s.FillPlain(colour + "+22", Shield(13));
        s.FillPlain(colour, Shield(16));
    });

    static Action<SkiaSharp.SKPathBuilder> Shield(float inset) => path =>
    {
        var (left, right, top, foot) = (4 + inset, 108 - inset, 4 + inset, 131 - inset * 1.15f);
        path.MoveTo(left, top);
        path.LineTo(right, top);
        path.LineTo(right, 66);
        path.CubicTo(right, 96, 80, 118, 56, foot);
        path.CubicTo(32, 118, left, 96, left, 66);
        path.Close();
    };
}
