using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Quality level of the graphics.</summary>
/// <param name="Samples">Samples per pixel, for smooth edges.</param>
/// <param name="ShadowSize">Width and height of a shadow map; 0 for no shadows of moving objects.</param>
/// <param name="Simplification">How much soldiers' meshes are simplified where they are smooth; 1 is normal.</param>
/// <param name="VertexLightingThreshold">Size of a triangle, in pixels, below which its light is computed per vertex instead of per pixel.</param>
/// <param name="Level">0 (low), 2 (medium) or 3 (high). There is no level 1.</param>
public sealed record Quality(int Level, int Samples, int ShadowSize, float Simplification, float VertexLightingThreshold)
{
    /// <summary>For machines without a graphics card: simpler models, no shadows of moving objects, and hardly any moving decoration.</summary>
    public static readonly Quality Low = new(0, 4, 0, 2.5f, 12);

    /// <summary>Like <see cref="High"/>, but with coarser shadows and edges, and without glow around bright parts.</summary>
    public static readonly Quality Medium = new(2, 4, 2048, 1, 1.5f);

    /// <summary>For machines with a graphics card: all effects.</summary>
    public static readonly Quality High = new(3, 8, 4096, 1, .5f);

    /// <summary>The quality level at which the game draws and creates models. It can change at any time.</summary>
    public static Quality Current { get; set; } = Medium;

    public bool Shadows => ShadowSize > 0;

    /// <summary>Whether very bright parts of the scene glow.</summary>
    public bool Bloom => Level >= 3;

    /// <summary>Whether decoration such as flags and water moves all the time.</summary>
    public bool AnimatesDecoration => Level > 0;

    /// <summary>Factor by which the width and height of large textures are reduced.</summary>
    public int TextureReduction => Level == 0 ? 2 : 1;

    public static Quality FromLevel(int level) => level switch { <= 0 => Low, >= 3 => High, _ => Medium };

    /// <summary>The best level for this machine: the lowest with a software renderer, otherwise the highest.</summary>
    public static Quality ForThisMachine()
    {
        var renderer = Gl.GetText(Gl.Renderer);
        string[] software = ["llvmpipe", "softpipe", "swrast", "SwiftShader", "Software", "GDI Generic", "Microsoft Basic Render"];
        return software.Any(name => renderer.Contains(name, StringComparison.OrdinalIgnoreCase)) ? Low : High;
    }
}
