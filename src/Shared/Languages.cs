namespace Vexillora.Shared;

/// <summary>The languages of the game. Each has a number, which is its index in <see cref="Ids"/>; 0 stands for no language.</summary>
public static class Languages
{
    public static readonly string[] Ids =
        ["", "xe", "hu", "ro", "xs", "bg", "ru", "cz", "de", "rs", "si", "fr", "pl", "tr", "br", "ar", "es", "us"];

    /// <summary>
    /// Id of each language's map, such as "HU" (Hungary) for Hungarian. The two international languages have the map of the world, "WD".
    /// </summary>
    public static readonly string[] Maps = [.. Ids.Select(id => id switch { "" => "", "xe" or "xs" => "WD", _ => id.ToUpperInvariant() })];

    /// <summary>Converts a text to lower case for comparisons. The Turkish letters İ and ı become a normal i.</summary>
    public static string ToComparable(string text) => text.Replace('İ', 'i').Replace('ı', 'i').ToLowerInvariant();

    public static bool Exists(int language) => language > 0 && language < Ids.Length;
}
