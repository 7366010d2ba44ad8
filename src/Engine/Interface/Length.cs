namespace Vexillora.Engine;

/// <summary>
/// A width or height: a number of layout units, the size of the content ("fit"), or a weight that divides the remaining room ("*", "2*").
/// </summary>
/// <param name="Units">Number of layout units; -1 for all other lengths.</param>
/// <param name="Weight">Weight for the remaining room, such as 2 for "2*"; 0 for all other lengths.</param>
public readonly record struct Length(float Units, float Weight)
{
    /// <summary>The size of the content.</summary>
    public static readonly Length Fit = new(-1, 0);

    /// <summary>The remaining room, shared equally with other elements of this length.</summary>
    public static readonly Length Rest = new(-1, 1);

    public bool IsFixed => Weight == 0 && Units >= 0;

    public static implicit operator Length(float units) => new(units, 0);

    public static Length Parse(string s) => s switch
    {
        "" or "fit" => Fit,
        "*" => Rest,
        _ when s.EndsWith('*') => new(-1, Theme.Number(s[..^1])),
        _ => new(Theme.Number(s), 0),
    };
}

public readonly record struct Sides(float Left, float Top, float Right, float Bottom)
{
    public static Sides operator +(Sides a, Sides b) => new(a.Left + b.Left, a.Top + b.Top, a.Right + b.Right, a.Bottom + b.Bottom);

    public static Sides Parse(string s) => s.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Theme.Number).ToArray() switch
    {
        [] => default,
        [var all] => new(all, all, all, all),
        [var x, var y] => new(x, y, x, y),
        [var l, var t, var r, var b] => new(l, t, r, b),
        _ => throw new FormatException($"'{s}' must be 1, 2 or 4 numbers"),
    };
}

/// <summary>
/// How an element arranges its children: overlapping (stack), side by side (row), one below the other (column), or in rows and columns (grid).
/// </summary>
public enum Flow { Stack, Row, Column, Grid }
