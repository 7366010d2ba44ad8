using System.Text.RegularExpressions;
using Vexillora.Client.Core;

namespace Vexillora.Tour;

/// <summary>Finds the text keys from which a shown text was made, so that it can be shown in another language.</summary>
public sealed partial class Wording
{
    const int Shortest = 4;

    readonly Dictionary<object, string> own = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<string, string> keys = [], flat = [];
    readonly List<(string Key, string[] Places, Regex Pattern)> filled = [];
    readonly Regex pieces;

    /// <summary>Keys of a shown text, and a function that returns it in the current language.</summary>
    public sealed record Found(string Keys, Func<string> Say);

    /// <summary>Loads the texts with these keys in the current language, so that <see cref="Find"/> can search them.</summary>
    public Wording(IEnumerable<string> all)
    {
        foreach (var key in all)
        {
            var text = Lang.Get(key);
            own[text] = key;
            if (Place().IsMatch(text)) filled.Add((key, [.. Place().Matches(text).Select(place => place.Value).Distinct()], Pattern(text)));
            else if (keys.TryAdd(text, key) && text.Contains('\n')) flat.TryAdd(text.Replace('\n', ' '), key);
        }
        filled.Sort((a, b) => Lang.Get(b.Key).Length - Lang.Get(a.Key).Length);
        pieces = new($@"(?<!\w)({string.Join('|', keys.Keys.Where(text => text.Length >= Shortest).OrderByDescending(text => text.Length).Select(Regex.Escape))})(?!\w)");
    }

    /// <summary>Returns the keys of a shown text, or null if it contains none of the game's texts.</summary>
    public Found? Find(string shown)
    {
        // Compares references first: if two keys have equal texts, the string itself tells which key was used.
        if (own.TryGetValue(shown, out var key) || keys.TryGetValue(shown, out key)) return new(key, () => Lang.Get(key));
        if (flat.TryGetValue(shown, out key)) return new(key, () => Lang.Get(key).Replace('\n', ' '));
        foreach (var (filledKey, places, pattern) in filled)
            if (pattern.Match(shown) is { Success: true } match)
            {
                var values = places.Select((place, i) => (place, match.Groups[$"v{i}"].Value)).Select(value => (value.place, value.Value, Inner: Find(value.Value))).ToList();
                return new(filledKey, () => values.Aggregate(Lang.Get(filledKey), (text, value) => text.With(value.place, value.Inner?.Say() ?? value.Value)));
            }
        var found = pieces.Matches(shown).Select(piece => keys[piece.Value]).Distinct().ToList();
        return found.Count == 0 ? null : new(string.Join(" + ", found), () => pieces.Replace(shown, piece => Lang.Get(keys[piece.Value])));
    }

    static Regex Pattern(string text)
    {
        const string AnyForm = "\u0001";
        var places = new List<string>();
        var forms = new Queue<string>(WordForms.Forms().Matches(text).Select(word => word.Groups["forms"].Value));
        text = WordForms.Forms().Replace(text, AnyForm);
        var pattern = Place().Split(text).Zip(Place().Matches(text).Select(place => place.Value).Append(""), (words, place) =>
        {
            if (place == "") return Regex.Escape(words);
            if (places.IndexOf(place) is >= 0 and var before) return $@"{Regex.Escape(words)}\k<v{before}>";
            places.Add(place);
            return $"{Regex.Escape(words)}(?<v{places.Count - 1}>.+?)";
        });
        return new($"^{Regex.Replace(string.Concat(pattern), AnyForm, _ => $"(?:{string.Join('|', forms.Dequeue().Split('|').Select(Regex.Escape))})")}$", RegexOptions.Singleline);
    }

    [GeneratedRegex(@"[#$%][A-Za-z]\w*")]
    private static partial Regex Place();
}
