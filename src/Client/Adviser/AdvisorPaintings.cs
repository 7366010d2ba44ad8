using Vexillora.Client.Core.Paintings;

namespace Vexillora.Client.Adviser;

/// <summary>Draws illustrations for the pages of the advisor pop-up.</summary>
[LayoutExtension]
static class AdvisorPaintings
{
    static void Register()
    {
        Sketch.Register("clothbanner", 120, 190, DrawBanner);
        Sketch.Register("longbanner", 600, 150, DrawLongBanner);
        Sketch.Register("bow", 120, 90, DrawBow);
        Sketch.Register("firebowl", 200, 150, DrawFireBowl);
        Sketch.Register("smoke", 60, 150, DrawSmoke);
        Sketch.Register("whetstone", 200, 190, DrawWhetstone);
        Sketch.Register("marketcloth", 640, 230, DrawMarketCloth);
        Sketch.Register("stitches", 120, 20, (s, _) =>
        {
            for (var x = 6; x < 120; x += 18) s.Line("gold.hi", 5, x, 14, x + 8, 6);
        });
    }

    /// <summary>
    /// Draws a cloth banner on a golden pole. "color" is a colour name of the theme, such as "league"; if empty, the banner is red.
    /// </summary>
    static void DrawBanner(Sketch s, string color)
    {
        var clothColor = color == "" ? "danger" : color;
        s.Fill(clothColor, Sketch.Poly(new(12, 16), new(108, 16), new(108, 180), new(60, 148), new(12, 180)));
        s.FillPlain("ink/16", Sketch.Poly(new(36, 18), new(48, 18), new(44, 158), new(34, 164)));
        s.FillPlain("cream/16", Sketch.Poly(new(70, 18), new(88, 18), new(86, 164), new(74, 156)));
        s.Line("gold.hi", 4, 15, 30, 105, 30);
        s.Fill("gold.lo", Sketch.Round(2, 6, 116, 12, 6));
        foreach (var x in (float[])[6, 114]) s.Fill("gold", Sketch.Circle(x, 12, 8));
    }

    /// <summary>Draws a wide banner with room for seven stars.</summary>
    static void DrawLongBanner(Sketch s, string _)
    {
        s.Fill("league", Sketch.Poly(new(24, 22), new(576, 22), new(566, 116), new(590, 144), new(300, 130), new(10, 144), new(34, 116)));
        for (var x = 80; x < 560; x += 96) s.FillPlain("ink/12", Sketch.Poly(new(x, 24), new(x + 16, 24), new(x + 10, 132), new(x, 133)));
        s.Line("gold.hi", 4, 32, 38, 568, 38);
        s.Fill("gold.lo", Sketch.Round(8, 8, 584, 15, 7));
        foreach (var x in (float[])[12, 588]) s.Fill("gold", Sketch.Circle(x, 15, 11));
    }

    /// <summary>Draws a golden ribbon that is tied into a bow.</summary>
    static void DrawBow(Sketch s, string _)
    {
        s.Fill("gold.lo", Sketch.Poly(new(54, 48), new(26, 86), new(46, 80), new(64, 52)));
        s.Fill("gold.lo", Sketch.Poly(new(66, 48), new(94, 86), new(74, 80), new(56, 52)));
        s.Fill("gold", path => path.AddOval(new(6, 14, 58, 58)));
        s.Fill("gold", path => path.AddOval(new(62, 14, 114, 58)));
        s.FillPlain("gold.deep/60", path => path.AddOval(new(22, 28, 46, 46)));
        s.FillPlain("gold.deep/60", path => path.AddOval(new(74, 28, 98, 46)));
        s.Fill("gold.hi", Sketch.Round(46, 24, 28, 28, 9));
    }

    /// <summary>Draws a fire bowl with glowing coals.</summary>
    static void DrawFireBowl(Sketch s, string _)
    {
        s.Fill("silver", Sketch.Poly(new(70, 92), new(130, 92), new(144, 146), new(56, 146)));
        s.Fill("silver+10", Sketch.Round(48, 136, 104, 12, 4));
        s.Fill("silver-10", path =>
        {
            path.MoveTo(14, 40);
            path.QuadTo(30, 100, 100, 100);
            path.QuadTo(170, 100, 186, 40);
            path.Close();
        });
        s.Fill("wood.deep", path => path.AddOval(new(18, 28, 182, 54)));
        foreach (var x in (float[])[52, 82, 112, 144]) s.FillPlain("danger+10", Sketch.Circle(x, 42, 8));
        foreach (var x in (float[])[66, 98, 130]) s.FillPlain("gold", Sketch.Circle(x, 44, 6));
    }

    static void DrawSmoke(Sketch s, string _)
    {
        foreach (var (x, y, r, color) in new[] { (30f, 140f, 6f, "common/70"), (24f, 122f, 8f, "common/60"), (34f, 100f, 10f, "common/50"), (24f, 74f, 12f, "common/38"), (36f, 44f, 14f, "common/26"), (26f, 16f, 15f, "common/14") })
            s.FillPlain(color, Sketch.Circle(x, y, r));
    }

    static void DrawWhetstone(Sketch s, string _)
    {
        s.Fill("wood.hi", Sketch.Poly(new(40, 186), new(62, 186), new(104, 96), new(88, 90)));
        s.Fill("wood.hi", Sketch.Poly(new(160, 186), new(138, 186), new(96, 96), new(112, 90)));
        s.Fill("silver-8", Sketch.Circle(100, 92, 66));
        s.Fill("silver+4", Sketch.Circle(100, 92, 50), 2);
        s.Fill("wood", Sketch.Circle(100, 92, 12));
    }

    /// <summary>Draws the striped cloth on the merchant's stall.</summary>
    static void DrawMarketCloth(Sketch s, string _)
    {
        const int Stripes = 16, Left = 20, Right = 620, Top = 26, Bottom = 196;
        const float Wide = (Right - Left) / (float)Stripes;
        s.Fill("paper", Sketch.Poly(new(Left + 30, Top), new(Right - 30, Top), new(Right, Bottom), new(Left, Bottom)));
        for (var i = 0; i < Stripes; i += 2)
        {
            var (a, b) = (i / (float)Stripes, (i + 1) / (float)Stripes);
            s.FillPlain("teal/80", Sketch.Poly(new(Above(a), Top + 1), new(Above(b), Top + 1), new(Below(b), Bottom - 1), new(Below(a), Bottom - 1)));
        }
        for (var i = 0; i < Stripes; i++) s.Fill(i % 2 == 0 ? "teal" : "paper", Sketch.Poly(new(Left + i * Wide, Bottom), new(Left + (i + 1) * Wide, Bottom), new(Left + (i + .5f) * Wide, Bottom + 24)), 2);

        static float Above(float part) => Left + 30 + (Right - Left - 60) * part;
        static float Below(float part) => Left + (Right - Left) * part;
    }
}
