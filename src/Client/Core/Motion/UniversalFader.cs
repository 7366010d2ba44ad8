namespace Vexillora.Client.Core;

/// <summary>Fades an element with its children, or 3D models, in or out. A new fade replaces a running one, whose callback is then never called.</summary>
public sealed class UniversalFader : Component
{
    /// <summary>Functions that set the opacity of each element and 3D model to fade.</summary>
    readonly List<Action<float>> setters = [];

    /// <summary>Opacity at the start and at the end (0 to 1), and duration, delay and time since the start, in seconds.</summary>
    float start, end, duration, delay, passed;
    bool deactivateAfter, destroyAfter, running;
    Action? onComplete;

    public static void FadeIn(Node root, float duration, float delay = 0, Action? onComplete = null)
    {
        root.SetActive(true);
        Create(root).StartFade(0, 1, duration, delay, false, true, onComplete);
    }

    public static void FadeOut(Node root, float duration, float delay = 0, bool deactivateAfter = true, Action? onComplete = null) =>
        Create(root).StartFade(1, 0, duration, delay, deactivateAfter, true, onComplete);

    public static UniversalFader Create(Node root)
    {
        root.Get<UniversalFader>()?.Remove();
        var fader = root.Add<UniversalFader>();
        fader.Capture(root);
        return fader;
    }

    /// <summary>Fades from opacity "start" to "end". "deactivateAfter" then hides the faded-out node, and "destroyAfter" removes this component.</summary>
    public void StartFade(float start, float end, float duration, float delay, bool deactivateAfter, bool destroyAfter, Action? onComplete)
    {
        this.start = start;
        this.end = end;
        this.duration = duration;
        this.delay = Math.Max(0, delay);
        this.deactivateAfter = deactivateAfter;
        this.destroyAfter = destroyAfter;
        this.onComplete = onComplete;
        passed = 0;
        running = true;
        if (duration <= 0 && delay <= 0) Finish();
        else Apply(start);
    }

    protected override void Frame()
    {
        if (!running) return;
        passed += World.FrameTime;
        if (passed - delay >= duration) Finish();
        else if (passed > delay) Apply(start + (end - start) * (passed - delay) / duration);
    }

    /// <summary>
    /// Collects the elements and 3D models to fade. Elements inside another element fade together with it, so their own opacity is set to 1.
    /// </summary>
    void Capture(Node node, bool inside = false)
    {
        if (node is Element element)
        {
            if (inside) element.Opacity = 1;
            else setters.Add(alpha => element.Opacity = alpha);
            inside = true;
        }
        if (node is Model3D model) setters.Add(alpha => model.Uniforms.Set("opacity", alpha));
        foreach (var child in node.Children) Capture(child, inside);
    }

    void Apply(float alpha)
    {
        foreach (var set in setters) set(alpha);
    }

    void Finish()
    {
        running = false;
        Apply(end);
        if (deactivateAfter && end <= .01f) Node.SetActive(false);
        onComplete?.Invoke();
        if (destroyAfter) Remove();
    }
}
