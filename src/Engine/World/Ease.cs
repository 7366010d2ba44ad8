namespace Vexillora.Engine;

/// <summary>Easing functions, which determine how a value moves from 0 to 1.</summary>
public enum Ease
{
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InCirc, OutCirc, InOutCirc,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
}

public static class Easing
{
    const float Overshoot = 1.70158f;

    public static float At(this Ease ease, float t)
    {
        if (t <= 0) return 0;
        if (t >= 1) return 1;
        if (ease == Ease.Linear) return t;
        // Each function is written once, for "in"; "out" is its mirror image, and "in-out" joins the two.
        var kind = ((int)ease - 1) / 3;
        return (((int)ease - 1) % 3) switch
        {
            0 => In(kind, t),
            1 => 1 - In(kind, 1 - t),
            _ => t < .5f ? In(kind, t * 2) / 2 : 1 - In(kind, 2 - t * 2) / 2,
        };
    }

    /// <summary>
    /// Returns the value of an ease-in function at t. "kind" is 0 for <see cref="Ease.InSine"/>, 1 for <see cref="Ease.InQuad"/>, and so on.
    /// </summary>
    static float In(int kind, float t) => kind switch
    {
        0 => 1 - MathF.Cos(t * MathF.PI / 2),
        1 => t * t,
        2 => t * t * t,
        3 => t * t * t * t,
        4 => 1 - MathF.Sqrt(1 - t * t),
        5 => t * t * ((Overshoot + 1) * t - Overshoot),
        _ => -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1.075f) * 2 * MathF.PI / .3f),
    };

    /// <summary>
    /// Moves back and forth between start (0) and target (1). An even number of movements ends at the start, an odd one at the target.
    /// </summary>
    public static float Flash(int times, float t)
    {
        if (t >= 1) return times % 2;
        var step = t * times;
        var part = step - MathF.Floor(step);
        return (int)step % 2 == 0 ? part : 1 - part;
    }
}
