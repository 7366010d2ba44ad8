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
    bool hasChanges;

    public Settings(string? path = null)
    {
        this.path = path;
        if (path is null) return;
        try
        {
            var (stored, isBackedUp) = AtomicFile.ReadWithBackup(path, Read);
            if (stored is null) return;
            values = stored;
            hasChanges = !isBackedUp;
        }
        catch (IOException e)
        {
            // The unreadable file must not be overwritten by an empty one.
            this.path = null;
            Log.Warn($"The settings in {path} can't be read, so changed settings won't be saved in this run: {e.Message}");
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

    public void Set(string key, string text) => SetValue(key, text);
    public void Set(string key, int number) => SetValue(key, number);

    public void Delete(string key) => hasChanges |= values.Remove(key);

    /// <summary>Whether there are changes that couldn't be saved.</summary>
    public bool HasFailed { get; private set; }

    /// <summary>Saves changes, and returns whether all are saved. If that fails, the old file stays intact and the next call tries again.</summary>
    public bool Flush()
    {
        HasFailed = !Save();
        return !HasFailed;
    }

    bool Save()
    {
        if (!hasChanges || path is null) return true;
        try
        {
            var text = Encoding.UTF8.GetBytes(values.ToString(indented: true));
            AtomicFile.WriteWithBackup(path, _ => text);
            hasChanges = false;
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"The settings can't be saved to {path}: {e.Message}");
            return false;
        }
    }

    void SetValue(string key, JsonValue value)
    {
        if (values[key] == value) return;
        values[key] = value;
        hasChanges = true;
    }
}
