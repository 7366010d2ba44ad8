namespace Vexillora.Client.Core;

/// <summary>Short animations that draw attention to an element.</summary>
public static class Shake
{
    /// <summary>Makes an element grow and shrink a few times. Only one element does this at a time.</summary>
    public static void FlashAndScale(Element element)
    {
        const string motion = "ScaleA";
        const float strength = .4f;
        const int times = 4;
        element.World!.Tweens.Stop(motion);
        element.World.Tweens.Shake(element, "scale", .5, () =>
        {
            var (x, y) = (element.ScaleX, element.ScaleY);
            return () => (element.ScaleX, element.ScaleY) = (x, y);
        }, t => element.Scale = 1 + strength * (1 - t) * MathF.Sin(t * times * 2 * MathF.PI)).Id(motion).After(.1);
    }
}
