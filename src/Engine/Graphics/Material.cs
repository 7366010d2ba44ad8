namespace Vexillora.Engine.Graphics;

/// <summary>How a kind of surface is drawn: its shader files, blend mode and shadows. The engine's own shaders are given without a folder.</summary>
public sealed class Shading(string vertex, string fragment)
{
    public string Vertex => vertex;
    public string Fragment => fragment;

    /// <summary>Blend mode. Surfaces with any other mode than <see cref="Mix.Cover"/> are drawn after all opaque objects, from far to near.</summary>
    public Mix Mix { get; init; } = Mix.Cover;

    /// <summary>Whether the surface is visible from both sides, like cloth and leaves.</summary>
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

/// <summary>A kind of surface, with the shader values that all objects made of it share.</summary>
public sealed class Material(Shading shading)
{
    public Shading Shading => shading;
    public ShaderValues Values { get; } = new();
}
