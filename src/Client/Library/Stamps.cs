namespace Vexillora.Client.Library;

/// <summary>Animates elements that look like the print of a rubber stamp, such as a verdict on a question: they fall onto the page.</summary>
static class Stamps
{
    /// <summary>Seconds for animating a stamp mark that appears on the page.</summary>
    const double FallTime = .2;

    /// <summary>Animates a stamp that falls onto the page, with a sound. "after" is the delay in seconds.</summary>
    public static Tween Stamp(this Element stamp, double after = 0)
    {
        stamp.Scale = 2.6f;
        stamp.Opacity = 0;
        stamp.FadeTo(1, FallTime * .75).After(after);
        return stamp.ScaleTo(1, FallTime).With(Ease.InQuad).After(after).Then(() => SoundManager.Play(SoundManager.instance.arrow2Sound));
    }
}
