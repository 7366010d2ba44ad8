namespace Vexillora.Client.Core;

/// <summary>Base of simple animations for interface elements. They restart whenever the element is shown.</summary>
public abstract class PictureMotion : Component
{
    protected Element Target => (Element)Node;

    /// <summary>Returns the number in the "arg" attribute of the element's layout, or "defaultValue" if there is none.</summary>
    protected float Amount(float defaultValue) => Target.Argument == "" ? defaultValue : Theme.Number(Target.Argument);
}

/// <summary>Makes the element's children pop up one after another. The layout attribute "arg" sets the seconds between them.</summary>
public sealed class Springing : PictureMotion
{
    protected override void Shown()
    {
        var after = .25f;
        foreach (var part in Target.Elements)
        {
            part.Scale = 0;
            part.ScaleTo(1, .4).With(Ease.OutBack).After(after);
            after += Amount(.14f);
        }
    }
}

/// <summary>Makes the element's children rise into place one after another. The layout attribute "arg" sets the seconds between them.</summary>
public sealed class Rising : PictureMotion
{
    /// <summary>Distance below their final position at which the children start, in layout units.</summary>
    const float From = 46;

    protected override void Shown()
    {
        var after = .3f;
        foreach (var part in Target.Elements)
        {
            part.ShiftY = From;
            part.MoveTo(0, 0, .45).With(Ease.OutBack).After(after);
            after += Amount(.12f);
        }
    }
}

/// <summary>Swings the element from side to side endlessly. The layout attribute "arg" sets the largest angle in degrees.</summary>
public sealed class Swaying : PictureMotion
{
    protected override void Shown()
    {
        var maxAngle = Amount(6);
        Target.Rotation = -maxAngle;
        Target.RotateTo(maxAngle, 1.6).With(Ease.InOutSine).Loop(-1, swinging: true);
    }
}

/// <summary>Makes the element grow and shrink endlessly. The layout attribute "arg" sets how much it grows, such as .08 for 8 %.</summary>
public sealed class Pulsing : PictureMotion
{
    protected override void Shown()
    {
        Target.Scale = 1;
        Target.ScaleTo(1 + Amount(.08f), .9).With(Ease.InOutSine).Loop(-1, swinging: true);
    }
}

/// <summary>
/// Drops the element into place from above and from one side. The layout attribute "arg" sets the distance: positive from the right, negative from
/// the left.
/// </summary>
public sealed class Landing : PictureMotion
{
    protected override void Shown()
    {
        var from = Amount(40);
        Target.ShiftX = from;
        Target.ShiftY = -MathF.Abs(from);
        Target.Rotation = from / 2;
        Target.MoveTo(0, 0, .5).With(Ease.InQuad).After(.5);
        Target.RotateTo(0, .5).With(Ease.InQuad).After(.5).Then(() => Target.Shake(4, .3));
    }
}

/// <summary>Swings the element from side to side until it is level, like a pair of scales.</summary>
public sealed class Settling : PictureMotion
{
    /// <summary>Angle of the element at the beginning of the first swing, in degrees.</summary>
    const float MaxAngle = 14;
    /// <summary>Number of swings until the element is level.</summary>
    const float Swings = 3;

    protected override void Shown() => World.Tweens.Start(Node, new Tween(2.6, () => Swing)).With(Ease.Linear);

    void Swing(float t) => Target.Rotation = MaxAngle * (1 - t) * MathF.Cos(t * MathF.Tau * Swings);
}
