namespace Vexillora.Engine;

/// <summary>
/// The game's data folder, with settings, secrets and other files. Until it is opened, settings and secrets are only in memory, so that tests leave
/// no files behind.
/// </summary>
public static class Storage
{
    public static string Folder { get; private set; } = "";
    public static Settings Settings { get; private set; } = new();
    public static Secrets Secrets { get; private set; } = new();

    /// <summary>Downloaded files, and 3D models that the game has created.</summary>
    public static FileCache Files { get; private set; } = new(Path.Combine(Path.GetTempPath(), "vexillora-files"));

    public static void Open(string folder)
    {
        Folder = Path.GetFullPath(folder);
        Directory.CreateDirectory(Folder);
        Settings = new Settings(Path.Combine(Folder, "settings.json"));
        Secrets = Secrets.ForThisMachine(Folder);
        Files = new FileCache(Path.Combine(Folder, "files"));
    }

    /// <summary>Whether the last changes could be saved. They can't if the disk is full, for example; the player could lose his login.</summary>
    public static bool CanSave => !Settings.HasFailed && !Secrets.HasFailed;

    /// <summary>Saves changed settings and secrets, including those that couldn't be saved before.</summary>
    public static void Flush()
    {
        Settings.Flush();
        Secrets.Flush();
    }
}
