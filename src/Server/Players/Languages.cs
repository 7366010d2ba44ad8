namespace Vexillora.Server.Players;

/// <summary>The languages by number; 0 is none.</summary>
static class Languages
{
    public static readonly string[] Ids =
        ["", "xe", "hu", "ro", "xs", "bg", "ru", "cz", "de", "rs", "si", "fr", "pl", "tr", "br", "ar", "es", "us"];

    /// <summary>The map that a language's players fight for at home. The two international ones share the world.</summary>
    public static readonly string[] Maps = [.. Ids.Select(id => id switch { "" => "", "xe" or "xs" => "WD", _ => id.ToUpperInvariant() })];

    /// <summary>A text as one looks for something in it: small letters, and the Turkish I with a dot is the one without.</summary>
    public static string Plain(string text) => text.Replace('İ', 'i').Replace('ı', 'i').ToLowerInvariant();

    public static bool Exists(int language) => language > 0 && language < Ids.Length;
}
