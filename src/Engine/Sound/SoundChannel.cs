namespace Vexillora.Engine;

/// <summary>A source of sound with its own volume. It plays one looping clip, and any number of short clips at the same time.</summary>
public sealed class SoundChannel(ISoundDevice device, Random random)
{
    readonly List<(SoundClip Clip, ISoundPlayback Playback)> oneShots = [];
    ISoundPlayback? loop;
    float volume = 1;

    /// <summary>The clip that <see cref="Play"/> was last called with. Its loop may have ended.</summary>
    public SoundClip? Clip { get; private set; }

    public bool IsPlaying => loop?.IsPlaying ?? false;

    public float Volume
    {
        get => volume;
        set
        {
            if (volume == value) return;
            volume = value;
            if (loop is not null) loop.Volume = value * Clip!.Volume;
            foreach (var (clip, playback) in oneShots) playback.Volume = value * clip.Volume;
        }
    }

    /// <summary>Loops a clip in place of the current one; null stops the loop. A clip that already loops continues.</summary>
    public void Play(SoundClip? clip)
    {
        if (clip is not null && clip == Clip && IsPlaying) return;
        Stop();
        Clip = clip;
        if (clip is not null) loop = device.PlayLoop(clip, volume * clip.Volume);
    }

    /// <summary>Ends the loop; short clips play to their end.</summary>
    public void Stop()
    {
        loop?.Stop();
        loop = null;
    }

    public void PlayOnce(SoundClip? clip)
    {
        oneShots.RemoveAll(s => !s.Playback.IsPlaying);
        if (clip is not null && device.PlayOnce(clip, volume * clip.Volume) is { } playback) oneShots.Add((clip, playback));
    }

    /// <summary>Plays one of several clips, chosen at random.</summary>
    public void PlayOneOf(IReadOnlyList<SoundClip>? clips)
    {
        if (clips is { Count: > 0 }) PlayOnce(clips[random.Next(clips.Count)]);
    }
}
