using System.Reflection;
using System.Text.Json;

namespace Vexillora.Client.Core;

/// <summary>
/// Plays all sounds of the game. Callers pass a clip (a field of <see cref="instance"/>) to the static methods, which respect the player's sound
/// settings.
/// </summary>
public sealed class SoundManager : Component
{
    /// <summary>Folder with the sound files and the lists of clips and volumes.</summary>
    static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "Assets", "Sounds");

    /// <summary>
    /// Whether effects, music, soldiers' voices and the narrator are on. The game has no soldiers' voices, so they are switched off at the start.
    /// </summary>
    public static bool sound_fx = true, sound_music = true, sound_voices = true, sound_narrator = true;

    /// <summary>The sound manager in use. Until it has started, an empty one without clips, so that calls do nothing.</summary>
    public static SoundManager instance { get; private set; } = new();

    /// <summary>The narrator's clips; empty until the sound manager has started.</summary>
    public static Voices voices { get; private set; } = new();

    CrossFade? music;
    readonly Dictionary<string, SoundClip> files = [];

    /// <summary>Mixer that plays all sounds. By default, it has a silent device.</summary>
    public SoundMixer Mixer { get; set; } = new(new SilentDevice());

    CrossFade Music => music ??= Mixer.Fade("music", "music before");

    /// <summary>Channel for effects, such as the sound of a click.</summary>
    public SoundChannel audioSource => Mixer["effects"];
    public SoundChannel audioSourceTimer => Mixer["timer"];
    public SoundChannel musicSource => Music.Current;
    public SoundChannel musicFadeSource => Music.Previous;
    public SoundChannel soldierSource => Mixer["soldiers"];
    public SoundChannel ambientSource => Mixer["ambience"];
    public SoundChannel narratorSource => Mixer["narrator"];

    // The clips, which clips.json assigns by these names. A clip that is null makes no sound.
    public SoundClip? clickSound, clickListSound, clickPortalSound, startBoosterSound, notifGiftSound, notifMessageSound,
        newMessageSound, hornSound, nailSound, magicCardSound, cardTurnSound, booster_raktaron_fx, marketplace_coin_fx, pontcsere_vegrehajtasa_fx,
        temakor_kizarasa_fx, reward_zene_fx, hetzaras_zene_fx, szezonzaras_zene_fx, szintlepes_pajzs_megjelenik_fx,
        szintlepes_katona_villam_fx, menuMusic, menuStartMusic, defaultMusic, compAmbient, roundBarSound, mySelection,
        boosterWingsSound, questionDisappearSound, beepShortSound, beepLongSound, TimerSound, TimerTippSound, boosterHalfSound,
        boosterAnswSound, boosterAvgSound, boosterRangSound, drawSound, kard_suhintas_fx, kard_csattan_fx,
        dontetlen_katona_tapsol_fx, teleport_fx, arrow1Sound, arrow2Sound, sotet_nagyur_merges_fx, sotet_nagyur_orul_fx;

    /// <summary>
    /// Groups of clips, of which a random one is played. The first two are for cards that appear, and for cards that the player collects.
    /// </summary>
    public SoundClip[]? kartya_megjelenik_fx, kartya_begyujtese_fx, castleAppearSounds, castleCollapseSounds, boosterBuildSounds,
        questionAppearSounds, goodAnswerSounds, wrongAnswerSounds, quillSounds;

    /// <summary>
    /// Sounds of a soldier who cheers after a victory, is hit, and falls to the ground: one for a man, then one for a woman. The game has no such
    /// sounds, so these are null.
    /// </summary>
    public SoundClip[]? gyoztes_katona_orul_fx, eltalalt_katona_fx, katona_foldre_esik_fx;

    /// <summary>
    /// Soldiers' voices for the default emotes, for further emotes, and for those of VIPs (paying players). The game has no such sounds, so these are
    /// null.
    /// </summary>
    public SoundClip[]? maleDefaultSounds, femaleDefaultSounds, maleEmoteSounds, femaleEmoteSounds, maleVIPSounds, femaleVIPSounds;

    /// <summary>Clips of the Hungarian narrator, the only one.</summary>
    public Voices hu_voice = new();

    /// <summary>The narrator's announcements of the phases of a match.</summary>
    public sealed class Voices
    {
        /// <summary>Announces that the castles appear.</summary>
        public SoundClip? bases;
        /// <summary>Announces that free land is distributed.</summary>
        public SoundClip? spreading;
        /// <summary>Announces that the rest of the free land is distributed.</summary>
        public SoundClip? expand;
        /// <summary>Announces the war, in which players attack each other.</summary>
        public SoundClip? battle;
    }

    protected override void Created()
    {
        FillClips();
        SoundClip?[] loops = [menuMusic, menuStartMusic, defaultMusic, compAmbient, TimerSound, TimerTippSound];
        Mixer.Prepare(files.Values.Except(loops.OfType<SoundClip>()));
    }

    protected override void FirstFrame()
    {
        instance = this;
        voices = hu_voice;
        LoadPrefs();
        PlayMusic(menuMusic);
    }

    protected override void Frame()
    {
        Music.IsAudible = sound_music && !isMusicPaused;
        Mixer.Update(World.FrameTime);
    }

    /// <summary>Whether the music is paused, such as while a video is shown.</summary>
    [ResetOn(ResetEvent.ClientEnd)] public static bool isMusicPaused;

    public static void Play(SoundClip? clip) => instance.audioSource.PlayOnce(clip);

    /// <summary>Plays a random clip from a group.</summary>
    public static void Play(SoundClip[]? clips)
    {
        if (sound_fx) instance.audioSource.PlayOneOf(clips);
    }

    public static void PlayNarration(SoundClip? clip)
    {
        if (sound_narrator) instance.narratorSource.PlayOnce(clip);
    }

    public static void PlayVoice(SoundClip? clip)
    {
        if (sound_voices) instance.soldierSource.PlayOnce(clip);
    }

    /// <summary>Plays a sound of a soldier: the first clip for a man, or the second one if "gender" is "female".</summary>
    public static void SoldierPlay(SoundClip[]? clips, string gender)
    {
        if (!sound_voices || clips is not { Length: >= 2 }) return;
        var clip = clips[gender == "female" ? 1 : 0];
        instance.soldierSource.PlayOnce(clip);
        Log.Trace(clip.Name);
    }

    /// <summary>Plays the voice of a soldier who performs an emote (an animation that the player has chosen).</summary>
    /// <param name="id">Index of the emote among those of its type.</param>
    /// <param name="sex">"male" or "female".</param>
    /// <param name="type">0 for default emotes, 1 for further ones, 2 for those of VIPs (paying players).</param>
    public static void EmotePlay(int id, string sex, int type)
    {
        var i = instance;
        var woman = sex == "female";
        var clips = type switch
        {
            0 => woman ? i.femaleDefaultSounds : i.maleDefaultSounds,
            1 => woman ? i.femaleEmoteSounds : i.maleEmoteSounds,
            _ => woman ? i.femaleVIPSounds : i.maleVIPSounds,
        };
        PlayVoice(clips?.ElementAtOrDefault(id));
    }

    /// <summary>
    /// Plays the ticking clock of a question with four answers, or of one with a number to guess if "tipp" is true. Has no effect, because the game
    /// has no such sounds.
    /// </summary>
    public static void StartTimer(bool tipp) => instance.audioSourceTimer.Play(tipp ? instance.TimerTippSound : instance.TimerSound);
    /// <summary>Stops the sound of the ticking clock.</summary>
    public static void StopTimer() => instance.audioSourceTimer.Stop();

    /// <summary>
    /// Plays music or another loop on a channel, by default the one for music. If the clip is playing already, it continues; null
    /// stops the channel.
    /// </summary>
    public static void PlayMusic(SoundClip? clip, SoundChannel? source = null) => (source ?? instance.musicSource).Play(clip);

    /// <summary>Plays one of several pieces of music. "id" can be any number from 0; equal numbers choose the same piece.</summary>
    public static void PlayMusic(SoundClip[] clips, int id) => PlayMusic(clips[id % clips.Length]);

    /// <summary>Cross-fades to other music within a second; null fades out.</summary>
    public static void FadeMusic(SoundClip? clip) => instance.Music.SwitchTo(clip);

    /// <summary>Cross-fades to one of several pieces of music. "id" can be any number from 0; equal numbers choose the same piece.</summary>
    public static void FadeMusic(SoundClip[] clips, int id) => FadeMusic(clips[id % clips.Length]);

    /// <summary>Cross-fades to the music of the menus, and ends the other sounds of a match: the noise of the battle and the ticking clock.</summary>
    public static void ReturnToMenuMusic()
    {
        FadeMusic(instance.menuMusic);
        StopTimer();
        PlayMusic(null, instance.ambientSource);
    }

    public static void LoadPrefs()
    {
        Read("sound_fx", ref sound_fx);
        Read("sound_music", ref sound_music);
        Read("sound_voices", ref sound_voices);
        Read("sound_narrator", ref sound_narrator);
        instance.UpdateSettings();

        static void Read(string key, ref bool on)
        {
            var word = Storage.Settings.Text(key);
            if (word is "enabled" or "disabled") on = word == "enabled";
        }
    }

    public static void SavePrefs()
    {
        Write("sound_fx", sound_fx);
        Write("sound_music", sound_music);
        Write("sound_voices", sound_voices);
        Write("sound_narrator", sound_narrator);
        Storage.Settings.Flush();
        instance.UpdateSettings();

        static void Write(string key, bool on) => Storage.Settings.Set(key, on ? "enabled" : "disabled");
    }

    public void UpdateSettings()
    {
        sound_voices = false; // soldiers have no voices, whatever the stored setting says
        audioSource.Volume = audioSourceTimer.Volume = ambientSource.Volume = sound_fx ? 1 : 0;
        musicSource.Volume = sound_music ? 1 : 0;
        soldierSource.Volume = sound_voices ? .3f : 0;
        narratorSource.Volume = sound_narrator ? 1 : 0;
    }

    /// <summary>Assigns the sound files listed in clips.json to the fields of the same names.</summary>
    void FillClips()
    {
        JsonValue list, volumes;
        try
        {
            list = JsonValue.Parse(File.ReadAllText(Path.Combine(Folder, "clips.json")));
            volumes = JsonValue.Parse(File.ReadAllText(Path.Combine(Folder, "volumes.json")));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            Log.Warn($"The game has no sounds, because their list in {Folder} can't be read: {e.Message}");
            return;
        }
        foreach (var (name, entry) in list.Members)
        {
            if (typeof(Voices).GetField(name) is { } spoken) spoken.SetValue(hu_voice, Clip(entry));
            else if (GetType().GetField(name, BindingFlags.Instance | BindingFlags.Public) is { } slot)
                slot.SetValue(this, slot.FieldType == typeof(SoundClip) ? Clip(entry) : entry.Select(Clip).ToArray());
            else Log.Warn($"clips.json: there is no clip '{name}'.");
        }

        SoundClip Clip(JsonValue file)
        {
            var volume = volumes.Has(file.Text) ? volumes[file.Text].Float : 1;
            return files[file.Text] = new SoundClip(Path.Combine(Folder, file.Text + ".ogg"), volume);
        }
    }
}
