using SkiaSharp;
using Topten.RichTextKit;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Text in the 3D world, centred at the position of the node.</summary>
public sealed class Text3D : Model3D
{
    /// <summary>Height of a line of text in the texture, in pixels. This is sharp enough for a name that fills the window.</summary>
    const int Resolution = 64;

    static readonly Lazy<Typesetter> Type = new(() => new Typesetter(System.IO.Path.Combine(AppContext.BaseDirectory, "fonts")));

    string text = "";

    /// <summary>Creates a text that is invisible from behind, where its letters would be mirrored.</summary>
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

    /// <summary>Height of a line in metres.</summary>
    public float LineHeight { get; init; } = .2f;

    /// <summary>Maximum width in metres. Longer texts get a smaller font.</summary>
    public float MaxWidth { get; init; } = 2;

    public SKColor Colour { get; init; } = SKColors.White;

    /// <summary>Colour of the line around the letters; transparent for none.</summary>
    public SKColor Edge { get; init; }

    /// <summary>Creates the mesh that shows the text, from its width and height. By default, an upright rectangle.</summary>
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
        var set = Type.Value.LayOut(text, style, MaxWidth / LineHeight * Resolution, 1, Colour, TextAlignment.Left, _ => Edge);
        var width = (int)set.Width + 2 * rim;
        var height = (int)MathF.Ceiling(set.Height) + 2 * rim;
        var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(picture)) set.Paint(canvas, rim, rim);
        Uniforms.Set("picture", new Texture(picture, TextureUse.Smooth | TextureUse.Mipmaps | TextureUse.Anisotropic));
        Mesh = Surface(picture.Width * LineHeight / Resolution, picture.Height * LineHeight / Resolution);
    }
}
