namespace Vexillora.Engine.Tests;

public class SoundMixerTests
{
    static readonly SoundClip A = new("a.ogg"), B = new("b.ogg"), C = new("c.ogg"), Quiet = new("quiet.ogg", .5f), Broken = new("broken.ogg");

    readonly RecordingSoundDevice device = new();
    readonly SoundMixer mixer;

    public SoundMixerTests() => mixer = new SoundMixer(device, new Random(1));

    [Fact]
    public void A_channel_plays_one_loop_and_many_short_sounds_at_its_volume()
    {
        var channel = mixer["effects"];
        channel.Play(A);
        channel.Play(A); // continues and isn't started again
        channel.PlayOnce(Quiet);
        channel.PlayOnce(Quiet);
        Assert.Equal("a 1, quiet 0.5, quiet 0.5", device.AudibleSounds);
        channel.Volume = .5f;
        mixer["other"].PlayOnce(B);
        Assert.Equal("a 0.5, quiet 0.25, quiet 0.25, b 1", device.AudibleSounds);
        channel.Play(null);
        Assert.Equal("quiet 0.25, quiet 0.25, b 1", device.AudibleSounds);
        Assert.False(channel.IsPlaying);
        channel.Play(A);
        Assert.True(channel.IsPlaying);
        channel.Play(C);
        Assert.Equal("quiet 0.25, quiet 0.25, b 1, c 0.5", device.AudibleSounds);
    }

    [Fact]
    public void Music_crossfades_within_a_second()
    {
        var music = mixer.Fade("music", "before");
        music.Current.Play(A);
        Step(1, "a 1");
        music.SwitchTo(A);
        Step(0, "a 1"); // A is playing already, so it doesn't fade in again
        music.SwitchTo(B);
        Step(.25, "a 0.75, b 0.25");
        Step(.25, "a 0.5, b 0.5");
        music.SwitchTo(C); // there are only two channels: C takes A's, and B fades out from its current volume
        Step(.25, "b 0.25, c 0.25");
        Step(1, "c 1");
        music.SwitchTo(B); // B has continued silently, so it isn't started again
        Step(1, "b 1");
        Assert.Equal(3, device.Started.Count);
        music.IsAudible = false;
        music.SwitchTo(A);
        Step(.5, "b 0.5");
        Step(1, "");
        music.IsAudible = true;
        Step(1, "a 1");

        void Step(double seconds, string heard)
        {
            mixer.Update(seconds);
            Assert.Equal(heard, device.AudibleSounds);
        }
    }

    [Fact]
    public void One_of_several_sounds_is_chosen_at_random()
    {
        var channel = mixer["effects"];
        for (var i = 0; i < 60; i++) channel.PlayOneOf([A, B, C]);
        Assert.All(new[] { A, B, C }, clip => Assert.InRange(device.Started.Count(r => r.Clip == clip), 8, 40));
        channel.PlayOneOf([]);
        channel.PlayOneOf(null);
        Assert.Equal(60, device.Started.Count);
    }

    [Fact]
    public void A_broken_sound_file_doesnt_affect_other_sounds()
    {
        var channel = mixer["effects"];
        channel.PlayOnce(Broken);
        channel.Play(Broken);
        Assert.False(channel.IsPlaying);
        channel.Play(A);
        channel.PlayOnce(B);
        Assert.Equal("a 1, b 1", device.AudibleSounds);
    }

    [Fact]
    public void The_mixer_works_without_a_sound_device()
    {
        var lines = new List<string>();
        Log.Sink = lines.Add;
        using var silent = SoundMixer.Open(mute: true);
        var music = silent.Fade("music", "before");
        music.SwitchTo(A);
        silent["effects"].PlayOnce(B);
        silent.Update(1);
        Assert.True(music.Current.IsPlaying && music.Current.Clip == A && music.Current.Volume == 1);
        silent.Muted = true;
        Log.Sink = null;
        Assert.Single(lines);
    }
}
