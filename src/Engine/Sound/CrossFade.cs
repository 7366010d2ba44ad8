namespace Vexillora.Engine;

/// <summary>Two channels for cross-fading: one piece of music fades in while the other fades out, each within a second.</summary>
public sealed class CrossFade(SoundChannel current, SoundChannel previous)
{
    public SoundChannel Current { get; private set; } = current;

    /// <summary>The channel that fades out. Its music continues silently, and can fade in again.</summary>
    public SoundChannel Previous { get; private set; } = previous;

    /// <summary>Whether new music becomes audible. While this is false, it plays silently; once it is true again, the music fades in.</summary>
    public bool IsAudible { get; set; } = true;

    /// <summary>Fades in a new piece of music while the current one fades out; null for silence.</summary>
    public void SwitchTo(SoundClip? clip)
    {
        if (clip is not null && Current.Clip == clip && Current.IsPlaying) return;
        (Current, Previous) = (Previous, Current);
        Current.Volume = 0;
        Current.Play(clip);
    }

    internal void Update(float seconds)
    {
        if (IsAudible && Current.Volume < 1) Current.Volume = Math.Min(1, Current.Volume + seconds);
        if (Previous.Volume > 0) Previous.Volume = Math.Max(0, Previous.Volume - seconds);
    }
}
