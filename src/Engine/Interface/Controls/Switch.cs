/*
 * Draws a knob whose position runs from 0 (off) to 1 (on), over a child Toggle. Slide moves only
 * the knob and leaves the Toggle as it is.
 */
using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>A toggle with a knob that slides.</summary>
public class Switch : Element
{
    float knobPosition;
    Tween? animation;

    public Switch(string name = "") : base(name)
    {
        (Style, Width, Height) = ("toggle", 66, 34);
        Add<Toggle>();
    }

    public Toggle Toggle => Get<Toggle>()!;

    internal void Slide(bool on, bool isInstant = false)
    {
        animation?.Stop();
        // Starts at the current position, so that reversing halfway doesn't make the knob jump.
        float from = knobPosition, to = on ? 1 : 0;
        if (isInstant || !Active) SetAndRedraw(ref knobPosition, to);
        else animation = World!.Tweens.Number(this, from, to, .12, value => SetAndRedraw(ref knobPosition, value));
    }

    protected override void Copied()
    {
        base.Copied();
        // Dropped without stopping it, because the tween belongs to the source of the copy.
        animation = null;
    }

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        base.Draw(canvas, painter, inherited);
        var size = Bounds.Height - 6;
        // At 66 by 34, the knob is 28 wide and its left edge travels from 3 to 35.
        var left = Bounds.Left + 3 + (Bounds.Width - 6 - size) * knobPosition;
        painter.DrawBox(canvas, SKRect.Create(MathF.Round(left * 2) / 2, Bounds.Top + 3, size, size), painter.Theme.Box("toggle.knob", State));
    }
}
