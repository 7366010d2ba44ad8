using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// Animations of elements. Most methods return their tween, to which easing, a delay and next steps can be added. A new animation replaces a running
/// one of the same kind.
/// </summary>
public static class ElementAnimations
{
    /// <summary>Moves the element until it is this far from its position in the layout; 0, 0 moves it back there.</summary>
    public static Tween MoveTo(this Element e, float shiftX, float shiftY, double seconds = .3)
    {
        return Start(e, "move", seconds, () =>
        {
            var (x, y) = (e.ShiftX, e.ShiftY);
            return t => (e.ShiftX, e.ShiftY) = (x + (shiftX - x) * t, y + (shiftY - y) * t);
        });
    }

    public static Tween ScaleTo(this Element e, float scale, double seconds = .3) => ScaleTo(e, scale, scale, seconds);

    public static Tween ScaleTo(this Element e, float scaleX, float scaleY, double seconds) => Start(e, "scale", seconds, () =>
    {
        var (x, y) = (e.ScaleX, e.ScaleY);
        return t => (e.ScaleX, e.ScaleY) = (x + (scaleX - x) * t, y + (scaleY - y) * t);
    });

    public static Tween RotateTo(this Element e, float degrees, double seconds = .3) => Start(e, "turn", seconds, () =>
    {
        var from = e.Rotation;
        return t => e.Rotation = from + (degrees - from) * t;
    });

    public static Tween FadeTo(this Element e, float opacity, double seconds = .3) => Start(e, "fade", seconds, () =>
    {
        var from = e.Opacity;
        return t => e.Opacity = from + (opacity - from) * t;
    });

    /// <summary>Gradually changes the colour of a text or icon, or the tint of another element, through the given colours.</summary>
    public static Tween ColorTo(this Element e, double seconds, params string[] colors) => Start(e, "color", seconds, () =>
    {
        var theme = UserInterface.Current!.Painter.Theme;
        var current = e switch
        {
            Text { Color: not "" } text => text.Color,
            Icon { Color: not "" } icon => icon.Color,
            _ => e.Tint,
        };
        SKColor[] path = [.. colors.Prepend(current == "" ? colors[0] : current).Select(c => theme.Color(c))];
        return t =>
        {
            // Only 24 steps, because the painter caches what it draws in each colour.
            var at = Math.Clamp(MathF.Round(t * 24) / 24, 0, 1) * (path.Length - 1);
            var part = Math.Min((int)at, path.Length - 2);
            var color = t >= 1 ? colors[^1] : Theme.Mix(path[part], path[part + 1], at - part).ToString();
            if (e is Text text) text.Color = color;
            else if (e is Icon icon) icon.Color = color;
            else e.Tint = color;
        };
    });

    /// <summary>Animates the number in a text from one value to another.</summary>
    /// <param name="format">Converts a number to the text; null for plain digits.</param>
    public static Tween CountTo(this Text text, long from, long to, double seconds = .6, Func<long, string>? format = null)
    {
        format ??= number => number.ToString();
        return Start(text, "count", seconds, () => t => text.Value = format(from + (long)Math.Round((to - from) * (double)t)));
    }

    public static Tween FillTo(this Bar bar, float value, double seconds = .3) => Start(bar, "fill", seconds, () =>
    {
        var from = bar.Value;
        return t => bar.Value = from + (value - from) * t;
    });

    public static Tween FillTo(this Gauge gauge, float value, double seconds = .3) => Start(gauge, "fill", seconds, () =>
    {
        var from = gauge.Value;
        return t => gauge.Value = from + (value - from) * t;
    });

    /// <summary>Shakes the element sideways, less and less, and returns it to its original position.</summary>
    /// <param name="strength">Greatest distance in layout units.</param>
    /// <param name="waves">Number of movements to and fro.</param>
    public static Tween Shake(this Element e, float strength = 10, double seconds = .45, float waves = 5)
    {
        var originalX = 0f;
        return TweensOf(e).Shake(e, "shake", seconds, () =>
        {
            var x = originalX = e.ShiftX;
            return () => e.ShiftX = x;
        }, t => e.ShiftX = originalX + strength * (1 - t) * MathF.Sin(t * waves * MathF.Tau));
    }

    /// <summary>Shows a dialog: it grows a little and fades in.</summary>
    public static Tween Open(this Element e)
    {
        StopOpeningAndClosing(e);
        e.SetActive(true);
        (e.Opacity, e.Scale) = (0, .92f);
        e.FadeTo(1, .16);
        return e.ScaleTo(1, .22).With(Ease.OutBack);
    }

    /// <summary>Fades out a dialog and hides it, then runs the given action.</summary>
    public static Tween Close(this Element e, Action? then = null)
    {
        StopOpeningAndClosing(e);
        e.ScaleTo(.96f, .14).With(Ease.InQuad);
        return e.FadeTo(0, .14).With(Ease.InQuad).Then(() =>
        {
            e.SetActive(false);
            (e.Opacity, e.Scale) = (1, 1);
            then?.Invoke();
        });
    }

    static void StopOpeningAndClosing(Element e)
    {
        e.StopAnimation("fade");
        e.StopAnimation("scale");
    }

    /// <summary>Fades in the element while it moves a short way to its position.</summary>
    /// <param name="fromY">Distance below its position at which the element starts, in layout units.</param>
    /// <param name="after">Delay in seconds.</param>
    public static Tween Appear(this Element e, float fromY = 16, double after = 0)
    {
        (e.Opacity, e.ShiftY) = (0, fromY);
        e.FadeTo(1, .18).After(after);
        return e.MoveTo(e.ShiftX, 0, .18).After(after);
    }

    /// <summary>Lets the children appear one after another.</summary>
    public static void AppearInTurn(this Element e)
    {
        var number = 0;
        foreach (var child in e.Elements.Where(c => c.ActiveSelf).ToArray()) child.Appear(after: .035 * Math.Min(number++, 8));
    }

    static Tweens TweensOf(Element e) => (e.World ?? World.Current).Tweens;

    static Tween Start(Element e, string kind, double seconds, Func<Action<float>> begin)
    {
        Tween? tween = null;
        tween = new Tween(seconds, () =>
        {
            if (e.RunningAnimations?.GetValueOrDefault(kind) != tween) e.StopAnimation(kind);
            (e.RunningAnimations ??= [])[kind] = tween!;
            return begin();
        });
        return TweensOf(e).Start(e, tween);
    }

    /// <summary>Stops an animation and leaves the element as it is then. The kinds are "move", "scale", "turn", "fade", "color", "count" and "fill".</summary>
    public static void StopAnimation(this Element e, string kind)
    {
        if (e.RunningAnimations?.GetValueOrDefault(kind) is { IsUnderWay: true } running) running.Stop();
    }
}
