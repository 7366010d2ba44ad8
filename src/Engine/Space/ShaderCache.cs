using System.Runtime.CompilerServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Render passes: visible colours, depths for a shadow map, shadows of moving models on still ones, and outlines.</summary>
enum Pass { Colour, Depth, Shade, Outline }

/// <summary>Compiles shaders when they are first needed: one program for each kind of material and each render pass.</summary>
sealed class ShaderCache(Quality quality)
{
    readonly Dictionary<(string, string, string), ShaderProgram> made = [];
    readonly ConditionalWeakTable<Shading, ShaderProgram?[]> found = [];
    readonly ConditionalWeakTable<Material, object> met = [];

    public Quality Quality => quality;

    /// <summary>Remembers a material.</summary>
    /// <returns>Whether the material is new.</returns>
    public bool Meet(Material material) => met.TryAdd(material, met);

    /// <summary>Returns the shader program for a kind of material and a render pass.</summary>
    /// <param name="corners">Whether the light is computed per vertex instead of per pixel.</param>
    public ShaderProgram For(Shading shading, Pass pass, bool corners = false)
    {
        var known = found.GetValue(shading, _ => new ShaderProgram?[8]);
        return known[(int)pass * 2 + (corners ? 1 : 0)] ??= Make(shading, pass, corners);
    }

    /// <summary>Returns a program that fills the whole render target with one of the engine's shaders.</summary>
    public ShaderProgram Screen(string fragment, params IEnumerable<string> defines) => Get("screen.vert", fragment, defines);

    ShaderProgram Make(Shading shading, Pass pass, bool corners)
    {
        List<string> defines = [.. shading.Defines];
        if (quality.Shadows) defines.Add("SHADOWS");
        if (pass == Pass.Outline) defines.Add("OUTLINE");
        if (corners) defines.Add("CORNERS");
        var fragment = pass switch { Pass.Depth => "depth.frag", Pass.Shade => "shade.frag", Pass.Outline => "outline.frag", _ => shading.Fragment };
        return Get(shading.Vertex, fragment, defines);
    }

    ShaderProgram Get(string vertex, string fragment, IEnumerable<string> defines)
    {
        var key = (vertex, fragment, string.Join(' ', defines));
        if (!made.TryGetValue(key, out var program)) made[key] = program = new ShaderProgram(vertex, fragment, [.. defines]);
        return program;
    }
}
