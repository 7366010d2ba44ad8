using System.Security.Cryptography;
using System.Text;

namespace Vexillora.Engine;

/// <summary>Stores files by name and version. A new version replaces the old ones. A name can be any text, even a URL.</summary>
public sealed class FileCache(string folder)
{
    public string PathOf(string name, uint version) => Path.Combine(folder, $"{FileName(name)}_v{version}");

    /// <summary>Returns the content of a file; null if this version isn't stored.</summary>
    public byte[]? Read(string name, uint version)
    {
        try
        {
            return File.ReadAllBytes(PathOf(name, version));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public void Write(string name, uint version, ReadOnlySpan<byte> data)
    {
        AtomicFile.Write(PathOf(name, version), data);
        DeleteOthers(name, version);
    }

    public void Delete(string name, uint version) => File.Delete(PathOf(name, version));

    /// <summary>Deletes all versions of a file except the given one, and returns the names of the deleted files in the folder.</summary>
    public IReadOnlyList<string> DeleteOthers(string name, uint version)
    {
        var deleted = new List<string>();
        var start = FileName(name) + "_v";
        foreach (var path in Directory.GetFiles(folder, start + "*"))
        {
            var file = Path.GetFileName(path);
            if (!uint.TryParse(file.AsSpan(start.Length), out var other) || other == version) continue;
            File.Delete(path);
            deleted.Add(file);
        }
        return deleted;
    }

    // Escaping leaves only characters that are allowed in file names. Names that get too long are cut and completed by a hash.
    static string FileName(string name)
    {
        var safe = Uri.EscapeDataString(name);
        if (safe.Length <= 100) return safe;
        return safe[..60] + "-" + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(name)))[..32];
    }
}
