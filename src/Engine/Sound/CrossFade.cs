namespace Vexillora.Engine;

/// <summary>Two channels that take turns, so that one piece of music comes while the other goes, each within a second.</summary>
public sealed class CrossFade(SoundChannel current, SoundChannel previous)
{
    public SoundChannel Current { get; private set; } = current;

    /// <summary>It plays on silently, and so goes on from there when its music is wanted back.</summary>
    public SoundChannel Previous { get; private set; } = previous;

    /// <summary>When off, what comes stays silent; what goes still fades.</summary>
    public bool On { get; set; } = true;

    public void To(SoundClip? clip)
    {
        if (clip is not null && Current.Clip == clip && Current.Playing) return;
        (Current, Previous) = (Previous, Current);
        Current.Volume = 0;
        Current.Play(clip);
    }

    internal void Update(float seconds)
    {
        if (On && Current.Volume < 1) Current.Volume = Math.Min(1, Current.Volume + seconds);
        if (Previous.Volume > 0) Previous.Volume = Math.Max(0, Previous.Volume - seconds);
    }
}
