using Vexillora.Client.Core.Paintings;

namespace Vexillora.Client.Home;

/// <summary>Draws two icons for the home screen: a rolled-up poster and a board game.</summary>
[LayoutExtension]
static class TilePaintings
{
    static void Register()
    {
        Sketch.Register("rolledscroll", 100, 74, RolledScroll);
        Sketch.Register("boardgame", 122, 84, BoardGame);
    }

    static void RolledScroll(Sketch s, string _)
    {
        s.Canvas.RotateDegrees(-14, 50, 37);
        s.Fill("paper", Sketch.Round(8, 20, 84, 32, 12));
        s.Line("paper.hi", 5, 18, 28, 82, 28);
        foreach (var x in (float[])[4, 84]) s.Fill("gold.lo", Sketch.Round(x, 17, 12, 38, 6));
        s.Fill("danger", Sketch.Round(42, 18, 16, 36, 3));
        s.Fill("danger+12", Sketch.Circle(50, 36, 11));
    }

    static void BoardGame(Sketch s, string _)
    {
        s.Fill("wood.hi", Sketch.Poly(new(4, 52), new(60, 81), new(118, 54), new(118, 44), new(60, 20), new(4, 42)));
        s.Fill("paper", Sketch.Poly(new(4, 43), new(60, 72), new(118, 45), new(62, 18)));
        foreach (var (color, x, y) in new[] { ("red", 34f, 44f), ("green", 61f, 31f), ("blue", 61f, 58f), ("gold", 88f, 45f) })
            s.Fill(color, Sketch.Poly(new(x - 25, y), new(x, y + 12), new(x + 25, y), new(x, y - 12)), 2);
        Pawn(34, 42, "red+16");
        Pawn(61, 57, "blue+16");
        s.Fill("paper.hi", Sketch.Round(78, 16, 26, 26, 5));
        foreach (var (x, y) in new[] { (85f, 23f), (91f, 29f), (97f, 35f) }) s.FillPlain("ink", Sketch.Circle(x, y, 2.6f));

        void Pawn(float x, float y, string color)
        {
            s.Fill(color, Sketch.Poly(new(x - 10, y + 4), new(x + 10, y + 4), new(x + 4, y - 18), new(x - 4, y - 18)), 2.5f);
            s.Fill(color, Sketch.Circle(x, y - 22, 8), 2.5f);
        }
    }
}
