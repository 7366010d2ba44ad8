using System.Diagnostics;

namespace Vexillora.Engine;

/// <summary>Short notices that the desktop shows beside or over all windows.</summary>
public static class Notices
{
    /// <summary>Shows one; tests put a list in its place. What goes wrong is written down and troubles nobody.</summary>
    public static Action<string, string> Show { get; set; } = (title, text) => Task.Run(() =>
    {
        try
        {
            if (OperatingSystem.IsWindows()) WindowsNotice.Show(title, text);
            else if (OperatingSystem.IsMacOS()) ShowOnMac(title, text);
            else LinuxNotice.Show(title, text);
        }
        catch (Exception e)
        {
            Log.Warn($"The desktop can't show a notice: {e.Message}");
        }
    });

    // The texts are arguments of the little script, never part of it.
    static void ShowOnMac(string title, string text) => Process.Start("osascript",
        ["-e", "on run argv", "-e", "display notification (item 2 of argv) with title (item 1 of argv)", "-e", "end run", title, text]).Dispose();
}
