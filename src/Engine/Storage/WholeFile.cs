namespace Vexillora.Engine;

/// <summary>Files that are there whole or not at all, also when the power goes or the disk is full.</summary>
public static class WholeFile
{
    const string Copy = ".copy";

    /// <summary>Writes beside the old file, down to the disk, and only then takes its place.</summary>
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

    /// <summary>What nobody could make again, such as the key to a castle, is written twice.</summary>
    /// <param name="dataOf">What stands in the file of that name.</param>
    public static void WriteTwice(string path, Func<string, byte[]> dataOf, bool onlyForMe = false)
    {
        Write(path, dataOf(path), onlyForMe);
        var copy = path + Copy;
        try
        {
            Write(copy, dataOf(copy), onlyForMe, toDisk: false);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            File.Delete(copy); // none is better than an old one
        }
    }

    /// <summary>
    /// Reads what was written twice, and tells whether both are well. What can't be understood is put aside, and the other one counts;
    /// nothing when there is none.
    /// </summary>
    /// <exception cref="IOException">All that may be left can't be opened just now, so nothing must take its place.</exception>
    public static (T? Found, bool IsTwice) ReadTwice<T>(string path, Func<string, T?> read) where T : class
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

    /// <summary>Puts what can't be read, or a folder in a file's place, out of the way, under a name that is still free.</summary>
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
