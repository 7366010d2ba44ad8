using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>What a surface is drawn for.</summary>
enum Pass { Colour, Depth, Shade, Outline }

/// <summary>The compiled shaders: one for each kind of surface and purpose, made when it is first needed.</summary>
sealed class Programs(Quality quality)
{
    public Quality Quality => quality;

    readonly Dictionary<(string, string, string), ShaderProgram> made = [];
    readonly Dictionary<(Shading, Pass, bool), ShaderProgram> found = [];

    public ShaderProgram For(Shading shading, Pass pass, bool corners = false)
    {
        if (found.TryGetValue((shading, pass, corners), out var program)) return program;
        var fragment = pass switch { Pass.Depth => "depth.frag", Pass.Shade => "shade.frag", Pass.Outline => "outline.frag", _ => shading.Fragment };
        List<string> words = [.. shading.Words, $"QUALITY {quality.Level}"];
        if (quality.Shadows) words.Add("SHADOWS");
        if (pass == Pass.Outline) words.Add("OUTLINE");
        if (corners) words.Add("CORNERS");
        var key = (shading.Vertex, fragment, string.Join(';', words));
        if (!made.TryGetValue(key, out program)) made[key] = program = new ShaderProgram(shading.Vertex, fragment, [.. words]);
        return found[(shading, pass, corners)] = program;
    }

    /// <summary>One of the engine's own shaders that fill a whole picture.</summary>
    public ShaderProgram Screen(string fragment) => For(new Shading("screen.vert", fragment), Pass.Colour);
}
