namespace Vexillora.Shared;

/// <summary>Limits of clans, the gems that their members earn each week, and the stars that unlock the parts of a coat of arms.</summary>
public static class ClanRules
{
    public const int MaxMembers = 40;

    /// <summary>Number of members whose season points are added up to the clan's points: those with the most points.</summary>
    public const int MembersCounted = 30;

    public const int MinNameLength = 4, MaxNameLength = 24, MaxIntroLength = 200;

    /// <summary>
    /// Gems that members get for their clan's place in the week's ranking list. A row also applies to the places between the previous row's and its
    /// own.
    /// </summary>
    public static readonly (int Place, int Emerald, int Sapphire, int Ruby)[] Places =
        [(1, 15, 5, 3), (3, 14, 5, 3), (10, 13, 5, 3), (20, 12, 4, 3), (30, 11, 4, 3), (40, 10, 4, 2), (50, 9, 3, 2), (100, 8, 3, 2)];

    /// <summary>
    /// For each number of stars (0 to 7) that a clan can get in a week: the gold that it must earn, and the gems that its members get. The hundred
    /// clans with the most gold get the gems in <see cref="Places"/> instead.
    /// </summary>
    public static readonly (int Gold, int Emerald, int Sapphire, int Ruby)[] Stars =
    [
        (0, 0, 0, 0), (200_000, 1, 1, 1), (400_000, 2, 1, 1), (600_000, 3, 1, 1),
        (800_000, 4, 2, 1), (1_200_000, 5, 2, 1), (1_600_000, 6, 2, 2), (2_400_000, 7, 3, 2),
    ];

    /// <summary>Number of emblems for a coat of arms. One choice is to have none.</summary>
    public const int Emblems = 24;

    /// <summary>Number of stars that a clan needs for each colour and pattern of its coat of arms, and for each colour of the emblem.</summary>
    public static readonly int[] StarsForColors = [0, 0, 0, 1, 4, 7], StarsForPatterns = [0, 0, 2, 3, 5, 6], StarsForEmblemColors = [0, 0, 1, 4, 7];

    /// <summary>Returns how many stars a clan gets for the gold that its members have earned in a week.</summary>
    public static int StarsOf(int gold) => Math.Max(0, Array.FindLastIndex(Stars, star => star.Gold <= gold));
}
