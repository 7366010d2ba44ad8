namespace Vexillora.Engine;

/// <summary>A text that counts down the remaining time, even while it is hidden.</summary>
public class Countdown(string name = "") : Text(name), ICallsHandlers
{
    double secondsLeft;
    string handler = "";
    Tween? tween;

    /// <summary>Remaining seconds. Setting it restarts the countdown.</summary>
    public double SecondsLeft
    {
        get => secondsLeft;
        set
        {
            tween?.Stop();
            Show(Math.Max(0, value));
            tween = (World ?? World.Current).Tweens.Start(this, new Tween(secondsLeft, () => t => Show(value * (1 - t)))).With(Ease.Linear).Then(End);
        }
    }

    public event Action? Ended;

    /// <summary>Function that converts the remaining time to the text that is shown, such as "1:05".</summary>
    public Func<TimeSpan, string> Format { get; set; } = time =>
        time.TotalHours >= 1 ? $"{(int)time.TotalHours}:{time.Minutes:00}:{time.Seconds:00}" : $"{time.Minutes}:{time.Seconds:00}";

    /// <summary>Sets the remaining time and shows it rounded up to whole seconds, so that "0:00" appears only at the end.</summary>
    void Show(double seconds)
    {
        secondsLeft = seconds;
        Value = Format(TimeSpan.FromSeconds(Math.Ceiling(seconds - 1e-6)));
    }

    void End()
    {
        Ended?.Invoke();
        Handlers.Call(this, handler, this);
    }

    IEnumerable<string> ICallsHandlers.Handlers => handler == "" ? [] : [handler];

    protected internal override bool SetAttribute(string attribute, string value)
    {
        switch (attribute)
        {
            case "seconds": SecondsLeft = Theme.Number(value); break;
            case "end": handler = value; break;
            default: return base.SetAttribute(attribute, value);
        }
        return true;
    }

    protected override void Copied()
    {
        base.Copied();
        (tween, Ended) = (null, null);
    }
}
