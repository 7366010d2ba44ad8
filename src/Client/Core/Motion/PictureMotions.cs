namespace Vexillora.Client.Core;

/// <summary>How the pictures on the advisor's pages move. A motion begins anew whenever its picture is shown.</summary>
public abstract class PictureMotion : Component
{
    protected Element Picture => (Element)Node;

    /// <summary>The layout's "arg", where it names a number.</summary>
    protected float Amount(float usual) => Picture.Argument == "" ? usual : Theme.Number(Picture.Argument);
}

/// <summary>The parts spring up one after another; "arg" is the time between them.</summary>
public sealed class Springing : PictureMotion
{
    protected override void Shown()
    {
        var after = .25f;
        foreach (var part in Picture.Elements)
        {
            part.Scale = 0;
            part.ScaleTo(1, .4).With(Ease.OutBack).After(after);
            after += Amount(.14f);
        }
    }
}

/// <summary>The parts rise from below one after another, as people do who stand up.</summary>
public sealed class Rising : PictureMotion
{
    const float From = 46;

    protected override void Shown()
    {
        var after = .3f;
        foreach (var part in Picture.Elements)
        {
            part.ShiftY = From;
            part.MoveTo(0, 0, .45).With(Ease.OutBack).After(after);
            after += Amount(.12f);
        }
    }
}

/// <summary>Swings to and fro by some degrees, without end.</summary>
public sealed class Swaying : PictureMotion
{
    protected override void Shown()
    {
        var most = Amount(6);
        Picture.Turn = -most;
        Picture.TurnTo(most, 1.6).With(Ease.InOutSine).Loop(-1, swinging: true);
    }
}

/// <summary>Grows and shrinks a little, without end.</summary>
public sealed class Pulsing : PictureMotion
{
    protected override void Shown()
    {
        Picture.Scale = 1;
        Picture.ScaleTo(1 + Amount(.08f), .9).With(Ease.InOutSine).Loop(-1, swinging: true);
    }
}

/// <summary>Falls into its place from the side and from above, and stays there.</summary>
public sealed class Landing : PictureMotion
{
    protected override void Shown()
    {
        var from = Amount(40);
        (Picture.ShiftX, Picture.ShiftY, Picture.Turn) = (from, -MathF.Abs(from), from / 2);
        Picture.MoveTo(0, 0, .5).With(Ease.InQuad).After(.5);
        Picture.TurnTo(0, .5).With(Ease.InQuad).After(.5).Then(() => Picture.Shake(4, .3));
    }
}

/// <summary>Scales that come to rest level.</summary>
public sealed class Settling : PictureMotion
{
    protected override void Shown() => World.Tweens.Start(Node, new Tween(2.6, () => t => Picture.Turn = 14 * (1 - t) * MathF.Cos(t * MathF.Tau * 3))).With(Ease.Linear);
}
