namespace Vexillora.Client.Core;

/// <summary>Makes a panel appear or disappear as if it burned. Texts and excluded elements fade instead.</summary>
public sealed class UIVFXDissolve : Component
{
    readonly List<Element> dissolveGraphics = [], fadeGraphics = [];
    readonly Dissolve burning = new();

    /// <summary>Duration of the effect, delay before it, and time since its start, in seconds.</summary>
    float duration, wait, passed;
    bool dissolveIn;
    Action? onFinished;

    public static UIVFXDissolve DissolveIn(Element target, float duration, float delay = 0, Action? callback = null, params Element?[] excludedChildren) =>
        Create(target, duration, delay, true, callback, excludedChildren);

    public static UIVFXDissolve DissolveOut(Element target, float duration, float delay = 0, Action? callback = null, params Element?[] excludedChildren) =>
        Create(target, duration, delay, false, callback, excludedChildren);

    public static UIVFXDissolve Create(Element target, float duration, float delay, bool dissolveIn, Action? callback, params Element?[] excludedChildren)
    {
        if (dissolveIn) target.SetActive(true);
        return target.Add<UIVFXDissolve>(effect =>
        {
            effect.duration = duration;
            effect.wait = delay;
            effect.dissolveIn = dissolveIn;
            effect.onFinished = callback;
            effect.Split(target, excludedChildren);
            effect.Show(0);
        });
    }

    /// <summary>
    /// Decides for the element and all its descendants how they appear or disappear: texts and excluded elements fade, all others burn.
    /// </summary>
    void Split(Element element, Element?[] excluded)
    {
        if (element is Text || excluded.Contains(element))
        {
            fadeGraphics.Add(element);
            return; // its children fade with it
        }
        dissolveGraphics.Add(element);
        element.Effect = burning;
        if (dissolveIn) element.Opacity = 1; // an earlier effect may have left it invisible
        foreach (var child in element.Elements) Split(child, excluded);
    }

    protected override void Frame()
    {
        if (wait > 0)
        {
            wait -= World.FrameTime;
            return;
        }
        passed += World.FrameTime;
        Show(duration <= 0 ? 1 : Math.Min(1, passed / duration));
        if (passed < duration) return;
        foreach (var element in dissolveGraphics)
            if (element.Effect == burning) element.Effect = null;
        if (!dissolveIn) Node.SetActive(false);
        onFinished?.Invoke();
        Remove();
    }

    void Show(float progress)
    {
        var fade = Math.Clamp((progress - .2f) / .6f, 0, 1);
        foreach (var element in fadeGraphics) element.Opacity = dissolveIn ? fade : 1 - fade;
        burning.Cutoff = dissolveIn ? 1 - progress : progress;
        foreach (var element in dissolveGraphics) element.Redraw();
    }
}
