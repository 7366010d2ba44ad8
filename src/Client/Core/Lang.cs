using System.Globalization;

namespace Vexillora.Client.Core;

/// <summary>All texts of the user interface, by key and language.</summary>
public static class Lang
{
    static string current = "";

    /// <summary>Id of the current language; empty until the client has chosen one. Setting it also translates the open screens.</summary>
    public static string langId
    {
        get => current;
        set
        {
            if (current == value) return;
            current = value;
            Retranslate();
        }
    }

    /// <summary>Ids of all languages. The server identifies a language by its index in this list.</summary>
    public static readonly string[] langIds = Languages.Ids;

    /// <summary>
    /// Language ids for the two-letter codes of the system's language. Dutch players get German, because there is no Dutch translation.
    /// </summary>
    static readonly Dictionary<string, string> systemLanguages = new()
    {
        ["hu"] = "hu",
        ["ro"] = "ro",
        ["bg"] = "bg",
        ["ru"] = "ru",
        ["cs"] = "cz",
        ["de"] = "de",
        ["nl"] = "de",
        ["sr"] = "rs",
        ["hr"] = "rs",
        ["bs"] = "rs",
        ["sh"] = "rs",
        ["sl"] = "si",
        ["fr"] = "fr",
        ["pl"] = "pl",
        ["tr"] = "tr",
        ["pt"] = "br",
        ["es"] = "es",
    };

    /// <summary>Culture that formats dates in the current language.</summary>
    public static CultureInfo Culture => CultureInfo.GetCultureInfo(langId switch
    {
        "" or "xe" or "xa" or "us" => "en-US",
        "cz" => "cs",
        "rs" => "sr-Latn",
        "si" => "sl",
        "br" => "pt-BR",
        "xs" => "es",
        "ar" => "es-AR",
        var id => id,
    });

    /// <summary>All texts, by language id and then by key.</summary>
    static Dictionary<string, Dictionary<string, string>> tables = [];

    /// <summary>Path of the JSON file with the texts of all languages. The build creates it from the text files.</summary>
    public static string TextsPath { get; set; } = Path.Combine(AppContext.BaseDirectory, "Assets", "lang.json");

    /// <summary>Two-letter code of the system's language.</summary>
    public static string DeviceLanguage { get; set; } = CultureInfo.CurrentUICulture.TwoLetterISOLanguageName;

    /// <summary>Loads all texts from <see cref="TextsPath"/>.</summary>
    public static void Import()
    {
        tables = langIds.Skip(1).ToDictionary(id => id, _ => new Dictionary<string, string>());
        tables["xa"] = tables["xe"];
        try
        {
            var root = JsonValue.Parse(File.ReadAllText(TextsPath))["root"];
            foreach (var id in langIds.Skip(1))
                foreach (var (key, text) in root[id].Members) tables[id][key] = text.Text;
            Retranslate();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or System.Text.Json.JsonException)
        {
            Log.Error($"The texts in {TextsPath} can't be read.", e);
            Main.AlertDraw("Exception", "Lang file exception", true, false, "");
        }
    }

    static void Retranslate()
    {
        if (tables.Count == 0) return;
        foreach (var text in World.Current.All<Text>().ToArray()) text.Retranslate();
    }

    /// <summary>Returns the text in the current language, or "missing: " and the key if there is none.</summary>
    public static string Get(string key)
    {
        if (!tables.TryGetValue(langId, out var table)) return "missing: " + langId;
        if (!table.TryGetValue(key, out var text)) return "missing: " + key;
        return text.Contains('{') ? text.ChooseBySex(Main.myData["sex"] == 2) : text;
    }

    /// <summary>Returns the text in the current language, with each placeholder, such as %name, replaced by the value for its name.</summary>
    public static string Get(string key, IEnumerable<KeyValuePair<string, string>> values) =>
        values.Aggregate(Get(key), (text, value) => text.With("%" + value.Key, value.Value));

    /// <summary>Returns the text in the given language exactly as it is written in the text file, or null if there is none.</summary>
    public static string? Get(string key, string langId) =>
        langIds.Contains(langId) && tables.TryGetValue(langId, out var table) ? table.GetValueOrDefault(key) : null;

    /// <summary>
    /// Whether the text contains the text that the player searches for, ignoring case. The Turkish letters I with and without a dot count as
    /// the same.
    /// </summary>
    public static bool ContainsText(this string text, string typed) => Languages.ToComparable(text).Contains(Languages.ToComparable(typed));

    /// <summary>Returns the id of the language with this index in <see cref="langIds"/>, or an empty text if there is none.</summary>
    public static string GetLangIdString(int id) => (uint)id < (uint)langIds.Length ? langIds[id] : "";

    /// <summary>Returns a language's index in <see cref="langIds"/>, or 0 for an unknown id. By default, the language is the current one.</summary>
    public static int GetLangIdIndex(string? id = null) => Math.Max(0, Array.IndexOf(langIds, id ?? langId));

    public static int GetSystemLanguageIndex()
    {
        Main.TraceLog("The device speaks: " + DeviceLanguage);
        return GetLangIdIndex(systemLanguages.GetValueOrDefault(DeviceLanguage, "xe"));
    }
}
