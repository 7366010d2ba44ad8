namespace Vexillora.Engine;

/// <summary>The current appearance of an element's box. It changes gradually when the element gets another state, such as "pressed".</summary>
sealed class BoxTransition
{
    /// <summary>Duration of the change to the state "pressed", and of the change to any other state.</summary>
    const float PressTime = .06f, OtherTime = .12f; // in seconds

    BoxStyle? drawnStyle, previousStyle;
    /// <summary>Visual state of the element when it was last drawn, such as "hover".</summary>
    string state = "";
    float progress;
    Tween? tween;

    public BoxStyle GetStyle(Element element, Painter painter, InheritedLook inherited)
    {
        var wanted = element.State == "" ? inherited.State : element.State;
        var newStyle = painter.Theme.Box(element.Style, wanted, inherited.Tint);
        if (wanted != state && drawnStyle is not null && CanBlend(drawnStyle, newStyle)) Start(element, drawnStyle, wanted.Contains("pressed") ? PressTime : OtherTime);
        state = wanted;
        drawnStyle = previousStyle is null ? newStyle : BoxStyle.Between(previousStyle, newStyle, progress);
        return drawnStyle;
    }

    static bool CanBlend(BoxStyle from, BoxStyle to) => from != to && from.Shape == to.Shape;

    void Start(Element element, BoxStyle before, float seconds)
    {
        if (element.World is not { } world) return;
        tween?.Stop();
        previousStyle = before;
        progress = 0;
        tween = world.Tweens.Number(element, 0, 1, seconds, t =>
        {
            progress = t;
            if (t >= 1) previousStyle = null;
            element.LookChanged();
        });
    }

    /// <summary>Ends a gradual change at once, so that an element that reappears has its final look.</summary>
    public void End()
    {
        tween?.Stop();
        drawnStyle = null;
        previousStyle = null;
        tween = null;
    }
}
