using System.Globalization;
using Vexillora.Server.Players;

namespace Vexillora.Server.Clans;

/// <summary>What clans may call themselves, say of themselves, and bear on their shield. Each check gives the client's word for what is wrong.</summary>
static class ClanNames
{
    const int Shortest = 4, Longest = 24, LongestIntro = 200;

    /// <summary>Signs that stand between the letters of a name.</summary>
    const string Between = " -'’.&!";

    /// <summary>Nobody sees which apostrophe it is, and nobody types both.</summary>
    public static string Straight(string name) => name.Replace('’', '\'');

    public static string Check(string name)
    {
        if (name.Length is < Shortest or > Longest) return "name_character_limit_violation";
        var words = string.Join(' ', name.Split([.. Between], StringSplitOptions.RemoveEmptyEntries));
        return name != name.Trim() || name.Contains("  ") || words == "" || !PlayerNames.IsLegible(words) || PlayerNames.IsReserved(words) || !PlayerNames.IsDecent(words)
            ? "invalid_character"
            : "";
    }

    public static string CheckIntro(string intro) =>
        intro.Length > LongestIntro ? "too_long" : !PlayerNames.IsDecent(intro) ? "invalid_character" : "";

    /// <summary>The clan's stars that a colour or a pattern of the shield needs, by its number. Emblems are free.</summary>
    static readonly int[] Colors = [0, 0, 0, 1, 4, 7], Patterns = [0, 0, 2, 3, 5, 6], Metals = [0, 0, 1, 4, 7];

    const int Emblems = 24;

    /// <summary>13 digits: two colours, pattern, emblem (three), its metal, and the frame, which the clan's stars decide. 0 is the plain shield.</summary>
    public static bool MayBear(long shield, int stars)
    {
        var digits = shield.ToString("D13", CultureInfo.InvariantCulture);
        return shield == 0 || shield > 0 && digits.Length == 13 && Has(Colors, 0, 2) && Has(Colors, 2, 2) && Has(Patterns, 4, 2) && Number(6, 3) < Emblems && Has(Metals, 9, 2) && Number(11, 2) <= stars;

        int Number(int at, int length) => int.Parse(digits.AsSpan(at, length), CultureInfo.InvariantCulture);
        bool Has(int[] needed, int at, int length) => Number(at, length) is var part && part < needed.Length && needed[part] <= stars;
    }
}
