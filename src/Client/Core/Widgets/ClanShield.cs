using System.Globalization;
using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Core;

/// <summary>
/// A clan's coat of arms, on a page or in the 3D world. Its code has 13 digits: 2 each for two colours and the pattern, 3 for the emblem, and 2
/// each for the emblem's colour and the frame.
/// </summary>
public sealed class ClanShield : Component
{
    /// <summary>Code of the coat of arms that is shown if there is no valid code.</summary>
    const string Default = "0102010000100";

    /// <summary>Number of choices for the pattern, the emblem and the frame of a coat of arms. One choice of each is to have none.</summary>
    const int Patterns = 6, Emblems = ClanRules.Emblems, Frames = 8;

    public static readonly string[] patternColors = ["#FFFFFF", "#CC0000", "#0066CC", "#00A308", "#000000", "#8100B4"];
    public static readonly string[] iconColors = ["#FFFFFF", "#FFFFFF", "#D27638", "#BED0DB", "#FFCC00"];

    /// <summary>Number of stars that a clan needs for each of the pattern's colours.</summary>
    public static readonly int[] patternColorUnlock = ClanRules.StarsForColors;
    /// <summary>Number of stars that a clan needs for each pattern.</summary>
    public static readonly int[] patternUnlock = ClanRules.StarsForPatterns;
    /// <summary>Number of stars that a clan needs for each emblem.</summary>
    public static readonly int[] iconUnlock = new int[Emblems];
    /// <summary>Number of stars that a clan needs for each of the emblem's colours.</summary>
    public static readonly int[] iconColorUnlock = ClanRules.StarsForEmblemColors;

    /// <summary>Code of the coat of arms, 13 digits.</summary>
    public string id = "";
    /// <summary>Parts of the 13-digit code in "id", each with its leading zeros.</summary>
    public string color1 = "01", color2 = "02", pattern = "01", icon = "001", iconColor = "01", frameId = "00";
    /// <summary>Name of the frame's image, such as "frame-3".</summary>
    public string fid = "";

    /// <summary>One image of the coat of arms, tinted if a colour is given. An empty name draws nothing.</summary>
    public readonly record struct Layer(string Picture, string Color = "");

    // A blank shield, until a code is drawn.
    public Layer shield = new("clan/base", "#E3C794"), generatorPattern1, generatorPattern2, generatorIcon, frame;

    ShieldDrawing? generator;
    Model3D? generator3D;

    public bool is_3d => Node is Node3D;

    protected override void Created() => Show();

    /// <summary>Draws the coat of arms with this 13-digit code.</summary>
    public void Draw(string code) => DrawGenerator(code);
    /// <summary>Draws the default coat of arms.</summary>
    public void DrawGeneratorDefault() => DrawGenerator(Default);

    /// <summary>
    /// Draws a clan's coat of arms, in a frame for the clan's level. "goldBest" is the most gold that the clan has won within a week. For an empty
    /// code or "0" (no clan), draws the default coat of arms without a frame.
    /// </summary>
    public void DrawOfClan(string code, int goldBest)
    {
        frame = default;
        DrawGenerator(code);
        if (code is not ("" or "0")) DrawFrameIndex(CoopUtil.GetClanLevel(goldBest));
    }

    /// <summary>Draws a coat of arms. A malformed code draws the default one; a code with an unknown colour or picture changes nothing.</summary>
    /// <param name="code">13 digits for the colours, pattern, emblem and frame, such as "0102010000100".</param>
    public void DrawGenerator(string code)
    {
        // Codes that were sent as numbers have lost their leading zero.
        var digits = (code.Length == 12 ? "0" : "") + code.Replace("CLANSHIELD_", "").Replace("_", "");
        if (digits.Length != Default.Length || !digits.All(char.IsAsciiDigit) || digits.All(digit => digit == '0')) digits = Default;
        var first = Number(0, 2);
        var second = Number(2, 2);
        var patternNumber = Number(4, 2);
        var emblem = Number(6, 3);
        var emblemColor = Number(9, 2);
        var frameNumber = Number(11, 2);
        var hasKnownColors = first < patternColors.Length && second < patternColors.Length && emblemColor < iconColors.Length;
        var hasKnownPictures = patternNumber < Patterns && emblem < Emblems && frameNumber < Frames;
        if (!hasKnownColors || !hasKnownPictures)
        {
            if (id == "") DrawGeneratorDefault();
            return;
        }

        id = digits;
        color1 = digits[..2];
        color2 = digits[2..4];
        pattern = digits[4..6];
        icon = digits[6..9];
        iconColor = digits[9..11];
        frameId = digits[11..];
        shield = default;
        generatorPattern1 = new("clan/base", patternColors[first]);
        generatorPattern2 = patternNumber == 0 ? default : new($"clan/pattern-{patternNumber}", patternColors[second]);
        generatorIcon = emblem == 0 ? default : new($"clan/icon-{emblem}", iconColors[emblemColor]);
        if (frameNumber != 0) DrawFrameIndex(frameNumber);
        Show();

        int Number(int at, int length) => int.Parse(digits.AsSpan(at, length), CultureInfo.InvariantCulture);
    }

    /// <summary>Draws the frame with this number, which is the clan's level.</summary>
    public void DrawFrameIndex(int index) => DrawFrame("frame-" + index);

    public void DrawFrame(string name)
    {
        if (!GameClient.Interface.Painter.Icons.Has("clan/" + name)) return;
        frame = new("clan/" + name);
        fid = name;
        Show();
    }

    void Show()
    {
        if (is_3d)
        {
            generator3D ??= Node.Add(new Model3D("generator", Meshes.Upright(ShieldDrawing.Ratio, 1), Materials.Picture(Texture.White)));
            generator3D.Uniforms.Set("picture", new Texture(ShieldDrawing.Paint(this), TextureUse.Smooth | TextureUse.Mipmaps | TextureUse.Anisotropic));
        }
        else
        {
            generator ??= Node.Add(new ShieldDrawing(this), 0);
            generator.Redraw();
        }
    }
}

/// <summary>Element that draws a <see cref="ClanShield"/> at any size.</summary>
public sealed class ShieldDrawing : Element
{
    /// <summary>Width of the coat of arms divided by its height.</summary>
    public const float Ratio = 120 / 122f;

    /// <summary>Height of the bitmap for the 3D world, in pixels.</summary>
    const int Pixels = 320;

    readonly ClanShield shield;

    public ShieldDrawing(ClanShield shield) : base("generator")
    {
        this.shield = shield;
        Width = Length.Rest;
        Height = Length.Rest;
        IsHitTestVisible = false;
    }

    protected override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited) => Paint(shield, canvas, Bounds, painter);

    /// <summary>Returns the coat of arms as a bitmap, for the 3D world.</summary>
    public static SKBitmap Paint(ClanShield shield)
    {
        var picture = new SKBitmap(new SKImageInfo((int)(Pixels * Ratio), Pixels, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(picture);
        Paint(shield, canvas, SKRect.Create(picture.Width, picture.Height), GameClient.Interface.Painter);
        return picture;
    }

    static void Paint(ClanShield shield, SKCanvas canvas, SKRect place, Painter painter)
    {
        DrawLayer(shield.shield);
        DrawLayer(shield.generatorPattern1);
        DrawLayer(shield.generatorPattern2);
        DrawLayer(new("clan/edge"));
        // The emblem casts a small shadow.
        if (shield.generatorIcon.Picture is { Length: > 0 } emblem) DrawLayer(new(emblem, "ink/50"), place.Height * .02f);
        DrawLayer(shield.generatorIcon);
        DrawLayer(shield.frame);

        void DrawLayer(ClanShield.Layer layer, float lower = 0)
        {
            var at = place;
            at.Offset(0, lower);
            painter.Icons.Draw(canvas, layer.Picture ?? "", at, layer.Color is { Length: > 0 } color ? painter.Theme.Color(color) : null);
        }
    }
}
