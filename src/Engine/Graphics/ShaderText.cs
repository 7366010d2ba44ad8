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
        foreach (var symbol in defines) text.AppendLine($"#define {symbol}");
        Add(Find(file, EngineFolder));
    }

    public string Source => text.ToString();

    /// <summary>Numbers and names of the included files. The driver's error messages contain only the numbers.</summary>
    public string Legend => string.Join(", ", files.Select((file, i) => $"{i} = {Path.GetFileName(file)}"));

    void Add(string file)
    {
        if (files.Contains(file)) return;
        var fileNumber = files.Count;
        files.Add(file);
        text.AppendLine($"#line 1 {fileNumber}");
        var lineNumber = 1;
        foreach (var line in File.ReadLines(file))
        {
            lineNumber++;
            if (!line.StartsWith("#include", StringComparison.Ordinal))
            {
                text.AppendLine(line);
                continue;
            }
            Add(Find(line["#include".Length..].Trim(' ', '"'), Path.GetDirectoryName(file)!));
            text.AppendLine($"#line {lineNumber} {fileNumber}");
        }
    }

    static string Find(string file, string folder)
    {
        string[] candidates = [Path.Combine(folder, file), Path.Combine(EngineFolder, file)];
        if (candidates.FirstOrDefault(File.Exists) is { } found) return found;
        var folders = candidates.Select(Path.GetDirectoryName).Distinct();
        throw new FileNotFoundException($"There is no shader \"{file}\" in {string.Join(" or ", folders)}.");
    }
}
