namespace Vexillora.Client.Core;

/// <summary>Windows over the present screen. Areas give more of them a name here, by an extension of this class.</summary>
public sealed partial class Main
{
    /// <summary>The badge of the running tournament floats over most screens.</summary>
    public Element champTimerBadge = null!;

    public static void CheckAndJumpDailySeasonOffer() => ChangeScene(myData["scores"]["daily_season_offer"].Int > 0 ? "SavePointsScene" : LandingScene);

    /// <summary>Opens a window over the present screen; it ends with that screen.</summary>
    public static void DrawEventWindow(string layout) => OpenWindow(layout);

    public static void Settings_InterMatching_Draw() => OpenSettings("Settings_InterMatching");
    public static void Settings_Sound_Draw() => OpenSettings("Settings_Sound");

    static void OpenSettings(string layout)
    {
        actSettingsDialog?.Destroy();
        actSettingsDialog = OpenWindow(layout);
    }

    /// <summary>Null when there is none of this name.</summary>
    public static Node? OpenWindow(string layout)
    {
        TraceLog("Vexillora.Main.OpenWindow: " + layout);
        if (GameClient.Layouts.MakeScene(layout) is [var window]) return World.Current.ActiveScene.Root.Add(window);
        Log.Warn($"There is no window \"{layout}\".");
        return null;
    }

    /// <summary>What lies under the pointer; the 3D world is only meant when there is nothing.</summary>
    public static Element? GetUIElementUnderPointer()
    {
        var ui = GameClient.Interface;
        return ui.Hit(new(ui.Pointer.X * ui.Scale, ui.Pointer.Y * ui.Scale));
    }
}
