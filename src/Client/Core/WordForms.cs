using System.Globalization;
using System.Text.RegularExpressions;

namespace Vexillora.Client.Core;

/// <summary>
/// Chooses the right word forms in texts. In "$NUM {NUM: star|stars}" the form depends on the number that replaces $NUM, in "{me: his|her}" on
/// the player's sex.
/// </summary>
public static partial class WordForms
{
    /// <summary>Name that stands for the player in texts, as in "{me: his|her}".</summary>
    public const string Player = "me";

    /// <summary>Plural rules by language: the number of forms, and a function that chooses the form for a number.</summary>
    static readonly Dictionary<string, (int Forms, Func<long, int> Choose)> rules = new()
    {
        ["fr"] = (2, n => n < 2 ? 0 : 1),
        ["br"] = (2, n => n < 2 ? 0 : 1),
        ["cz"] = (3, n => n switch { 1 => 0, >= 2 and <= 4 => 1, _ => 2 }),
        ["pl"] = (3, n => n switch { 1 => 0, _ when IsFew(n) => 1, _ => 2 }),
        ["ru"] = (3, n => n switch { _ when EndsLikeOne(n) => 0, _ when IsFew(n) => 1, _ => 2 }),
        ["rs"] = (3, n => n switch { _ when EndsLikeOne(n) => 0, _ when IsFew(n) => 1, _ => 2 }),
        ["ro"] = (3, n => n switch { 1 => 0, 0 => 1, _ when n % 100 is >= 1 and <= 19 => 1, _ => 2 }),
        ["si"] = (4, n => (n % 100) switch { 1 => 0, 2 => 1, 3 or 4 => 2, _ => 3 }),
    };

    /// <summary>Plural rule of the languages that aren't in "rules": one form for 1, and one for all other numbers.</summary>
    static readonly (int Forms, Func<long, int> Choose) plain = (2, n => n == 1 ? 0 : 1);

    /// <summary>Whether a number takes the plural form for few things in Slavic languages: 2 to 4, 22 to 24 and so on, but not 12 to 14.</summary>
    static bool IsFew(long n) => n % 10 is >= 2 and <= 4 && n % 100 is < 12 or > 14;

    /// <summary>Whether a number takes the singular in some Slavic languages: 1, 21, 31 and so on, but not 11.</summary>
    static bool EndsLikeOne(long n) => n % 10 == 1 && n % 100 != 11;

    /// <summary>Returns the number of plural forms in a language.</summary>
    public static int CountForms(string langId) => rules.GetValueOrDefault(langId, plain).Forms;

    /// <summary>
    /// Replaces a placeholder by its value, and chooses the word forms that depend on the value. With "$NUM" and "3", the text
    /// "$NUM {NUM: star|stars}" becomes "3 stars".
    /// </summary>
    public static string With(this string text, string placeholder, string? value)
    {
        var beginsWithValue = text.Length > placeholder.Length && text.StartsWith(placeholder, StringComparison.Ordinal);
        var start = beginsWithValue && IsRightToLeft(value) ? LeftToRight : "";
        var rule = rules.GetValueOrDefault(Lang.langId, plain);
        var words = Choose(text, placeholder[1..], forms => NumberIn(value) is { } number ? rule.Choose(number) : forms - 1);
        return start + words.Replace(placeholder, value);
    }

    /// <summary>
    /// Invisible character at the start of a sentence. It keeps the sentence from running right to left if it begins with an Arabic
    /// or Hebrew name.
    /// </summary>
    const string LeftToRight = "\u200E";

    static bool IsRightToLeft(string? value) =>
        value?.Any(letter => letter is (>= '\u0590' and < '\u0900') or (>= '\uFB1D' and < '\uFE00') or (>= '\uFE70' and < '\uFEFF')) ?? false;

    /// <summary>Chooses the word forms that depend on the player's sex: "{me: his|her}" becomes "his" for a man and "her" for a woman.</summary>
    public static string ChooseBySex(this string text, bool isWoman) => Choose(text, Player, _ => isWoman ? 1 : 0);

    /// <summary>Replaces all word forms of one name, such as "{NUM: star|stars}" for "NUM", by the right form.</summary>
    /// <param name="choose">Returns the index of the right form. Its argument is the number of forms.</param>
    static string Choose(string text, string name, Func<int, int> choose) =>
        !text.Contains('{') ? text : Forms().Replace(text, match =>
        {
            if (match.Groups["name"].Value != name) return match.Value;
            var forms = match.Groups["forms"].Value.Split('|');
            return forms[Math.Min(choose(forms.Length), forms.Length - 1)];
        });

    /// <summary>Reads a number that may contain spaces, such as "54 000". Returns null if there are no digits.</summary>
    static long? NumberIn(string? value) =>
        long.TryParse(string.Concat((value ?? "").Where(char.IsAsciiDigit)), NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : null;

    /// <summary>Matches word forms such as "{NUM: star|stars}".</summary>
    [GeneratedRegex(@"\{(?<name>\w+): *(?<forms>[^{}]*)\}")]
    public static partial Regex Forms();
}
