namespace Vexillora.Client.Core;

/// <summary>Countdown with a clock whose hand turns.</summary>
public sealed class TimeCoundown : Component
{
    /// <summary>End of the countdown in UTC. By default, the next midnight.</summary>
    public DateTime targetTime;

    /// <summary>Angle of the clock's hand, in degrees.</summary>
    public float tick;

    public TimeSpan remainingSpan;

    /// <summary>Remaining time (in spite of the name) in ticks of 100 nanoseconds.</summary>
    public long elapsedTicks;

    public Text label => Node.Need<Text>(nameof(label));
    public Element clockHand => Node.Need<Element>(nameof(clockHand));
    public Element bgRed => Node.Need<Element>(nameof(bgRed));
    public Element bgGreen => Node.Need<Element>(nameof(bgGreen));
    public Element bgBrown => Node.Need<Element>(nameof(bgBrown));

    protected override void Frame()
    {
        var now = GameClient.Options.Clock.GetUtcNow().UtcDateTime;
        remainingSpan = (targetTime == default ? now.Date.AddDays(1) : targetTime) - now;
        elapsedTicks = remainingSpan.Ticks;
        label.Value = Format(remainingSpan);
        // At low graphics quality, the hand moves only once a second to save drawing.
        if (!Quality.Current.AnimatesDecoration) tick = now.Second * 30 % 360;
        clockHand.Rotation = tick;
        if (Quality.Current.AnimatesDecoration) tick = tick + 5 > 360 ? 0 : tick + 5;
    }

    public static string Format(TimeSpan left) => left switch
    {
        { TotalSeconds: < 1 } => "--:--",
        { Days: > 0 } => $"{left.Days}☼{left.Hours}º",
        { Hours: > 0 } => $"{left.Hours}º{left.Minutes}'",
        _ => $"{left.Minutes}'{left.Seconds}\"",
    };

    /// <summary>Logs the server's time, which it sends in answer to a ping.</summary>
    void PingPong(int uts) => Main.TraceLog($"Vexillora.TimeCoundown.PingPong: {uts}");
}
