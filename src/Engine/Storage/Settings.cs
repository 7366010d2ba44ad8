using System.Text;

namespace Vexillora.Engine;

/// <summary>
/// Texts and integers that the game keeps between runs, such as the player's options. <see cref="Flush"/> saves them; without a file they are only in
/// memory.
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
            var (stored, isTwice) = AtomicFile.ReadWithBackup(path, Read);
            if (stored is null) return;
            values = stored;
            changed = !isTwice;
        }
        catch (IOException e)
        {
            // The unreadable file must not be overwritten by an empty one.
            this.path = null;
            Log.Warn($"The settings in {path} can't be read, so nothing will be remembered this time: {e.Message}");
        }
    }

    static JsonValue? Read(string file)
    {
        var isIntact = JsonValue.TryParse(File.ReadAllText(file), out var stored) && stored.Kind == JsonKind.Object;
        return isIntact ? stored : null;
    }

    public bool Has(string key) => values.Has(key);

    /// <summary>The stored text; "" if there is none.</summary>
    public string Text(string key) => values[key].Text;

    /// <summary>The stored number; 0 if there is none.</summary>
    public int Number(string key) => values[key].Int;

    public void Set(string key, string text) => Put(key, text);
    public void Set(string key, int number) => Put(key, number);

    public void Delete(string key) => changed |= values.Remove(key);

    /// <summary>Saves changes. If that fails, the old file stays intact and the next call tries again.</summary>
    public bool Flush()
    {
        if (!changed || path is null) return true;
        try
        {
            var text = Encoding.UTF8.GetBytes(values.ToString(indented: true));
            AtomicFile.WriteWithBackup(path, _ => text);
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
