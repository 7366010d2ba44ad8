using System.Text;

namespace Vexillora.Engine.Graphics;

/// <summary>
/// Reads a shader and inserts the files that it includes: <c>#include "light.glsl"</c> takes a file from the same folder, or else one
/// of the engine's. Line numbers in the driver's error messages stay correct.
/// </summary>
sealed class ShaderText
{
    static readonly string EngineFolder = Path.Combine(AppContext.BaseDirectory, "shaders");

    readonly List<string> files = [];
    readonly StringBuilder text = new();

    /// <summary>Reads a shader from a path, or one of the engine's own by its file name.</summary>
    public ShaderText(string file, IEnumerable<string> defines)
    {
        text.AppendLine("#version 330 core");
        foreach (var word in defines) text.AppendLine($"#define {word}");
        Add(Find(file, EngineFolder));
    }

    public string Source => text.ToString();

    /// <summary>Numbers and names of the included files. The driver's error messages contain only the numbers.</summary>
    public string Legend => string.Join(", ", files.Select((file, i) => $"{i} = {Path.GetFileName(file)}"));

    void Add(string file)
    {
        if (files.Contains(file)) return;
        var number = files.Count;
        files.Add(file);
        text.AppendLine($"#line 1 {number}");
        var line = 1;
        foreach (var row in File.ReadLines(file))
        {
            line++;
            if (!row.StartsWith("#include", StringComparison.Ordinal))
            {
                text.AppendLine(row);
                continue;
            }
            Add(Find(row["#include".Length..].Trim(' ', '"'), Path.GetDirectoryName(file)!));
            text.AppendLine($"#line {line} {number}");
        }
    }

    static string Find(string file, string folder)
    {
        string[] places = [Path.Combine(folder, file), Path.Combine(EngineFolder, file)];
        if (places.FirstOrDefault(File.Exists) is { } found) return found;
        var folders = places.Select(Path.GetDirectoryName).Distinct();
        throw new FileNotFoundException($"There is no shader \"{file}\" in {string.Join(" or ", folders)}.");
    }
}
