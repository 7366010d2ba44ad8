namespace Vexillora.Engine.Graphics;

/// <summary>
/// How a material is drawn: its shader files, blend mode and shadows. The engine's own shaders are given by file name, all others by path.
/// </summary>
public sealed class Shading(string vertex, string fragment)
{
    /// <summary>File of the vertex shader.</summary>
    public string Vertex => vertex;

    /// <summary>File of the fragment shader.</summary>
    public string Fragment => fragment;

    /// <summary>
    /// Blend mode. Surfaces with any other mode than <see cref="Blending.Cover"/> are drawn after opaque ones, from far to near, but static models
    /// always before moving ones.
    /// </summary>
    public Blending Mix { get; init; } = Blending.Cover;

    /// <summary>Whether the surface is visible from both sides, like cloth and leaves.</summary>
    public bool DoubleSided { get; init; }

    public bool CastsShadow { get; init; } = true;

    /// <summary>Whether the surface is animated by its shader, as water and flags are.</summary>
    public bool IsAnimated { get; init; }

    /// <summary>
    /// Whether the shaders can compute the light per vertex instead of per pixel (symbol PER_VERTEX). This is faster, and looks the same on tiny
    /// triangles.
    /// </summary>
    public bool SupportsVertexLighting { get; init; }

    /// <summary>Preprocessor symbols that select a variant of the shader.</summary>
    public IReadOnlyList<string> Defines { get; init; } = [];
}

/// <summary>Material of 3D objects: its shading, and the shader values that all objects made of it share.</summary>
public sealed class Material(Shading shading)
{
    public Shading Shading => shading;
    public ShaderUniforms Uniforms { get; } = new();
}
