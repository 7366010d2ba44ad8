namespace Vexillora.Engine.Tests;

/// <summary>Sound device for tests that records which sounds are played.</summary>
public sealed class HeardDevice : ISoundDevice
{
    public readonly List<Run> Started = [];

    public float Volume { get; set; } = 1;

    /// <summary>Sounds that can be heard now, with their volume, such as "a 1, b 0.5".</summary>
    public string Heard => string.Join(", ", Started.Where(r => r.IsPlaying && r.Volume > 0).Select(r => FormattableString.Invariant($"{r.Clip.Name} {r.Volume:0.##}")));

    public void Prepare(IEnumerable<SoundClip> clips) { }
    public ISoundPlayback? PlayOnce(SoundClip clip, float volume) => Start(clip, volume);
    public ISoundPlayback? PlayLoop(SoundClip clip, float volume) => Start(clip, volume);
    public void Dispose() { }

    Run? Start(SoundClip clip, float volume)
    {
        if (clip.Name == "broken") return null;
        Started.Add(new Run(clip) { Volume = volume });
        return Started[^1];
    }

    public sealed class Run(SoundClip clip) : ISoundPlayback
    {
        public SoundClip Clip => clip;
        public bool IsPlaying { get; private set; } = true;
        public float Volume { get; set; }
        public void Stop() => IsPlaying = false;
    }
}
