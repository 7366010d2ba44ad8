/*
 * Splits a line at spaces once, in the constructor, into a name and a dictionary of settings that
 * the lookup methods then read.
 */
using System.Globalization;

namespace Vexillora.Engine.Modelling;

/// <summary>Reads a line that describes an object: a name followed by settings, such as "tower r=.13 h=.6 roof=cone".</summary>
public sealed class DescriptionLine
{
    readonly Dictionary<string, string> settings = [];
    public readonly string Name;

    public DescriptionLine(string line)
    {
        var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // The line must contain at least one word, or this index throws.
        Name = words[0];
        foreach (var w in words.Skip(1))
        {
            int equalsIndex = w.IndexOf('=');
            // A word without "=" acts as a switch: Number gives 1 for it. A repeated key keeps its
            // last value.
            if (equalsIndex < 0) settings[w] = "1";
            else settings[w[..equalsIndex]] = w[(equalsIndex + 1)..];
        }
    }

    public bool Has(string key) => settings.ContainsKey(key);
    public string Text(string key, string fallback) => settings.GetValueOrDefault(key, fallback);
    public float Number(string key, float fallback) =>
        settings.TryGetValue(key, out var t) ? float.Parse(t, NumberStyles.Float, CultureInfo.InvariantCulture) : fallback;
}
