namespace Vexillora.Engine;

/// <summary>All sound of the program: channels by name, and music that fades over.</summary>
public sealed class SoundMixer(ISoundDevice device, Random? random = null) : IDisposable
{
    readonly Random random = random ?? Random.Shared;
    readonly Dictionary<string, SoundChannel> channels = [];
    readonly List<CrossFade> fades = [];

    /// <summary>Opens this machine's loudspeakers. Where there are none, or when muted, the game plays silently.</summary>
    public static SoundMixer Open(bool mute = false)
    {
        if (!mute && LoudspeakerDevice.Open() is { } device) return new SoundMixer(device);
        Log.Trace(mute ? "Sound is switched off for this run." : "This machine has no sound device: the game plays silently.");
        return new SoundMixer(new SilentDevice());
    }

    /// <summary>The channel of this name; it is there from the first time it is asked for.</summary>
    public SoundChannel this[string name] =>
        channels.TryGetValue(name, out var channel) ? channel : channels[name] = new SoundChannel(device, random);

    /// <summary>Silences everything for a while, such as when the window is minimised; what plays goes on.</summary>
    public bool Hushed { set => device.Volume = value ? 0 : 1; }

    public CrossFade Fade(string one, string other)
    {
        var fade = new CrossFade(this[one], this[other]);
        fades.Add(fade);
        return fade;
    }

    public void Prepare(IEnumerable<SoundClip> clips) => device.Prepare(clips);

    /// <summary>Moves the fades; called once a frame with its length.</summary>
    public void Update(double seconds)
    {
        foreach (var fade in fades) fade.Update((float)seconds);
    }

    public void Dispose() => device.Dispose();
}
