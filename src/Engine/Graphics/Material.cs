namespace Vexillora.Engine.Graphics;

/// <summary>
/// How a kind of surface is drawn. Shaders are named by their files; the engine's own need no folder.
/// </summary>
public sealed class Shading(string vertex, string fragment)
{
    public string Vertex => vertex;
    public string Fragment => fragment;

    /// <summary>Anything but <see cref="Mix.Cover"/> is drawn after all solid things, the farthest first.</summary>
    public Mix Mix { get; init; } = Mix.Cover;

    /// <summary>Seen from both sides, such as cloth and leaves.</summary>
    public bool BothSides { get; init; }

    public bool CastsShadow { get; init; } = true;

    /// <summary>Moves by itself, such as water and flags: its picture changes with time alone.</summary>
    public bool Moves { get; init; }

    /// <summary>
    /// Its shaders know the word CORNERS: the light is then worked out at the corners and a pixel only takes the colour.
    /// Where triangles are hardly larger than pixels that looks the same and costs far less.
    /// </summary>
    public bool LightsCorners { get; init; }

    /// <summary>Defined while compiling, for variants of one shader.</summary>
    public IReadOnlyList<string> Words { get; init; } = [];
}

/// <summary>A surface: its shading and the values that everything made of it shares.</summary>
public sealed class Material(Shading shading)
{
    public Shading Shading => shading;
    public ShaderValues Values { get; } = new();
}
