using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>How much work a picture may cost.</summary>
public sealed record Quality(int Level, int Samples, float Pixels, int ShadowSize, bool Glow)
{
    /// <summary>Pleasant without a graphics card: fewer pixels, no shadow pass, still pictures are kept.</summary>
    public static readonly Quality Low = new(0, 4, 1, 0, false);

    public static readonly Quality Middle = new(2, 4, 1, 2048, false);

    /// <summary>Everything.</summary>
    public static readonly Quality High = new(3, 8, 1, 4096, true);

    public bool Shadows => ShadowSize > 0;

    /// <summary>Things that move by themselves, such as flags and water, do so in every picture.</summary>
    public bool MovesByItself => Level > 0;

    public static Quality Of(int level) => level switch { <= 0 => Low, >= 3 => High, _ => Middle };

    /// <summary>What suits this machine: a driver that draws with the processor gets the lowest level.</summary>
    public static Quality ForThisMachine()
    {
        var renderer = Gl.Text(Gl.Renderer);
        string[] software = ["llvmpipe", "softpipe", "swrast", "SwiftShader", "Software", "GDI Generic", "Microsoft Basic Render"];
        return software.Any(name => renderer.Contains(name, StringComparison.OrdinalIgnoreCase)) ? Low : High;
    }
}
