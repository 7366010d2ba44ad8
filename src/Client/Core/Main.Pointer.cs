namespace Vexillora.Client.Core;

/// <summary>Part of Main that draws the click marker and the frame rate over all screens.</summary>
public sealed partial class Main
{
    /// <summary>Whether the frame rate is shown. The player can change this in the settings.</summary>
    public static bool showFPS;

    public Element clickMarker = null!, frameRate = null!;

    bool pointerWasDown;

    /// <summary>Time at which the shown frame rate was last updated, in seconds.</summary>
    double shownSince;

    /// <summary>Number of the frame in which the shown frame rate was last updated.</summary>
    long shownFrame;

    void UpdateClickMarker()
    {
        if (frameRate.ActiveSelf != showFPS) frameRate.SetActive(showFPS);
        if (showFPS) CountFrames();

        var ui = GameClient.Interface;
        if (pointerWasDown && !ui.PointerIsDown) MarkClick(ui.Pointer.X, ui.Pointer.Y);
        pointerWasDown = ui.PointerIsDown;
    }

    void CountFrames()
    {
        if (World.Time - shownSince < 1) return;
        frameRate.SetText("Rate", $"{(World.FrameNumber - shownFrame) / (World.Time - shownSince):0}");
        shownSince = World.Time;
        shownFrame = World.FrameNumber;
    }

    /// <summary>Shows a short animation where the player has clicked.</summary>
    void MarkClick(float x, float y)
    {
        const string motion = "ClickMarker";
        World.Tweens.Stop(motion);
        clickMarker.X = x - clickMarker.Width.Units / 2;
        clickMarker.Y = y - clickMarker.Height.Units / 2;
        clickMarker.SetActive(true);
        World.Tweens.Number(Node, 0, 1, .3, t => (clickMarker.Scale, clickMarker.Opacity) = (.3f + .7f * t, 1 - t)).Id(motion)
            .Then(() => clickMarker.SetActive(false));
    }
}
