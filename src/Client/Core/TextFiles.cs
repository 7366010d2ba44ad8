namespace Vexillora.Client.Core;

/// <summary>Reads the game's texts from one file per language, with a "key = text" on each line. Texts missing in a language are taken from English.</summary>
public sealed class TextFiles
{
    /// <summary>Id of the English texts, which replace missing translations.</summary>
    public const string Base = "xe";

    static readonly Dictionary<string, string> Nothing = [];

    readonly Dictionary<string, Dictionary<string, string>> languages = [];

    /// <summary>
    /// Reads all text files in a folder. Their names are the language ids, such as "de.txt". Throws a <see cref="FormatException"/> that names
    /// the faulty file and line.
    /// </summary>
    public TextFiles(string folder)
    {
        var english = languages[Base] = ReadFile(Path.Combine(folder, Base + ".txt"), _ => true);
        foreach (var file in Directory.GetFiles(folder, "*.txt"))
        {
            var language = Path.GetFileNameWithoutExtension(file);
            if (language != Base) languages[language] = ReadFile(file, english.ContainsKey);
        }
    }

    /// <summary>Returns all texts in this language, by key. Texts without a translation are in English.</summary>
    public IReadOnlyDictionary<string, string> GetTexts(string language)
    {
        var own = Own(language);
        return languages[Base].ToDictionary(text => text.Key, text => own.GetValueOrDefault(text.Key, text.Value));
    }

    /// <summary>Returns the keys of all texts that aren't translated into this language, except numbers, which are the same in all of them.</summary>
    public IReadOnlyList<string> GetUntranslatedKeys(string language) =>
        [.. languages[Base].Where(text => !text.Value.All(char.IsDigit)).Select(text => text.Key).Except(Own(language).Keys)];

    /// <summary>Returns only those texts that are translated into this language.</summary>
    Dictionary<string, string> Own(string language) => languages.GetValueOrDefault(language, Nothing);

    static Dictionary<string, string> ReadFile(string file, Func<string, bool> isKnown)
    {
        var texts = new Dictionary<string, string>();
        var number = 0;
        foreach (var line in File.ReadLines(file))
        {
            number++;
            if (line.StartsWith('#') || string.IsNullOrWhiteSpace(line))
                continue;

            if (line.Split('=', 2, StringSplitOptions.TrimEntries) is not [var key, var text] || key == "")
                throw FormatError("a line must be \"key = text\", a comment that begins with #, or empty");
            if (!isKnown(key))
                throw FormatError($"{Base}.txt has no text \"{key}\"; write it there first");
            if (!texts.TryAdd(key, text.Replace("\\n", "\n")))
                throw FormatError($"the key \"{key}\" appears twice");
        }
        return texts;

        FormatException FormatError(string problem) => new($"{Path.GetFileName(file)}, line {number}: {problem}.");
    }
}
