namespace Vexillora.Engine;

/// <summary>Files that are there whole or not at all, also when the power goes or the disk is full.</summary>
public static class WholeFile
{
    /// <summary>Writes beside the old file, down to the disk, and only then takes its place.</summary>
    public static void Write(string path, ReadOnlySpan<byte> data, bool onlyForMe = false)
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
                file.Flush(flushToDisk: true);
            }
            File.Move(fresh, path, overwrite: true);
        }
        catch
        {
            File.Delete(fresh);
            throw;
        }
    }

    /// <summary>Puts a file that can't be read out of the way, under a name that is still free.</summary>
    public static string SetAside(string path)
    {
        for (var n = 1; ; n++)
        {
            var aside = $"{path}.damaged-{n}";
            if (File.Exists(aside)) continue;
            File.Move(path, aside);
            return aside;
        }
    }
}
