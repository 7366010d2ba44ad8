using System.Text;

namespace Vexillora.Engine;

/// <summary>
/// What the game remembers between runs: texts and whole numbers by key. Changes reach the disk with <see cref="Flush"/>.
/// Without a file they live in memory only.
/// </summary>
public sealed class Settings
{
    readonly string? path;
    readonly JsonValue values = new();
    bool changed;

    public Settings(string? path = null)
    {
        this.path = path;
        if (path is null) return;
        try
        {
            if (WholeFile.ReadTwice(path, Read) is ({ } stored, var isTwice)) (values, changed) = (stored, !isTwice);
        }
        catch (IOException e)
        {
            // Whatever stands there must not be overwritten by an empty file.
            this.path = null;
            Log.Warn($"The settings in {path} can't be read, so nothing will be remembered this time: {e.Message}");
        }
    }

    static JsonValue? Read(string file) => JsonValue.TryParse(File.ReadAllText(file), out var stored) && stored.Kind == JsonKind.Object ? stored : null;

    public bool Has(string key) => values.Has(key);

    /// <summary>The stored text; "" when there is none.</summary>
    public string Text(string key) => values[key].Text;

    /// <summary>The stored number; 0 when there is none.</summary>
    public int Number(string key) => values[key].Int;

    public void Set(string key, string text) => Put(key, text);
    public void Set(string key, int number) => Put(key, number);

    public void Delete(string key) => changed |= values.Remove(key);

    /// <summary>Saves what has changed. When that fails, the old file stays as it was and the next call tries again.</summary>
    public bool Flush()
    {
        if (!changed || path is null) return true;
        try
        {
            var text = Encoding.UTF8.GetBytes(values.ToString(indented: true));
            WholeFile.WriteTwice(path, _ => text);
            changed = false;
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"The settings can't be saved to {path}: {e.Message}");
            return false;
        }
    }

    void Put(string key, JsonValue value)
    {
        if (values[key] == value) return;
        values[key] = value;
        changed = true;
    }
}
