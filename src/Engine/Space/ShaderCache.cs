using System.Runtime.CompilerServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Render passes: visible colours, depths for a shadow map, shadows of moving models on still ones, and outlines.</summary>
enum Pass { Colour, Depth, Shade, Outline }

/// <summary>Compiles shaders when they are first needed: one program for each kind of material and each render pass.</summary>
sealed class ShaderCache(Quality quality)
{
    /// <summary>Compiled programs by vertex shader file, fragment shader file and preprocessor symbols.</summary>
    readonly Dictionary<(string, string, string), ShaderProgram> programs = [];
    readonly ConditionalWeakTable<Shading, ShaderProgram?[]> programsByShading = [];
    readonly ConditionalWeakTable<Material, object> knownMaterials = [];

    public Quality Quality => quality;

    /// <summary>Remembers that a material's shaders are being compiled in advance. Returns false if the material was already known.</summary>
    public bool TryAddMaterial(Material material) => knownMaterials.TryAdd(material, knownMaterials);

    /// <summary>Returns the shader program for a kind of material and a render pass.</summary>
    /// <param name="isPerVertex">Whether the light is computed per vertex instead of per pixel.</param>
    public ShaderProgram GetProgram(Shading shading, Pass pass, bool isPerVertex = false)
    {
        var variants = programsByShading.GetValue(shading, _ => new ShaderProgram?[8]);
        return variants[(int)pass * 2 + (isPerVertex ? 1 : 0)] ??= CreateProgram(shading, pass, isPerVertex);
    }

    /// <summary>Returns a program that fills the whole render target with one of the engine's shaders.</summary>
    public ShaderProgram GetScreenProgram(string fragment, params IEnumerable<string> defines) => GetOrCompile("screen.vert", fragment, defines);

    ShaderProgram CreateProgram(Shading shading, Pass pass, bool isPerVertex)
    {
        List<string> defines = [.. shading.Defines];
        if (quality.Shadows) defines.Add("SHADOWS");
        if (pass == Pass.Outline) defines.Add("OUTLINE");
        if (isPerVertex) defines.Add("PER_VERTEX");
        var fragment = pass switch { Pass.Depth => "depth.frag", Pass.Shade => "shade.frag", Pass.Outline => "outline.frag", _ => shading.Fragment };
        return GetOrCompile(shading.Vertex, fragment, defines);
    }

    ShaderProgram GetOrCompile(string vertex, string fragment, IEnumerable<string> defines)
    {
        var key = (vertex, fragment, string.Join(' ', defines));
        if (!programs.TryGetValue(key, out var program)) programs[key] = program = new ShaderProgram(vertex, fragment, [.. defines]);
        return program;
    }
}
