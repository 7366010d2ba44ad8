using SkiaSharp;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>
/// Paints the wooden sign that shows what the players fight for: the land's value, or a castle with its towers in the style of the owner's
/// rank.
/// </summary>
static class SignPainter
{
    /// <summary>Size of the sign's texture, in pixels.</summary>
    const int Wide = 640, High = 400;

    static readonly SKColor Ink = new(0x3a, 0x21, 0x15);

    /// <summary>
    /// Looks of castles: colours of the wall and of its battlements, and number of stars on the wall. The key stands for the owner's level, from
    /// "bronze" to "light3", or is "sn" for the dark lord (the opponent in coop matches).
    /// </summary>
    static readonly Dictionary<string, (uint Wall, uint Trim, int Stars)> Ranks = new()
    {
        ["sn"] = (0xff4b4654, 0xff9a3ad0, 0),
        ["bronze"] = (0xff9c8468, 0xffb8743a, 0),
        ["silver"] = (0xffa8a69e, 0xffdfe6ee, 0),
        ["gold"] = (0xffb8a88c, 0xffeda43a, 0),
        ["league"] = (0xff9aa4b4, 0xff3d74d6, 0),
        ["legend"] = (0xffa89ab4, 0xff7a3fc0, 0),
        ["light1"] = (0xffe6ddc8, 0xffeda43a, 1),
        ["light2"] = (0xffeee6d6, 0xffeda43a, 2),
        ["light3"] = (0xfff8f2e6, 0xffffc64a, 3),
    };

    public static Texture PaintPoints(string text, SKColor owner) => Get($"{text} {owner}", canvas =>
    {
        DrawText(canvas, text, text.Length > 3 ? 226 : 300, text.Length > 3 ? 262 : 288);
        using var line = new SKPaint { IsAntialias = true, Color = owner };
        canvas.DrawRoundRect(70, 322, Wide - 140, 26, 13, 13, line);
    });

    public static Texture PaintCastle(string rank, int towers, SKColor owner) => Get($"{rank} {towers} {owner}", canvas =>
    {
        DrawText(canvas, "1000", 176, 186);
        for (var i = 0; i < 3; i++) DrawTower(canvas, Wide / 2f + (i - 1) * 128, 350, i < towers, Ranks[rank], owner);
    });

    /// <summary>
    /// Returns the texture for a sign. Only the last few are kept in memory, because there are hundreds of them, with over a megabyte each.
    /// </summary>
    static Texture Get(string sign, Action<SKCanvas> content) => AssetBuilder.GetOrCreate("sign " + sign, () => Paint(content), urgent: true).Result;

    static Texture Paint(Action<SKCanvas> content)
    {
        var picture = new SKBitmap(Wide, High, SKColorType.Rgba8888, SKAlphaType.Opaque);
        using var canvas = new SKCanvas(picture);
        using var p = new SKPaint { IsAntialias = true };
        using (p.Shader = SKShader.CreateRadialGradient(new(Wide / 2, High * .42f), Wide * .62f, [new SKColor(0xff, 0xf4, 0xd6), new SKColor(0xe6, 0xc8, 0x90)], SKShaderTileMode.Clamp)) canvas.DrawPaint(p);
        p.Shader = null;
        p.IsStroke = true;
        p.StrokeWidth = 5;
        p.Color = new SKColor(0xa8, 0x78, 0x3c);
        canvas.DrawRoundRect(22, 22, Wide - 44, High - 44, 16, 16, p);
        content(canvas);
        return new Texture(picture, TextureUse.Smooth | TextureUse.Mipmaps);
    }

    /// <summary>Draws a text in the middle of the sign. "size" is its font size, and "foot" the y coordinate of its baseline, in pixels.</summary>
    static void DrawText(SKCanvas canvas, string text, float size, float foot)
    {
        using var face = SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "fonts", "OpenSans-ExtraBold.ttf"));
        using var font = new SKFont(face, size) { Edging = SKFontEdging.Antialias };
        using var p = new SKPaint { IsAntialias = true, Color = new SKColor(0xff, 0xfa, 0xea) };
        canvas.DrawText(text, Wide / 2f, foot + 5, SKTextAlign.Center, font, p);
        p.Color = Ink;
        canvas.DrawText(text, Wide / 2f, foot, SKTextAlign.Center, font, p);
    }

    /// <summary>
    /// Draws a castle's tower, or the dashed outline of a destroyed one. "x" is the tower's middle, "foot" its lower edge, and "rank" its look, an
    /// entry of <see cref="Ranks"/>.
    /// </summary>
    static void DrawTower(SKCanvas canvas, float x, float foot, bool stands, (uint Wall, uint Trim, int Stars) rank, SKColor owner)
    {
        using var p = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
        using var wall = Outline((x - 25, foot), (x - 25, foot - 72), (x + 25, foot - 72), (x + 25, foot));
        using var crown = Outline((x - 32, foot - 70), (x - 32, foot - 90), (x + 32, foot - 90), (x + 32, foot - 70));
        using var roof = Outline((x - 40, foot - 88), (x, foot - 142), (x + 40, foot - 88));
        if (stands)
        {
            Fill(wall, new(rank.Wall));
            Fill(crown, new(rank.Trim));
            Fill(roof, owner);
            p.Color = Ink;
            canvas.DrawRoundRect(x - 8, foot - 46, 16, 28, 8, 8, p);
            p.Color = new(rank.Trim);
            for (var i = 0; i < rank.Stars; i++) canvas.DrawCircle(x + (i - (rank.Stars - 1) / 2f) * 15, foot - 58, 5, p);
        }
        else p.PathEffect = SKPathEffect.CreateDash([12, 10], 0);
        p.IsStroke = true;
        p.StrokeWidth = 6;
        p.Color = Ink.WithAlpha((byte)(stands ? 255 : 95));
        foreach (var part in (SKPath[])[wall, crown, roof]) canvas.DrawPath(part, p);

        void Fill(SKPath part, SKColor colour)
        {
            p.Color = colour;
            canvas.DrawPath(part, p);
        }
    }

    static SKPath Outline(params SKPoint[] corners) => Shapes.Path(path => path.AddPoly(corners, true));
    static SKPath Outline(params (float X, float Y)[] corners) => Outline([.. corners.Select(c => new SKPoint(c.X, c.Y))]);
}
