using Vexillora.Client.Core.Paintings;

namespace Vexillora.Client.Economy;

/// <summary>Draws the icon "puppetstage", a small puppet theatre with a closed curtain.</summary>
[LayoutExtension]
static class StagePainting
{
    static void Register() => Sketch.Register("puppetstage", 124, 78, Draw);

    static void Draw(Sketch s, string _)
    {
        s.Fill("wood.hi", Sketch.Round(8, 16, 108, 60, 6));
        s.Fill("danger", Sketch.Round(17, 22, 90, 44, 3));
        for (var fold = 0; fold < 7; fold++) s.FillPlain(fold % 2 == 0 ? "danger" : "danger-34", Sketch.Round(19 + fold * 12.3f, 23, 11, 42, 3));
        s.Fill("gold", Sketch.Round(12, 62, 100, 9, 3));
        for (var flap = 0; flap < 6; flap++)
        {
            var x = 5 + flap * 19;
            var shape = Sketch.Poly(new(x, 4), new(x + 19, 4), new(x + 19, 20), new(x + 9.5f, 27), new(x, 20));
            s.Fill(flap % 2 == 0 ? "danger" : "paper", shape, 2);
        }
    }
}
