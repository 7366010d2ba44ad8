using System.Runtime.CompilerServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>What a surface is drawn for.</summary>
enum Pass { Colour, Depth, Shade, Outline }

/// <summary>The compiled shaders: one for each kind of surface and purpose, made when it is first needed.</summary>
sealed class Programs(Quality quality)
{
    readonly Dictionary<(string, string, string), ShaderProgram> made = [];
    readonly ConditionalWeakTable<Shading, ShaderProgram?[]> found = [];
    readonly ConditionalWeakTable<Material, object> met = [];

    public Quality Quality => quality;

    /// <returns>Whether this surface is new here.</returns>
    public bool Meet(Material material) => met.TryAdd(material, met);

    /// <param name="corners">With the light worked out at the corners only.</param>
    public ShaderProgram For(Shading shading, Pass pass, bool corners = false)
    {
        var known = found.GetValue(shading, _ => new ShaderProgram?[8]);
        return known[(int)pass * 2 + (corners ? 1 : 0)] ??= Make(shading, pass, corners);
    }

    /// <summary>One of the engine's own shaders that fill a whole picture.</summary>
    public ShaderProgram Screen(string fragment, params IEnumerable<string> words) => Get("screen.vert", fragment, words);

    ShaderProgram Make(Shading shading, Pass pass, bool corners)
    {
        List<string> words = [.. shading.Words];
        if (quality.Shadows) words.Add("SHADOWS");
        if (pass == Pass.Outline) words.Add("OUTLINE");
        if (corners) words.Add("CORNERS");
        var fragment = pass switch { Pass.Depth => "depth.frag", Pass.Shade => "shade.frag", Pass.Outline => "outline.frag", _ => shading.Fragment };
        return Get(shading.Vertex, fragment, words);
    }

    ShaderProgram Get(string vertex, string fragment, IEnumerable<string> words)
    {
        var key = (vertex, fragment, string.Join(' ', words));
        if (!made.TryGetValue(key, out var program)) made[key] = program = new ShaderProgram(vertex, fragment, [.. words]);
        return program;
    }
}
