namespace Vexillora.Client.Library;

static class Stamps
{
    const double FallTime = .2;

    /// <summary>It falls on the paper with a thud.</summary>
    public static Tween Stamp(this Element stamp, double after = 0)
    {
        (stamp.Scale, stamp.Opacity) = (2.6f, 0);
        stamp.FadeTo(1, FallTime * .75).After(after);
        return stamp.ScaleTo(1, FallTime).With(Ease.InQuad).After(after).Then(() => SoundManager.Play(SoundManager.instance.arrow2Sound));
    }
}
