using System.Diagnostics;

namespace Vexillora.Engine;

/// <summary>Shows notifications on the desktop, outside the game's window.</summary>
public static class DesktopNotifications
{
    /// <summary>Shows a notification in the background; errors are only logged. Tests replace this action to see the texts.</summary>
    public static Action<string, string> Show { get; set; } = (title, text) => Task.Run(() =>
    {
        try
        {
            if (OperatingSystem.IsWindows()) WindowsNotifications.Show(title, text);
            else if (OperatingSystem.IsMacOS()) ShowOnMac(title, text);
            else LinuxNotifications.Show(title, text);
        }
        catch (Exception e)
        {
            Log.Warn($"The desktop can't show a notification: {e.Message}");
        }
    });

    // The texts are passed as arguments, so that they can't be run as a part of the script.
    static void ShowOnMac(string title, string text) => Process.Start("osascript",
        ["-e", "on run argv", "-e", "display notification (item 2 of argv) with title (item 1 of argv)", "-e", "end run", title, text]).Dispose();
}
