namespace Vexillora.Client.Core;

/// <summary>Part of Main that opens windows. Other folders add methods for their own windows with <c>extension(Main)</c>.</summary>
public sealed partial class Main
{
    /// <summary>Badge over most screens that shows the state of the player's tournament.</summary>
    public Element champTimerBadge = null!;

    /// <summary>
    /// Opens the next screen after a match: the home screen or the player's room. If the match can replace a weaker one in the day's score, the
    /// screen that offers this comes first.
    /// </summary>
    public static void CheckAndJumpDailySeasonOffer() => ChangeScene(myData["scores"]["daily_season_offer"].Int > 0 ? "SavePointsScene" : SceneAfterMatch);

    /// <summary>Opens a window over the current screen, and closes it with that screen.</summary>
    public static void DrawEventWindow(string layout) => OpenWindow(layout);

    /// <summary>Opens the window in which the player chooses whether his opponents may speak other languages.</summary>
    public static void Settings_InterMatching_Draw() => OpenSettings("Settings_InterMatching");
    public static void Settings_Sound_Draw() => OpenSettings("Settings_Sound");

    static void OpenSettings(string layout)
    {
        actSettingsDialog?.Destroy();
        actSettingsDialog = OpenWindow(layout);
    }

    /// <summary>Opens a window over the current screen. Returns null if there is no layout of this name.</summary>
    public static Node? OpenWindow(string layout)
    {
        TraceLog("Vexillora.Main.OpenWindow: " + layout);
        if (GameClient.Layouts.MakeScene(layout) is [var window]) return World.Current.ActiveScene.Root.Add(window);
        Log.Warn($"There is no window \"{layout}\".");
        return null;
    }

    /// <summary>Returns the interface element under the pointer, or null if only the 3D world is there.</summary>
    public static Element? GetUIElementUnderPointer()
    {
        var ui = GameClient.Interface;
        return ui.Hit(new(ui.Pointer.X * ui.Scale, ui.Pointer.Y * ui.Scale));
    }
}
