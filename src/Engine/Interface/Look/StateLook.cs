namespace Vexillora.Engine;

/// <summary>The look of an element that turns softly from one state into the next.</summary>
sealed class StateLook(string state = "")
{
    const float Press = .06f, Others = .12f;

    BoxStyle? drawn, from;
    float turned = 1;
    Tween? turning;

    public string State { get; private set; } = state;

    public void Turn(Element on, string state)
    {
        if (State == state) return;
        State = state;
        turning?.Stop();
        from = null;
        turned = 1;
        on.LookChanged();
        if (drawn is null || !on.Active || on.World is not { } world) return;
        from = drawn;
        turned = 0;
        turning = world.Tweens.Number(on, 0, 1, state.Contains("pressed") ? Press : Others, t =>
        {
            if (from is null) return; // both looks are the same
            turned = t;
            if (t >= 1) from = null;
            on.LookChanged();
        });
    }

    public BoxStyle Box(Painter painter, string style, string tint)
    {
        var now = painter.Theme.Box(style, State, tint);
        if (from is not null && (from == now || from.Shape != now.Shape)) from = null;
        return drawn = from is null ? now : BoxStyle.Between(from, now, turned);
    }

    public float Reach(Painter painter, string style) => Math.Max(painter.Theme.Box(style, State).Reach, from?.Reach ?? 0);
}
