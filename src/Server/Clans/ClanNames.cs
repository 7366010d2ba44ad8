using System.Globalization;
using Vexillora.Server.Players;

namespace Vexillora.Server.Clans;

/// <summary>
/// Rules for the names, introductions and shields (coats of arms) of clans. Checks of texts return an error code, or "" if the text is valid.
/// </summary>
static class ClanNames
{
    const int MinLength = 4, MaxLength = 24, MaxIntroLength = 200;

    /// <summary>Characters that a name can contain beside letters and digits.</summary>
    const string Separators = " -'’.&!";

    /// <summary>Replaces curly apostrophes with straight ones, because they look the same, and players type only one kind.</summary>
    public static string StraightenApostrophes(string name) => name.Replace('’', '\'');

    /// <summary>Checks a name for a clan. Returns an error code, or "" if the name is allowed.</summary>
    public static string Check(string name)
    {
        if (name.Length is < MinLength or > MaxLength) return "name_character_limit_violation";
        var words = string.Join(' ', name.Split([.. Separators], StringSplitOptions.RemoveEmptyEntries));
        var hasOddSpaces = name != name.Trim() || name.Contains("  ");
        if (hasOddSpaces || words == "" || !PlayerNames.IsLegible(words)) return "invalid_character";
        return PlayerNames.IsReserved(words) || !PlayerNames.IsDecent(words) ? "invalid_character" : "";
    }

    /// <summary>Checks the text in which a clan introduces itself. Returns an error code, or "" if the text is allowed.</summary>
    public static string CheckIntro(string intro)
    {
        if (intro.Length > MaxIntroLength) return "too_long";
        return PlayerNames.IsDecent(intro) ? "" : "invalid_character";
    }

    /// <summary>
    /// Number of stars that a clan needs for each colour of its shield (coat of arms). It gets stars for earned gold; see
    /// <see cref="ClanWeeks.StarsOf"/>.
    /// </summary>
    static readonly int[] Colors = [0, 0, 0, 1, 4, 7];

    /// <summary>
    /// Number of stars that a clan needs for each pattern of its shield (coat of arms). It gets stars for earned gold; see
    /// <see cref="ClanWeeks.StarsOf"/>.
    /// </summary>
    static readonly int[] Patterns = [0, 0, 2, 3, 5, 6];

    /// <summary>
    /// Number of stars that a clan needs for each colour of the emblem on its shield (coat of arms). It gets stars for earned gold; see
    /// <see cref="ClanWeeks.StarsOf"/>.
    /// </summary>
    static readonly int[] EmblemColors = [0, 0, 1, 4, 7];

    /// <summary>Upper limit (exclusive) for the number of the emblem on a clan's shield (coat of arms).</summary>
    const int Emblems = 24;

    /// <summary>Whether a clan has enough stars for all parts of a shield (coat of arms).</summary>
    /// <param name="shield">
    /// 0 for the plain shield, or 13 digits: two for each of its two colours, two for the pattern, three for the emblem, two for the emblem's colour,
    /// and two for the frame.
    /// </param>
    /// <param name="stars">Number of the clan's stars, which it gets for earned gold; see <see cref="ClanWeeks.StarsOf"/>.</param>
    public static bool CanHaveShield(long shield, int stars)
    {
        var digits = shield.ToString("D13", CultureInfo.InvariantCulture);
        if (shield == 0) return true;
        if (shield < 0 || digits.Length != 13) return false;
        var hasBackground = Has(Colors, 0, 2) && Has(Colors, 2, 2) && Has(Patterns, 4, 2);
        var hasEmblem = Number(6, 3) < Emblems && Has(EmblemColors, 9, 2);
        return hasBackground && hasEmblem && Number(11, 2) <= stars;

        int Number(int at, int length) => int.Parse(digits.AsSpan(at, length), CultureInfo.InvariantCulture);
        bool Has(int[] needed, int at, int length)
        {
            var part = Number(at, length);
            return part < needed.Length && needed[part] <= stars;
        }
    }
}
