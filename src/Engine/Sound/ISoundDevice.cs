namespace Vexillora.Engine;

/// <summary>Plays the game's sounds. The methods return null if they play nothing, for example because the file is damaged.</summary>
public interface ISoundDevice : IDisposable
{
    /// <summary>Loads short clips in the background, so that their first use doesn't delay a frame.</summary>
    void Prepare(IEnumerable<SoundClip> clips);

    /// <summary>Plays a short clip once.</summary>
    ISoundPlayback? PlayOnce(SoundClip clip, float volume);

    /// <summary>Plays a clip of any length again and again without a gap.</summary>
    ISoundPlayback? PlayLoop(SoundClip clip, float volume);

    /// <summary>Master volume.</summary>
    float Volume { set; }
}

/// <summary>One clip that is being played.</summary>
public interface ISoundPlayback
{
    bool IsPlaying { get; }
    float Volume { set; }
    void Stop();
}

/// <summary>Sound device for machines without loudspeakers. Loops count as playing, so the game can't tell the difference.</summary>
public sealed class SilentDevice : ISoundDevice
{
    public float Volume { set { } }
    public void Prepare(IEnumerable<SoundClip> clips) { }
    public ISoundPlayback? PlayOnce(SoundClip clip, float volume) => null;
    public ISoundPlayback? PlayLoop(SoundClip clip, float volume) => new SilentPlayback();
    public void Dispose() { }

    sealed class SilentPlayback : ISoundPlayback
    {
        public bool IsPlaying { get; private set; } = true;
        public float Volume { set { } }
        public void Stop() => IsPlaying = false;
    }
}
