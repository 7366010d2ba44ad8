using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Vexillora.Engine;

/// <summary>Replaces files atomically: after a crash, a power cut or with a full disk, there is either the old or the new file, never a part of one.</summary>
public static partial class AtomicFile
{
    const string BackupSuffix = ".copy";

    /// <summary>Writes the data to a temporary file, which then replaces the old one.</summary>
    /// <param name="isPrivate">Whether to prevent other users of the computer from reading the file. Has no effect on Windows.</param>
    /// <param name="waitsForDisk">Whether to wait until the disk has stored the data.</param>
    public static void Write(string path, ReadOnlySpan<byte> data, bool isPrivate = false, bool waitsForDisk = true)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var newPath = path + ".new";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (isPrivate && !OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            using (var file = new FileStream(newPath, options))
            {
                file.Write(data);
                file.Flush();
                if (waitsForDisk) DiskFlush.Flush(file.SafeFileHandle);
            }
            if (Directory.Exists(path)) RenameDamaged(path);
            File.Move(newPath, path, overwrite: true);
        }
        catch
        {
            File.Delete(newPath);
            throw;
        }
    }

    /// <summary>Writes a file and a backup of it, for data that can't be restored otherwise, such as the player's login.</summary>
    /// <param name="getData">Returns the content for a path. The backup's can differ, because each file can be encrypted with its own key.</param>
    public static void WriteWithBackup(string path, Func<string, byte[]> getData, bool isPrivate = false)
    {
        Write(path, getData(path), isPrivate);
        SyncFolder(Path.GetDirectoryName(path)!);
        var backupPath = path + BackupSuffix;
        try
        {
            Write(backupPath, getData(backupPath), isPrivate, waitsForDisk: false);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            File.Delete(backupPath); // no backup is better than an outdated one
        }
    }

    /// <summary>Flushes a folder's list of files to the disk, so that a power cut can't bring back a file that was replaced.</summary>
    static void SyncFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) return; // Windows can't flush a folder
        using var descriptor = open(folder, O_RDONLY);
        if (!descriptor.IsInvalid) DiskFlush.Sync(descriptor);
    }

    const int O_RDONLY = 0;

    [LibraryImport("libc", StringMarshalling = StringMarshalling.Utf8)]
    private static partial SafeFileHandle open(string path, int flags);

    /// <summary>Reads a file that was written with a backup. If it is damaged, the backup is read instead.</summary>
    /// <param name="read">Reads the file with the given path. Returns null if it is damaged.</param>
    /// <exception cref="IOException">Neither the file nor its backup can be read now. The caller must not overwrite these files.</exception>
    /// <returns>The content (null if there is none), and whether both files are intact.</returns>
    public static (T? Content, bool IsBackedUp) ReadWithBackup<T>(string path, Func<string, T?> read) where T : class
    {
        var found = new List<T>();
        Exception? failure = null;
        foreach (var file in (string[])[path, path + BackupSuffix])
        {
            if (!File.Exists(file)) continue;
            try
            {
                if (read(file) is { } content) found.Add(content);
                else Log.Warn($"{file} is damaged and is kept as {RenameDamaged(file)}.");
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                failure = e;
            }
        }
        if (found.Count == 0 && failure is not null) throw new IOException(failure.Message, failure);
        return (found.FirstOrDefault(), found.Count == 2);
    }

    /// <summary>Renames a damaged file, or a folder that has the file's name, so that a new file can take its place. Returns the new path.</summary>
    static string RenameDamaged(string path)
    {
        for (var n = 1; ; n++)
        {
            var damagedPath = $"{path}.damaged-{n}";
            if (Path.Exists(damagedPath)) continue;
            Directory.Move(path, damagedPath);
            return damagedPath;
        }
    }
}
