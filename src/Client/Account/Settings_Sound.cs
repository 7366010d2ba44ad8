namespace Vexillora.Client.Account;

/// <summary>
/// Window with the sound settings. Switches for voices that haven't been recorded are disabled: those of soldiers, and the narrator's in all
/// languages except Hungarian.
/// </summary>
public sealed class Settings_Sound : Component
{
    Switch Toggle_fx = null!, Toggle_music = null!, Toggle_voices = null!, Toggle_narrator = null!;

    protected override void Created()
    {
        SoundManager.LoadPrefs();
        Toggle_fx.Toggle.IsOn = SoundManager.sound_fx;
        Toggle_music.Toggle.IsOn = SoundManager.sound_music;
        var narrated = Lang.langId == "hu";
        Toggle_narrator.Toggle.IsOn = narrated && SoundManager.sound_narrator;
        Toggle_narrator.Toggle.Enabled = narrated;
        Toggle_voices.Toggle.Enabled = false;
    }

    void OnToggle(Toggle toggle)
    {
        switch (toggle.Node.Name)
        {
            case "Toggle_fx": SoundManager.sound_fx = toggle.IsOn; break;
            case "Toggle_music": SoundManager.sound_music = toggle.IsOn; break;
            case "Toggle_voices": SoundManager.sound_voices = toggle.IsOn; break;
            case "Toggle_narrator": SoundManager.sound_narrator = toggle.IsOn; break;
        }
        SoundManager.SavePrefs();
    }

    /// <summary>Closes the window.</summary>
    void OnClick() => Node.Destroy();
}
