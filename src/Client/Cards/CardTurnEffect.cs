using SkiaSharp;

namespace Vexillora.Client.Cards;

/// <summary>Draws one face of a turning card in perspective, and darkens it. "side" is 1 for the front and -1 for the back.</summary>
public sealed class CardTurnEffect(Element face, int side) : LayerEffect
{
    /// <summary>Distance between the viewer and the card, in layout units.</summary>
    const float Distance = 620;
    /// <summary>Maximum opacity of the shadow on the card.</summary>
    const float MaxShade = .45f;

    bool IsTurning => face.ScaleX is > 0 and < 1;

    public override void Begin(SKCanvas canvas, SKRect bounds)
    {
        if (!IsTurning) return;
        canvas.Save();
        canvas.Translate(bounds.MidX, bounds.MidY);
        canvas.Concat(SKMatrix.Identity with { Persp0 = side * MathF.Sqrt(1 - face.ScaleX * face.ScaleX) / Distance });
        canvas.Translate(-bounds.MidX, -bounds.MidY);
        canvas.SaveLayer();
    }

    public override void End(SKCanvas canvas, SKRect bounds)
    {
        if (!IsTurning) return;
        var shadow = new SKColor(30, 12, 20).WithAlpha((byte)(255 * MaxShade * (1 - face.ScaleX)));
        canvas.DrawColor(shadow, SKBlendMode.SrcATop);
        canvas.Restore();
        canvas.Restore();
    }
}
