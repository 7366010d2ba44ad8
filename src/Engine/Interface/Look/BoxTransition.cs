namespace Vexillora.Engine;

/// <summary>The current appearance of an element's box. It changes gradually when the element gets another state, such as "pressed".</summary>
sealed class BoxTransition
{
    const float Press = .06f, Others = .12f;

    BoxStyle? drawn, from;
    string state = "";
    float turned;
    Tween? turning;

    public BoxStyle Box(Element on, Painter painter, InheritedLook inherited)
    {
        var wanted = on.State == "" ? inherited.State : on.State;
        var now = painter.Theme.Box(on.Style, wanted, inherited.Tint);
        if (wanted != state && drawn is not null && CanTurn(drawn, now)) Turn(on, drawn, wanted.Contains("pressed") ? Press : Others);
        state = wanted;
        drawn = from is null ? now : BoxStyle.Between(from, now, turned);
        return drawn;
    }

    static bool CanTurn(BoxStyle before, BoxStyle now) => before != now && before.Shape == now.Shape;

    void Turn(Element on, BoxStyle before, float seconds)
    {
        if (on.World is not { } world) return;
        turning?.Stop();
        from = before;
        turned = 0;
        turning = world.Tweens.Number(on, 0, 1, seconds, t =>
        {
            turned = t;
            if (t >= 1) from = null;
            on.LookChanged();
        });
    }

    /// <summary>Ends a gradual change at once, so that an element that reappears has its final look.</summary>
    public void Forget()
    {
        turning?.Stop();
        drawn = null;
        from = null;
        turning = null;
    }
}
