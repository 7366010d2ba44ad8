namespace Vexillora.Client.Core;

/// <summary>Panel that shows the latest log lines inside the game, for testers.</summary>
public sealed class Reporter : Component
{
    const int MaxLines = 300;

    static readonly Queue<string> logLines = new();

    Element ReporterPanel = null!, ReporterButton = null!;
    VirtualList ReporterLines = null!;
    /// <summary>Hash code of the last log line that is shown, to notice new lines.</summary>
    int shown;

    /// <summary>Adds a line to the log that testers can read inside the game. Can be called from any thread.</summary>
    public static void AddLine(string line)
    {
        lock (logLines)
        {
            logLines.Enqueue(line);
            if (logLines.Count > MaxLines) logLines.Dequeue();
        }
    }

    /// <summary>Opens or closes the panel with the log.</summary>
    void Toggle()
    {
        ReporterPanel.SetActive(!ReporterPanel.ActiveSelf);
        ReporterButton.MoveToFront();
        Draw();
    }

    protected override void Frame()
    {
        if (ReporterPanel.Active && World.FrameNumber % 15 == 0) Draw();
    }

    /// <summary>Shows the latest log lines if there are new ones.</summary>
    void Draw()
    {
        string[] lines;
        lock (logLines) lines = [.. logLines];
        var now = lines.LastOrDefault("").GetHashCode();
        if (now == shown) return;
        shown = now;
        ReporterLines.Fill("line", lines, (row, line) => ((Text)row).Value = line.Length > 500 ? line[..500] + "…" : line);
        ReporterLines.JumpTo(lines.Length - 1, 1);
    }
}
