using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Appearance of a box, such as a panel, a button or a text field, as defined in the theme.</summary>
public sealed record BoxStyle
{
    /// <summary>
    /// "round" (rounded rectangle), "pill", "circle", "ribbon", "arrow", "tab" (only the upper corners are round), "foot" (only the lower ones) or
    /// "plaque" (the corners are cut out).
    /// </summary>
    public string Shape = "round";
    public float Radius;
    public SKColor[] Fill = [];
    public SKColor Edge; public float EdgeWidth; // outline
    public SKColor Rim; public float RimWidth, RimInset; // decorative line inside the outline
    public SKColor LipColor; public float Lip; // side of a raised box that is visible below its face
    public SKColor Ring; public float RingWidth; // glowing ring around the box
    public float Gloss, Sink, Fade = 1, Drop; // strength of shine, strength of inner shadow, opacity, distance that the box sinks (negative: rises)
    public float ShadowY, ShadowBlur, ShadowAlpha;
    public string Grain = ""; // texture: "paper", "wood" or "cloth"
    public string TextColor = "";
    public float PadLeft, PadTop, PadRight, PadBottom;

    /// <summary>Distance by which the drawing extends beyond the box: shadow, glow and the ends of ribbons.</summary>
    public float DrawMargin => MathF.Ceiling(Math.Max(ShadowY + ShadowBlur * 1.6f, RingWidth * 5) + (Shape == "ribbon" ? 12 : 0) + Math.Abs(Drop) + 2);

    /// <summary>Whether the box is a plain rectangle of one colour. Drawing one is quicker than copying it from the cache.</summary>
    public bool IsPlain
    {
        get
        {
            var isRectangle = Shape == "round" && Radius == 0;
            var isOneColour = Fill.Length == 1 && Grain == "" && Fade == 1;
            var decoration = EdgeWidth + RimWidth + Lip + RingWidth + Gloss + Sink + ShadowAlpha + Math.Abs(Drop);
            return isRectangle && isOneColour && decoration == 0;
        }
    }

    // Compared by reference, because the theme creates each style only once.
    public bool Equals(BoxStyle? other) => ReferenceEquals(this, other);
    public override int GetHashCode() => System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(this);

    /// <summary>Whether this is an intermediate style of a gradual change between two states, such as to "pressed". Such styles aren't cached.</summary>
    public bool IsIntermediate;

    public static BoxStyle Between(BoxStyle a, BoxStyle b, float t)
    {
        float MixNumber(float x, float y) => x + (y - x) * t;
        SKColor MixColor(SKColor x, SKColor y) => Theme.Mix(x.Alpha == 0 ? y.WithAlpha(0) : x, y.Alpha == 0 ? x.WithAlpha(0) : y, t);
        SKColor MixLineColor(float widthA, SKColor x, float widthB, SKColor y)
        {
            if (widthA == 0) return y;
            return widthB == 0 ? x : MixColor(x, y);
        }

        return b with
        {
            IsIntermediate = true,
            Radius = MixNumber(a.Radius, b.Radius),
            Fill = Fills(a.Fill, b.Fill, MixColor),
            Edge = MixLineColor(a.EdgeWidth, a.Edge, b.EdgeWidth, b.Edge),
            EdgeWidth = MixNumber(a.EdgeWidth, b.EdgeWidth),
            Rim = MixLineColor(a.RimWidth, a.Rim, b.RimWidth, b.Rim),
            RimWidth = MixNumber(a.RimWidth, b.RimWidth),
            RimInset = MixNumber(a.RimInset, b.RimInset),
            LipColor = MixLineColor(a.Lip, a.LipColor, b.Lip, b.LipColor),
            Lip = MixNumber(a.Lip, b.Lip),
            Ring = MixLineColor(a.RingWidth, a.Ring, b.RingWidth, b.Ring),
            RingWidth = MixNumber(a.RingWidth, b.RingWidth),
            Gloss = MixNumber(a.Gloss, b.Gloss),
            Sink = MixNumber(a.Sink, b.Sink),
            Fade = MixNumber(a.Fade, b.Fade),
            Drop = MixNumber(a.Drop, b.Drop),
            ShadowY = MixNumber(a.ShadowY, b.ShadowY),
            ShadowBlur = MixNumber(a.ShadowBlur, b.ShadowBlur),
            ShadowAlpha = MixNumber(a.ShadowAlpha, b.ShadowAlpha),
        };
    }

    static SKColor[] Fills(SKColor[] a, SKColor[] b, Func<SKColor, SKColor, SKColor> mix)
    {
        if (a.Length == 0 || b.Length == 0) return b.Length == 0 ? a : b;
        var mixed = new SKColor[Math.Max(a.Length, b.Length)];
        for (var i = 0; i < mixed.Length; i++) mixed[i] = mix(a[i * a.Length / mixed.Length], b[i * b.Length / mixed.Length]);
        return mixed;
    }

    public static BoxStyle Parse(Dictionary<string, string> a, Theme theme, string tint)
    {
        float N(string key, float fallback = 0) => a.TryGetValue(key, out var v) ? Theme.Number(v) : fallback;
        string[] Words(string key) => a.GetValueOrDefault(key, "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        float light = N("light") / 100, grey = N("grey");
        SKColor C(string shade, float by)
        {
            var c = Theme.Lighten(theme.Color(shade, tint), by);
            if (grey == 0) return c;
            var brightness = (byte)(c.Red * .3f + c.Green * .59f + c.Blue * .11f);
            return Theme.Mix(c, new SKColor(brightness, (byte)(brightness * .95f), (byte)(brightness * .88f)), grey);
        }

        var s = new BoxStyle
        {
            Shape = a.GetValueOrDefault("shape", "round"),
            Radius = N("radius"),
            Fill = [.. Words("fill").Select(f => C(f, light))],
            Lip = N("lip"),
            Gloss = N("gloss"),
            Sink = N("sink"),
            Fade = N("fade", 1),
            Drop = N("drop"),
            Grain = a.GetValueOrDefault("grain", ""),
            TextColor = a.GetValueOrDefault("ink", ""),
        };
        if (Words("lipcolor") is [var lip]) s.LipColor = C(lip, light);
        if (Words("edge") is [var edge, var edgeWidth])
        {
            s.Edge = C(edge, 0); // outlines are equally dark in all states
            s.EdgeWidth = Theme.Number(edgeWidth);
        }
        if (Words("rim") is [var rim, var rimWidth, var rimInset])
        {
            s.Rim = C(rim, light);
            s.RimWidth = Theme.Number(rimWidth);
            s.RimInset = Theme.Number(rimInset);
        }
        if (Words("ring") is [var ring, var ringWidth])
        {
            s.Ring = theme.Color(ring, tint);
            s.RingWidth = Theme.Number(ringWidth);
        }
        if (Words("shadow") is [var shadowY, var shadowBlur, var shadowAlpha])
        {
            s.ShadowY = Theme.Number(shadowY);
            s.ShadowBlur = Theme.Number(shadowBlur);
            s.ShadowAlpha = Theme.Number(shadowAlpha);
        }
        var pad = Words("pad").Select(Theme.Number).ToArray();
        (s.PadLeft, s.PadTop, s.PadRight, s.PadBottom) = pad switch
        {
            [var all] => (all, all, all, all),
            [var x, var y] => (x, y, x, y),
            [var l, var t, var r, var b] => (l, t, r, b),
            _ => (0, 0, 0, 0),
        };
        return s;
    }
}
