using System.Diagnostics;

namespace Vexillora.Client.Core;

/// <summary>
/// Screen that shows what the client is doing while it starts, connects, logs in or waits for a match. If nothing happens for too
/// long, a message lets the player leave.
/// </summary>
public sealed class WaitingScene : Component
{
    /// <summary>Callback id of the message box that tells the player that the server doesn't answer.</summary>
    public const string TimeoutCallbackId = "NOTHING_HAPPENS";

    public Text infoPanelField = null!;

    /// <summary>Text to show on the screen. If it is empty, the screen shows what the client is doing.</summary>
    public string infoPanelText = "";

    /// <summary>
    /// States in which the client may stay for any time, such as while the window is minimised. They don't lead to a timeout message.
    /// </summary>
    static readonly string[] statesWithoutTimeout = ["", "ON_APPLICATION_PAUSED", "VERSION_CHECK_FAIL", "WAITING_FOR_WAITING_SCREEN"];

    (string State, string Text) lastState;

    /// <summary>Time at which the client last made progress with starting or connecting, from Stopwatch.GetTimestamp.</summary>
    long lastChange;

    Element infoPanel = null!;
    Icon Hourglass = null!;

    protected override void Created() =>
        World.Tweens.Number(Hourglass, 0, 180, .7, t => Hourglass.Rotation = t).With(Ease.InOutCubic).After(1).Loop();

    protected override void Frame()
    {
        infoPanelField.Value = infoPanelText != "" ? infoPanelText : Main.clientStateText;
        infoPanel.SetActive(infoPanelField.Value != "");
        CheckTimeout();
    }

    void CheckTimeout()
    {
        var now = (Main.clientState, Main.clientStateText);
        var isPlayerAsked = World.IsOpen(nameof(AlertDialog)) || World.All<ISpeaks>().Any(component => component.IsSpeaking);
        if (now != lastState || statesWithoutTimeout.Contains(Main.clientState) || isPlayerAsked)
        {
            lastState = now;
            lastChange = Stopwatch.GetTimestamp();
            return;
        }
        if (Stopwatch.GetElapsedTime(lastChange) < 1.3 * ConnectionManager.AnswerTimeout) return; // ConnectionManager's own time limit ends earlier
        lastChange = Stopwatch.GetTimestamp();
        Main.AlertDraw("", Lang.Get("server_silent"), true, false, TimeoutCallbackId);
    }

    /// <summary>Closes the message box that appears when the server doesn't answer, if it is still open.</summary>
    protected override void Destroyed() => Main.WithdrawAlert(TimeoutCallbackId);
}
