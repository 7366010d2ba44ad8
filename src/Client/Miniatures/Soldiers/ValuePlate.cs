using System.Numerics;
using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>
/// A small label beside an arrow that shows how far a player's guess was off. It has the player's colour and always faces the camera.
/// </summary>
public sealed class ValuePlate(string name) : Node3D(name)
{
    /// <summary>Height of the label's text line, in metres.</summary>
    const float Line = .30f;

    /// <summary>Height of the text line on the painted label, in pixels.</summary>
    const int Resolution = 96;

    /// <summary>Width of the rim around the text, in pixels.</summary>
    const int Rim = 9;

    /// <summary>Length in pixels of the label's tip, which points to the arrow that shows the player's guess.</summary>
    const int Pointer = 22;

    /// <summary>Vertical distance in metres between the label and the arrow that shows the player's guess.</summary>
    const float Gap = .17f;

    Model3D? plate;

    /// <summary>Whether the label is on the left (-1) or on the right (1) of the arrow that shows the player's guess.</summary>
    public int Side { get; init; }

    public Camera3D? Viewer { get; set; }

    /// <summary>Shows a text on the label, such as "+12" for a guess that was 12 too high.</summary>
    /// <param name="color">The player's colour: "green" or "blue"; other words mean red.</param>
    /// <param name="hangs">Whether the label is below the arrow, because another player's label is above it.</param>
    public void Show(string value, string color, bool hangs = false)
    {
        plate ??= Add(new Model3D("plate"));
        var colour = color switch
        {
            "green" => new SKColor(0x3c, 0x96, 0x38),
            "blue" => new SKColor(0x2a, 0x66, 0xc8),
            _ => new SKColor(0xc0, 0x34, 0x2a),
        };
        var picture = Paint(value.Replace('-', '−'), colour, hangs);
        var size = new Vector2(picture.Width, picture.Height) * Line / Resolution;
        plate.Mesh = Meshes.Upright(size.X, size.Y);
        plate.Material = Materials.Picture(new Texture(picture, TextureUse.Smooth | TextureUse.Mipmaps));
        plate.Position = new(Side * .14f, (Gap + size.Y / 2) * (hangs ? -1 : 1), 0);
        if (Get<Facing>() is null) Add<Facing>();
    }

    /// <summary>Paints the label like a speech bubble. Its tip points down, or up if "hangs" is true.</summary>
    static SKBitmap Paint(string value, SKColor colour, bool hangs)
    {
        using var face = SKTypeface.FromFile(System.IO.Path.Combine(AppContext.BaseDirectory, "fonts", "OpenSans-ExtraBold.ttf"));
        using var font = new SKFont(face, Resolution * .62f) { Edging = SKFontEdging.Antialias };
        var width = (int)MathF.Max(Resolution * 1.2f, font.MeasureText(value) + Resolution * .62f);
        var picture = new SKBitmap(width + 2 * Rim, Resolution + 2 * Rim + Pointer, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        canvas.Clear(SKColors.Transparent);
        using var p = new SKPaint { IsAntialias = true, Color = colour };
        var middle = picture.Width / 2f;
        var (root, tip) = hangs ? (Pointer + 2 * Rim, 2) : (Resolution, picture.Height - 2);
        using var pointer = Shapes.Path(path => path.AddPoly([new(middle - 20, root), new(middle + 20, root), new(middle, tip)], true));
        canvas.DrawPath(pointer, p);
        if (hangs) canvas.Translate(0, Pointer);
        canvas.DrawRoundRect(0, 0, picture.Width, Resolution + 2 * Rim, 46, 46, p);
        p.Color = new SKColor(0xff, 0xf6, 0xe2);
        canvas.DrawRoundRect(Rim, Rim, width, Resolution, 38, 38, p);
        p.Color = new SKColor(0x3a, 0x21, 0x15);
        canvas.DrawText(value, middle, Rim + Resolution * .72f, SKTextAlign.Center, font, p);
        return picture;
    }

    sealed class Facing : Component
    {
        protected override void Shown()
        {
            World.Animating += Turn;
            Turn(0);
        }

        protected override void Hidden() => World.Animating -= Turn;

        void Turn(float _)
        {
            var plate = (ValuePlate)Node;
            if (plate.Viewer is not { IsDestroyed: false } camera || plate.Parent is not Node3D arrow) return;
            // undo the rotation of the arrow that carries the label, then take the camera's
            var undone = Quaternion.Conjugate(Quaternion.CreateFromRotationMatrix(arrow.WorldMatrix));
            plate.Rotation = undone * Quaternion.CreateFromRotationMatrix(camera.WorldMatrix);
        }
    }
}
