using Vexillora.Client.Places;

namespace Vexillora.Client.Economy;

/// <summary>
/// Shows an advertisement as a short puppet play that covers the whole window. A rewarded video earns its reward after 15 seconds; an advertisement
/// after a match can be closed after 5.
/// </summary>
public sealed class AdTheatre : Component
{
    /// <summary>Length of the whole puppet play, in seconds.</summary>
    const double PlaySeconds = 15;

    /// <summary>Seconds for which each line of the puppet play is shown.</summary>
    const double LineSeconds = 4;

    /// <summary>Seconds until an advertisement after a match can be closed.</summary>
    const double SecondsBeforeClose = 5;

    /// <summary>Seconds in which the theatre's curtain opens, before the puppets speak.</summary>
    const double CurtainSeconds = 1.6;

    /// <summary>
    /// Puppet plays that are shown as advertisements, a different one each day. Each line of a play has the puppet who speaks and a text key.
    /// </summary>
    static readonly (string Speaker, string Key)[][] plays =
    [
        [("baker", "ad_baker_1"), ("roofer", "ad_roofer_1"), ("baker", "ad_baker_2")],
        [("baker", "ad_goose_1"), ("roofer", "ad_goose_2"), ("baker", "ad_goose_3")],
        [("baker", "ad_bread_1"), ("roofer", "ad_bread_2"), ("baker", "ad_bread_3")],
        [("roofer", "ad_ladder_1"), ("baker", "ad_ladder_2"), ("roofer", "ad_ladder_3")],
        [("baker", "ad_pie_1"), ("roofer", "ad_pie_2"), ("baker", "ad_pie_3")],
    ];

    /// <summary>Whether the player gets a reward for watching the current advertisement.</summary>
    static bool isRewarded;

    /// <summary>Callbacks of the current advertisement; null if there is none. The music is paused while this is set.</summary>
    static AdEvents? events
    {
        get;
        set
        {
            field = value;
            SoundManager.isMusicPaused = value is not null;
        }
    }

    PuppetShow show = null!;
    Element Speech = null!, closeBtn = null!;
    Text Words = null!;

    /// <summary>Screens that were hidden when the advertisement started. They are shown again when it ends.</summary>
    Scene[] hiddenScreens = [];

    /// <summary>Time at which the puppet play began (see <see cref="World.Time"/>).</summary>
    double started;

    (string Speaker, string Key)[] lines = [];

    public static void Open(bool isRewarded, AdEvents events)
    {
        AdTheatre.isRewarded = isRewarded;
        AdTheatre.events = events;
        Main.LoadOnTop(nameof(AdTheatre));
    }

    protected override void Created()
    {
        hiddenScreens = [.. World.Scenes.Where(scene => scene != Node.Scene && scene.IsShown)];
        foreach (var scene in hiddenScreens) scene.IsShown = false;
        closeBtn.SetActive(isRewarded);
    }

    protected override void FirstFrame()
    {
        started = World.Time;
        var today = DateOnly.FromDateTime(GameClient.Options.Clock.GetUtcNow().UtcDateTime);
        lines = plays[today.DayNumber % plays.Length];
        show.Open();
        events?.Opened();
    }

    protected override void Frame()
    {
        var passed = World.Time - started;
        show.Candle = (float)(1 - passed / PlaySeconds);
        if (passed > SecondsBeforeClose) closeBtn.SetActive(true);
        ShowLine((int)Math.Floor((passed - CurtainSeconds) / LineSeconds));
        if (passed < PlaySeconds) return;
        if (isRewarded) events?.Earned();
        OnCloseClick();
    }

    void ShowLine(int line)
    {
        var speaks = line >= 0 && line < lines.Length;
        Speech.SetActive(speaks);
        var speaker = speaks ? lines[line].Speaker : "";
        if (speaks) Words.SetKey(lines[line].Key);
        else if (line == lines.Length && show.Speaker != "") show.Bow();
        show.Speaker = speaker;
    }

    void OnCloseClick()
    {
        var finished = events;
        events = null;
        World.Unload(nameof(AdTheatre));
        finished?.Closed();
    }

    /// <summary>
    /// Shows the screens again that were hidden during the advertisement. If it was interrupted, for example by the start of a match, reports a
    /// failure.
    /// </summary>
    protected override void Destroyed()
    {
        foreach (var scene in hiddenScreens) scene.IsShown = true;
        var interrupted = events;
        events = null;
        interrupted?.FailedToOpen("interrupted");
    }
}
