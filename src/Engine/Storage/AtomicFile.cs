namespace Vexillora.Engine;

/// <summary>Replaces files atomically: after a crash, a power cut or with a full disk, there is either the old or the new file, never a part of one.</summary>
public static class AtomicFile
{
    const string Copy = ".copy";

    /// <summary>Writes the data to a temporary file, which then replaces the old one.</summary>
    /// <param name="onlyForMe">Whether other users of the computer may not read the file. Has no effect on Windows.</param>
    /// <param name="toDisk">Whether to wait until the disk has stored the data.</param>
    public static void Write(string path, ReadOnlySpan<byte> data, bool onlyForMe = false, bool toDisk = true)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var fresh = path + ".new";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (onlyForMe && !OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            using (var file = new FileStream(fresh, options))
            {
                file.Write(data);
                file.Flush(toDisk);
            }
            if (Directory.Exists(path)) SetAside(path);
            File.Move(fresh, path, overwrite: true);
        }
        catch
        {
            File.Delete(fresh);
            throw;
        }
    }

    /// <summary>Writes a file and a backup of it, for data that can't be restored otherwise, such as the player's login.</summary>
    /// <param name="dataOf">Returns the content for a path. The backup's can differ, because each file can be encrypted with its own key.</param>
    public static void WriteWithBackup(string path, Func<string, byte[]> dataOf, bool onlyForMe = false)
    {
        Write(path, dataOf(path), onlyForMe);
        var copy = path + Copy;
        try
        {
            Write(copy, dataOf(copy), onlyForMe, toDisk: false);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            File.Delete(copy); // no backup is better than an outdated one
        }
    }

    /// <summary>Reads a file that was written with a backup, or the backup if the file is damaged. Damaged files are renamed.</summary>
    /// <returns>The content, or null if there is none, and whether both files are intact.</returns>
    /// <exception cref="IOException">A file exists but can't be opened now, and the other one can't be read either. They must not be overwritten.</exception>
    public static (T? Found, bool IsTwice) ReadWithBackup<T>(string path, Func<string, T?> read) where T : class
    {
        var found = new List<T>();
        Exception? closed = null;
        foreach (var file in (string[])[path, path + Copy])
        {
            if (!File.Exists(file)) continue;
            try
            {
                if (read(file) is { } understood) found.Add(understood);
                else Log.Warn($"{file} is damaged and is kept as {SetAside(file)}.");
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                closed = e;
            }
        }
        if (found.Count == 0 && closed is not null) throw new IOException(closed.Message, closed);
        return (found.FirstOrDefault(), found.Count == 2);
    }

    /// <summary>Renames a damaged file, or a folder that has the file's name, and returns the new name.</summary>
    static string SetAside(string path)
    {
        for (var n = 1; ; n++)
        {
            var aside = $"{path}.damaged-{n}";
            if (Path.Exists(aside)) continue;
            Directory.Move(path, aside);
            return aside;
        }
    }
}
