using SkiaSharp;
using Topten.RichTextKit;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>A text that stands in the world, its middle at the origin, in any script.</summary>
public sealed class Text3D : Model3D
{
    /// <summary>Pixels a line, enough for a name that fills the window.</summary>
    const int Resolution = 64;

    static readonly Lazy<Typesetter> Type = new(() => new Typesetter(System.IO.Path.Combine(AppContext.BaseDirectory, "fonts")));

    string text = "";

    /// <summary>From behind it isn't seen: nobody reads mirrored letters.</summary>
    public Text3D(string name = "") : base(name) => Material = Materials.Picture(Texture.White, bothSides: false);

    public string Text
    {
        get => text;
        set
        {
            if (text == value) return;
            text = value;
            Set();
        }
    }

    /// <summary>How high a line is, in metres.</summary>
    public float LineHeight { get; init; } = .2f;

    /// <summary>A longer text is set smaller.</summary>
    public float MaxWidth { get; init; } = 2;

    public SKColor Colour { get; init; } = SKColors.White;

    /// <summary>A line around the letters; none when transparent.</summary>
    public SKColor Edge { get; init; }

    /// <summary>Shapes the surface it is written on, given its width and height; upright and flat unless told otherwise.</summary>
    public Func<float, float, Mesh> Surface { get; init; } = Meshes.Upright;

    void Set()
    {
        if (text == "")
        {
            Mesh = null;
            return;
        }
        const int rim = 8;
        var style = new TextStyle(Resolution * .73f, 800, "", Edge.Alpha > 0 ? "edge" : "", 9, 0, 1, "");
        var set = Type.Value.Set(text, style, MaxWidth / LineHeight * Resolution, 1, Colour, TextAlignment.Left, _ => Edge);
        var picture = new SKBitmap(new SKImageInfo((int)set.Width + 2 * rim, (int)MathF.Ceiling(set.Height) + 2 * rim, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(picture)) set.Paint(canvas, rim, rim);
        Values.Set("picture", new Texture(picture, TextureUse.Smooth | TextureUse.Mipmaps | TextureUse.SeenFlat));
        Mesh = Surface(picture.Width * LineHeight / Resolution, picture.Height * LineHeight / Resolution);
    }
}
