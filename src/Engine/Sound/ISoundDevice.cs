namespace Vexillora.Engine;

/// <summary>What the sound kit needs of a machine. A clip that can't be played gives null and is named once in the log.</summary>
public interface ISoundDevice : IDisposable
{
    /// <summary>Reads short clips beside the main thread, so that their first use doesn't hold up a frame.</summary>
    void Prepare(IEnumerable<SoundClip> clips);

    /// <summary>Plays a short clip once.</summary>
    ISoundRun? PlayOnce(SoundClip clip, float volume);

    /// <summary>Plays a clip of any length again and again without a gap.</summary>
    ISoundRun? PlayLoop(SoundClip clip, float volume);

    /// <summary>Volume of everything together.</summary>
    float Volume { set; }
}

/// <summary>One clip that is being played.</summary>
public interface ISoundRun
{
    bool Playing { get; }
    float Volume { set; }
    void Stop();
}

/// <summary>A machine without loudspeakers. Loops count as playing, so the game can't tell the difference.</summary>
public sealed class SilentDevice : ISoundDevice
{
    public float Volume { set { } }
    public void Prepare(IEnumerable<SoundClip> clips) { }
    public ISoundRun? PlayOnce(SoundClip clip, float volume) => null;
    public ISoundRun? PlayLoop(SoundClip clip, float volume) => new Silence();
    public void Dispose() { }

    sealed class Silence : ISoundRun
    {
        public bool Playing { get; private set; } = true;
        public float Volume { set { } }
        public void Stop() => Playing = false;
    }
}
