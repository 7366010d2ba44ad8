namespace Vexillora.Client.Core;

/// <summary>
/// Slides the parts of a screen in, one after another. The screen's "arg" attribute names the elements that come from each side, and the
/// background, which fades in: "bottom:footer,play top:header background:Backdrop".
/// </summary>
public sealed class SceneChangeAnimator : Component
{
    /// <summary>Distance from which the elements slide in, in layout units.</summary>
    const float Distance = 10;

    /// <summary>Distance from its final position at which an element starts, by the side from which it comes.</summary>
    static readonly Dictionary<string, (float X, float Y)> sides = new()
    {
        ["bottom"] = (0, Distance),
        ["top"] = (0, -Distance),
        ["left"] = (-Distance, 0),
        ["right"] = (Distance, 0),
    };

    Element? background;

    protected override void Created()
    {
        foreach (var group in ((Element)Node).Argument.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (group.Split(':') is not [var side, var names]) throw new FormatException($"'{group}' must be a side, a colon and names");
            var parts = names.Split(',').Select(Node.Need<Element>).ToArray();
            if (side == "background")
            {
                background = parts[0];
                background.Opacity = 0;
            }
            else
                for (var i = 0; i < parts.Length; i++) Enter(parts[i], sides[side], i * .05);
        }
    }

    void Enter(Element part, (float X, float Y) from, double delay)
    {
        part.Opacity = 0;
        World.Tweens.Number(part, 1, 0, .5, t => (part.ShiftX, part.ShiftY) = (from.X * t, from.Y * t))
            .With(Ease.OutBack)
            .After(delay)
            .OnStart(() => part.Opacity = 1);
    }

    protected override void Frame()
    {
        if (background is { Opacity: < 1 }) background.Opacity += .1f;
    }
}
