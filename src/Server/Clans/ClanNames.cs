using System.Globalization;
using Vexillora.Server.Players;

namespace Vexillora.Server.Clans;

/// <summary>
/// Rules for the names, introductions and shields (coats of arms) of clans. Checks of texts return an error code, or "" if the text is valid.
/// </summary>
static class ClanNames
{
    /// <summary>Characters that a name can contain beside letters and digits.</summary>
    const string Separators = " -'’.&!";

    /// <summary>Replaces curly apostrophes with straight ones, because they look the same, and players type only one kind.</summary>
    public static string StraightenApostrophes(string name) => name.Replace('’', '\'');

    /// <summary>Checks a name for a clan. Returns an error code, or "" if the name is allowed.</summary>
    public static string Check(string name)
    {
        if (name.Length is < ClanRules.MinNameLength or > ClanRules.MaxNameLength) return "name_character_limit_violation";
        var words = string.Join(' ', name.Split([.. Separators], StringSplitOptions.RemoveEmptyEntries));
        var hasOddSpaces = name != name.Trim() || name.Contains("  ");
        if (hasOddSpaces || words == "" || !PlayerNames.IsLegible(words)) return "invalid_character";
        return PlayerNames.IsReserved(words) || !PlayerNames.IsDecent(words) ? "invalid_character" : "";
    }

    /// <summary>Checks the text in which a clan introduces itself. Returns an error code, or "" if the text is allowed.</summary>
    public static string CheckIntro(string intro)
    {
        if (intro.Length > ClanRules.MaxIntroLength) return "too_long";
        return PlayerNames.IsDecent(intro) ? "" : "invalid_character";
    }

    /// <summary>Whether a clan has enough stars for all parts of a shield (coat of arms).</summary>
    /// <param name="shield">
    /// 0 for the plain shield, or 13 digits: two for each of its two colours, two for the pattern, three for the emblem, two for the emblem's colour,
    /// and two for the frame.
    /// </param>
    /// <param name="stars">Number of the clan's stars, which it gets for earned gold; see <see cref="ClanRules.StarsOf"/>.</param>
    public static bool CanHaveShield(long shield, int stars)
    {
        var digits = shield.ToString("D13", CultureInfo.InvariantCulture);
        if (shield == 0) return true;
        if (shield < 0 || digits.Length != 13) return false;
        var hasBackground = Has(ClanRules.StarsForColors, 0, 2) && Has(ClanRules.StarsForColors, 2, 2) && Has(ClanRules.StarsForPatterns, 4, 2);
        var hasEmblem = Number(6, 3) < ClanRules.Emblems && Has(ClanRules.StarsForEmblemColors, 9, 2);
        return hasBackground && hasEmblem && Number(11, 2) <= stars;

        int Number(int at, int length) => int.Parse(digits.AsSpan(at, length), CultureInfo.InvariantCulture);
        bool Has(int[] needed, int at, int length)
        {
            var part = Number(at, length);
            return part < needed.Length && needed[part] <= stars;
        }
    }
}
