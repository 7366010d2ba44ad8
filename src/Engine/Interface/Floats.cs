using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>What lies above the kept picture of the interface and is drawn in every picture.</summary>
public sealed partial class Interface
{
    readonly record struct Float(Element Element, Surroundings Around, SKRect Clip, float Opacity);

    readonly List<Float> floats = [];
    readonly Graphics.Areas floatDamage = [];
    Element? afloat;

    /// <summary>Draws them over the finished picture.</summary>
    public void DrawFloats(SKCanvas canvas)
    {
        Prepare();
        var all = SKRect.Create(window.Width, window.Height);
        var start = canvas.TotalMatrix;
        foreach (var (element, around, clip, opacity) in floats)
        {
            canvas.Save();
            canvas.ClipRect(clip);
            var (below, sheet) = (canvas, opacity < 1 ? BeginFading(ref canvas, opacity) : null);
            afloat = element;
            Draw(canvas, element, all, around, start);
            afloat = null;
            if (opacity < 1) EndFading(canvas = below, sheet, opacity);
            canvas.Restore();
        }
    }

    internal void Differs(Element e, SKRect where) => Damage(e.SeenAfloat ? floatDamage : damage, where);

    /// <summary>What floats in something that was hidden isn't part of its picture, and may reach beyond it.</summary>
    void LetGo(List<Float> before)
    {
        foreach (var (element, _, _, _) in before)
            if (element.SeenIn != pass) Damage(floatDamage, element.SeenAll);
    }
}
