using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>How much work a picture may cost.</summary>
/// <param name="Samples">In each point of the picture, for smooth edges.</param>
/// <param name="ShadowSize">Points across a shadow map; 0 for no shadow pass.</param>
/// <param name="Calm">How readily clay gives up triangles where its surface is calm.</param>
/// <param name="FineTriangles">Below so many pixels a triangle the light is worked out at the corners only.</param>
public sealed record Quality(int Level, int Samples, int ShadowSize, float Calm, float FineTriangles)
{
    /// <summary>Pleasant without a graphics card: lighter models, no shadow pass, still pictures are kept.</summary>
    public static readonly Quality Low = new(0, 4, 0, 2.5f, 12);

    public static readonly Quality Middle = new(2, 4, 2048, 1, 1.5f);

    /// <summary>Everything.</summary>
    public static readonly Quality High = new(3, 8, 4096, 1, .5f);

    /// <summary>What pictures are drawn with now, and shapes made for. It may be set at any time.</summary>
    public static Quality Current { get; set; } = Middle;

    public bool Shadows => ShadowSize > 0;

    /// <summary>Very bright places throw light around themselves.</summary>
    public bool Glow => Level >= 3;

    /// <summary>Things that move by themselves, such as flags and water, do so in every picture.</summary>
    public bool MovesByItself => Level > 0;

    /// <summary>Large painted surfaces have so many points less in each direction.</summary>
    public int Coarseness => Level == 0 ? 2 : 1;

    public static Quality Of(int level) => level switch { <= 0 => Low, >= 3 => High, _ => Middle };

    /// <summary>What suits this machine: a driver that draws with the processor gets the lowest level.</summary>
    public static Quality ForThisMachine()
    {
        var renderer = Gl.Text(Gl.Renderer);
        string[] software = ["llvmpipe", "softpipe", "swrast", "SwiftShader", "Software", "GDI Generic", "Microsoft Basic Render"];
        return software.Any(name => renderer.Contains(name, StringComparison.OrdinalIgnoreCase)) ? Low : High;
    }
}
