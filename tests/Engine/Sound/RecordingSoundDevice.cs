namespace Vexillora.Engine.Tests;

/// <summary>Sound device for tests that records which sounds are played.</summary>
public sealed class RecordingSoundDevice : ISoundDevice
{
    public readonly List<RecordedPlayback> Started = [];

    public float Volume { get; set; } = 1;

    /// <summary>Sounds that can be heard now, with their volume, such as "a 1, b 0.5".</summary>
    public string AudibleSounds => string.Join(", ", Started.Where(r => r.IsPlaying && r.Volume > 0).Select(r => FormattableString.Invariant($"{r.Clip.Name} {r.Volume:0.##}")));

    public void Prepare(IEnumerable<SoundClip> clips) { }
    public ISoundPlayback? PlayOnce(SoundClip clip, float volume) => Start(clip, volume);
    public ISoundPlayback? PlayLoop(SoundClip clip, float volume) => Start(clip, volume);
    public void Dispose() { }

    RecordedPlayback? Start(SoundClip clip, float volume)
    {
        if (clip.Name == "broken") return null;
        Started.Add(new RecordedPlayback(clip) { Volume = volume });
        return Started[^1];
    }

    public sealed class RecordedPlayback(SoundClip clip) : ISoundPlayback
    {
        public SoundClip Clip => clip;
        public bool IsPlaying { get; private set; } = true;
        public float Volume { get; set; }
        public void Stop() => IsPlaying = false;
    }
}
