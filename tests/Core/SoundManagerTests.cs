using Vexillora.Engine.Tests;

namespace Vexillora.Core.Tests;

public sealed class SoundManagerTests : IDisposable
{
    static readonly string[] Keys = ["sound_fx", "sound_music", "sound_voices", "sound_narrator"];

    readonly World world = new();
    readonly RecordingSoundDevice device = new();

    public SoundManagerTests() => Dispose();

    /// <summary>Resets the sound switches and their stored settings, which all tests share. Runs before and after each test.</summary>
    public void Dispose()
    {
        foreach (var key in Keys) Storage.Settings.Delete(key);
        SoundManager.sound_fx = SoundManager.sound_music = SoundManager.sound_voices = SoundManager.sound_narrator = true;
    }

    SoundManager Start()
    {
        var node = world.PersistentScene.Root.Add(new Node("Main"));
        node.Add<SoundManager>(s => s.Mixer = new SoundMixer(device));
        world.Step(0);
        return SoundManager.instance;
    }

    [Fact]
    public void Every_listed_sound_has_its_file_and_every_file_is_listed()
    {
        var folder = Path.Combine(AppContext.BaseDirectory, "Assets", "Sounds");
        var warnings = new List<string>();
        Log.Sink = warnings.Add;
        Start();
        Log.Sink = null;
        Assert.Empty(warnings);
        var listed = JsonValue.Parse(File.ReadAllText(Path.Combine(folder, "clips.json"))).Members
            .SelectMany(m => m.Value.Kind == JsonKind.Array ? m.Value.Select(v => v.Text) : [m.Value.Text]).Order();
        var files = Directory.GetFiles(folder, "*.ogg", SearchOption.AllDirectories)
            .Select(f => Path.ChangeExtension(Path.GetRelativePath(folder, f), null).Replace('\\', '/')).Order();
        Assert.Equal(files, listed);
    }

    [Fact]
    public void Menu_music_plays_at_the_start_and_stored_switches_apply()
    {
        Storage.Settings.Set("sound_fx", "disabled");
        Storage.Settings.Set("sound_music", "loud"); // an unknown value leaves the switch as it was
        Storage.Settings.Set("sound_voices", "enabled");
        var sound = Start();
        Assert.Equal("menu 1", device.AudibleSounds);
        Assert.Equal((false, true, false, true), (SoundManager.sound_fx, SoundManager.sound_music, SoundManager.sound_voices, SoundManager.sound_narrator));

        SoundManager.Play(sound.goodAnswerSounds); // a list of clips isn't even started while effects are off
        SoundManager.PlayVoice(sound.clickSound);
        SoundManager.SoldierPlay([sound.clickSound!, sound.clickListSound!], "female");
        Assert.Single(device.Started);
        SoundManager.Play(sound.clickSound); // a single clip is started even while effects are off, but silently
        SoundManager.PlayMusic(sound.compAmbient, sound.ambientSource);
        SoundManager.PlayNarration(SoundManager.voices.battle);
        Assert.Equal(4, device.Started.Count);
        Assert.StartsWith("menu 1, battle ", device.AudibleSounds);

        SoundManager.sound_fx = SoundManager.sound_voices = true;
        SoundManager.sound_music = SoundManager.sound_narrator = false;
        SoundManager.SavePrefs();
        Assert.Equal("button_click 1, battlefield 1", device.AudibleSounds);
        Assert.Equal(["enabled", "disabled", "enabled", "disabled"], Keys.Select(Storage.Settings.Text));
        Assert.False(SoundManager.sound_voices);
    }

    [Fact]
    public void Music_crossfades_unless_it_is_switched_off()
    {
        var sound = Start();
        SoundManager.FadeMusic(sound.defaultMusic);
        world.Step(.25);
        Assert.Equal("menu 0.75, match 0.25", device.AudibleSounds);
        SoundManager.FadeMusic(sound.defaultMusic);
        world.Step(1);
        Assert.Equal("match 1", device.AudibleSounds);
        SoundManager.sound_music = false;
        SoundManager.SavePrefs();
        SoundManager.FadeMusic([sound.defaultMusic!, sound.menuStartMusic!], 3);
        world.Step(1);
        Assert.Equal(("", sound.menuStartMusic), (device.AudibleSounds, sound.musicSource.Clip));
    }

    [Fact]
    public void Sounds_can_be_requested_before_the_manager_has_started()
    {
        SoundManager.Play(SoundManager.instance.clickSound);
        SoundManager.StartTimer(true);
        SoundManager.StopTimer();
        SoundManager.EmotePlay(3, "female", 1);
    }
}
