namespace Vexillora.Client.Home;

/// <summary>Turns an hourglass icon upside down every few seconds.</summary>
public sealed class TurningGlass : Component
{
    protected override void Created() => World.Tweens.Number(Node, 0, 180, .8, turn => ((Element)Node).Rotation = turn).With(Ease.InOutCubic).After(6).Loop();
}

/// <summary>Swings a bell icon every few seconds, as if it rang.</summary>
public sealed class Ringing : Component
{
    protected override void Created()
    {
        var bell = (Element)Node;
        World.Tweens.Start(bell, new Tween(1.4, () => t => bell.Rotation = 16 * (1 - t) * MathF.Sin(t * MathF.Tau * 4))).With(Ease.Linear).After(5).Loop();
    }
}

/// <summary>Moves a figure up and down every few seconds, as if it peeped out from behind something.</summary>
public sealed class Peeping : Component
{
    /// <summary>Distance in layout units by which the figure moves down to hide.</summary>
    const float Down = 22;

    protected override void Created()
    {
        var head = (Element)Node;
        head.ShiftY = Down;
        World.Tweens.Start(head, new Sequence()
            .Wait(1.5)
            .Add(World.Tweens.Number(head, Down, 0, .5, y => head.ShiftY = y).With(Ease.OutBack))
            .Wait(2.5)
            .Add(World.Tweens.Number(head, 0, Down, .4, y => head.ShiftY = y).With(Ease.InQuad))
            .Wait(2)).Loop();
    }
}

/// <summary>Animates a new tile, which fades in while it swings like a hanging sign.</summary>
public sealed class SwingInAnimation : Component
{
    /// <summary>Largest angle of the swing in degrees.</summary>
    const float MaxAngle = 12; // at larger angles, the edge of the column would cut off the tile

    const float Seconds = 1.3f;

    /// <summary>Seconds until the animation starts.</summary>
    public double After { get; init; }

    /// <summary>Whether the tile begins its swing on the left side.</summary>
    public bool FromLeft { get; init; }

    protected override void Created()
    {
        var sign = (Element)Node;
        var maxAngle = FromLeft ? MaxAngle : -MaxAngle;
        SetAngle(sign, maxAngle);
        sign.Opacity = 0;
        sign.FadeTo(1, .2).After(After);
        World.Tweens.Start(sign, new Tween(Seconds, () => t => SetAngle(sign, Swing(t)))).With(Ease.Linear).After(After);

        float Swing(float t) => maxAngle * (1 - t) * (1 - t) * MathF.Cos(t * MathF.Tau * 2.25f);
    }

    /// <summary>Rotates a tile around the middle of its top edge. "turn" is the angle in degrees.</summary>
    static void SetAngle(Element sign, float turn)
    {
        var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
        var half = sign.Height.Units / 2;
        sign.Rotation = turn;
        sign.ShiftX = -sin * half;
        sign.ShiftY = (cos - 1) * half;
    }
}
