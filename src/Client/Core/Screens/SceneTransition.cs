namespace Vexillora.Client.Core;

/// <summary>Transition effect between two screens. It covers the old screen, then reveals the new one, and blocks clicks in between.</summary>
public sealed class SceneTransition : Component
{
    /// <summary>Id of the animation that shows or hides the transition effect.</summary>
    const string Motion = "SceneTransition";

    Element Curtain = null!, Emblem = null!;

    Element Root => (Element)Node;

    /// <summary>Whether the transition effect covers the screen and blocks clicks.</summary>
    public bool IsCovering => Node.ActiveSelf && Curtain.IsHitTestVisible;

    public void Show()
    {
        if (IsCovering) return;
        var from = Node.ActiveSelf ? Root.Opacity : 0;
        Node.SetActive(true);
        Curtain.IsHitTestVisible = true;
        World.Tweens.Stop(Motion);
        World.Tweens.Number(Node, from, 1, .1, t => Root.Opacity = t).With(Ease.Linear).Id(Motion);
        World.Tweens.Number(Node, .8f, 1, .3, t => Emblem.Scale = t).With(Ease.OutBack).Id(Motion);
    }

    public void Hide()
    {
        if (!IsCovering) return;
        Curtain.IsHitTestVisible = false; // the new screen can be used at once
        World.Tweens.Stop(Motion);
        World.Tweens.Number(Node, Root.Opacity, 0, .2, t => Root.Opacity = t).Id(Motion).Then(HideAtOnce);
    }

    public void HideAtOnce()
    {
        World.Tweens.Stop(Motion);
        Curtain.IsHitTestVisible = false;
        Node.SetActive(false);
    }
}
