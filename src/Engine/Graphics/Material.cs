namespace Vexillora.Engine.Graphics;

/// <summary>
/// How a kind of surface is drawn. Shaders are named by their files; the engine's own need no folder.
/// </summary>
public sealed class Shading(string vertex, string fragment)
{
    public string Vertex => vertex;
    public string Fragment => fragment;

    /// <summary>Blend mode. Anything but <see cref="Mix.Cover"/> is drawn after all opaque objects, the farthest first.</summary>
    public Mix Mix { get; init; } = Mix.Cover;

    /// <summary>Seen from both sides, such as cloth and leaves.</summary>
    public bool BothSides { get; init; }

    public bool CastsShadow { get; init; } = true;

    /// <summary>Whether the surface is animated by its shader, as water and flags are.</summary>
    public bool Moves { get; init; }

    /// <summary>
    /// Whether the shaders support the symbol CORNERS, which computes the light per vertex instead of per pixel. Where triangles are hardly
    /// larger than pixels, that looks the same and costs far less.
    /// </summary>
    public bool LightsCorners { get; init; }

    /// <summary>Preprocessor symbols that select a variant of the shader.</summary>
    public IReadOnlyList<string> Words { get; init; } = [];
}

/// <summary>A surface: its shading and the values that everything made of it shares.</summary>
public sealed class Material(Shading shading)
{
    public Shading Shading => shading;
    public ShaderValues Values { get; } = new();
}
