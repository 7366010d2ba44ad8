using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Everything the painter needs to draw one panel, button, card, ribbon or field.</summary>
public sealed record BoxStyle
{
    public string Shape = "round";
    public float Radius;
    public SKColor[] Fill = [];
    public SKColor Edge; public float EdgeWidth;
    public SKColor Rim; public float RimWidth, RimInset;
    public SKColor LipColor; public float Lip;
    public SKColor Ring; public float RingWidth;
    public float Gloss, Sink, Fade = 1, Drop;
    public float ShadowY, ShadowBlur, ShadowAlpha;
    public string Grain = "";
    public string TextColor = "";
    public float PadLeft, PadTop, PadRight, PadBottom;

    /// <summary>How far it draws beyond its own rectangle: shadow, ring, ribbon ends.</summary>
    public float Reach => MathF.Ceiling(Math.Max(ShadowY + ShadowBlur * 1.6f, RingWidth * 5) + (Shape == "ribbon" ? 12 : 0) + Math.Abs(Drop) + 2);

    public static BoxStyle Parse(Dictionary<string, string> a, Theme theme, string tint)
    {
        float N(string key, float fallback = 0) => a.TryGetValue(key, out var v) ? Theme.Number(v) : fallback;
        string[] Words(string key) => a.GetValueOrDefault(key, "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        float light = N("light") / 100, grey = N("grey");
        SKColor C(string shade, float by)
        {
            var c = Theme.Shift(theme.Color(shade, tint), by);
            if (grey == 0) return c;
            var l = (byte)(c.Red * .3f + c.Green * .59f + c.Blue * .11f);
            return Theme.Mix(c, new SKColor(l, (byte)(l * .95f), (byte)(l * .88f)), grey);
        }

        var s = new BoxStyle
        {
            Shape = a.GetValueOrDefault("shape", "round"), Radius = N("radius"), Fill = [.. Words("fill").Select(f => C(f, light))],
            Lip = N("lip"), Gloss = N("gloss"), Sink = N("sink"), Fade = N("fade", 1), Drop = N("drop"),
            Grain = a.GetValueOrDefault("grain", ""), TextColor = a.GetValueOrDefault("ink", ""),
        };
        if (Words("lipcolor") is [var lip]) s.LipColor = C(lip, light);
        if (Words("edge") is [var edge, var ew]) { s.Edge = C(edge, 0); s.EdgeWidth = Theme.Number(ew); } // outlines keep their darkness in every state
        if (Words("rim") is [var rim, var rw, var ri]) { s.Rim = C(rim, light); s.RimWidth = Theme.Number(rw); s.RimInset = Theme.Number(ri); }
        if (Words("ring") is [var ring, var gw]) { s.Ring = theme.Color(ring, tint); s.RingWidth = Theme.Number(gw); }
        if (Words("shadow") is [var sy, var sb, var sa]) { s.ShadowY = Theme.Number(sy); s.ShadowBlur = Theme.Number(sb); s.ShadowAlpha = Theme.Number(sa); }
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
