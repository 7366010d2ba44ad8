using SkiaSharp;
using Topten.RichTextKit;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Text in the 3D world, centred at the position of the node.</summary>
public sealed class Text3D : Model3D
{
    /// <summary>Height of a line of text in the texture, in pixels.</summary>
    const int Resolution = 64;

    static readonly Lazy<Typesetter> SharedTypesetter = new(() => new Typesetter(System.IO.Path.Combine(AppContext.BaseDirectory, "fonts")));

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
            UpdateMesh();
        }
    }

    /// <summary>Height of a line in metres.</summary>
    public float LineHeight { get; init; } = .2f;

    /// <summary>Maximum width in metres. Longer texts get a narrower or smaller font.</summary>
    public float MaxWidth { get; init; } = 2;

    public SKColor Colour { get; init; } = SKColors.White;

    /// <summary>Colour of the line around the letters; transparent for none.</summary>
    public SKColor Edge { get; init; }

    /// <summary>Creates the mesh that shows the text, from its width and height. By default, an upright rectangle.</summary>
    public Func<float, float, Mesh> Surface { get; init; } = Meshes.Upright;

    void UpdateMesh()
    {
        if (text == "")
        {
            Mesh = null;
            return;
        }
        const int margin = 8;
        var style = new TextStyle(Resolution * .73f, 800, "", Edge.Alpha > 0 ? "edge" : "", 9, 0, 1, "");
        var layout = SharedTypesetter.Value.LayOut(text, style, MaxWidth / LineHeight * Resolution, 1, Colour, TextAlignment.Left, _ => Edge);
        var width = (int)layout.Width + 2 * margin;
        var height = (int)MathF.Ceiling(layout.Height) + 2 * margin;
        var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using (var canvas = new SKCanvas(bitmap)) layout.Paint(canvas, margin, margin);
        Uniforms.Set("picture", new Texture(bitmap, TextureUse.Smooth | TextureUse.Mipmaps | TextureUse.Anisotropic));
        Mesh = Surface(bitmap.Width * LineHeight / Resolution, bitmap.Height * LineHeight / Resolution);
    }
}
