namespace Vexillora.Engine;

/// <summary>All sound of the program: named channels, and cross-fades between them.</summary>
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

    /// <summary>The channel with this name, created on first use.</summary>
    public SoundChannel this[string name] =>
        channels.TryGetValue(name, out var channel) ? channel : channels[name] = new SoundChannel(device, random);

    /// <summary>Mutes everything, for example while the window is minimised. All clips continue silently.</summary>
    public bool Muted { set => device.Volume = value ? 0 : 1; }

    /// <summary>Creates a cross-fade between the channels with these names.</summary>
    public CrossFade Fade(string first, string second)
    {
        var fade = new CrossFade(this[first], this[second]);
        fades.Add(fade);
        return fade;
    }

    public void Prepare(IEnumerable<SoundClip> clips) => device.Prepare(clips);

    /// <summary>Advances the cross-fades; called once per frame with its length in seconds.</summary>
    public void Update(double seconds)
    {
        foreach (var fade in fades) fade.Update((float)seconds);
    }

    public void Dispose() => device.Dispose();
}
