using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Makes an element react to being pressed. What happens is named in the layout or set by code.</summary>
public class Button : Component, IPointer, ITakesKeys, ICallsHandlers
{
    bool usable = true, selected, over, down;

    /// <summary>Runs after every click on any button: for the sound of a click.</summary>
    public static event Action<Button>? AnyClick;

    public event Action? Clicked;

    /// <summary>Method of a component on it or above it, called with the element's argument, or its name.</summary>
    public string Handler { get; set; } = "";

    /// <summary>Keys that click it from anywhere on its screen, such as Escape for "close".</summary>
    public IReadOnlyList<Key> Shortcuts { get; set; } = [];

    /// <summary>The click that is being handled came from a key.</summary>
    public bool ByKey { get; private set; }

    public bool Usable { get => usable; set { usable = value; Follow(); } }
    public bool Selected { get => selected; set { selected = value; Follow(); } }

    /// <summary>Whether a press has any effect; what can be pressed should have one.</summary>
    public virtual bool DoesSomething => Handler != "" || Clicked is not null;

    /// <summary>Replaces whatever was to happen.</summary>
    public void OnClick(Action action)
    {
        Handler = "";
        Clicked = action;
    }

    public void Click()
    {
        if (!usable || !IsShown) return;
        AnyClick?.Invoke(this);
        Clicked?.Invoke();
        Act();
    }

    protected string Argument => Node is Element { Argument: not "" } e ? e.Argument : Node.Name;

    protected virtual void Act() => Handlers.Call(Node, Handler, Argument, this);

    IEnumerable<string> ICallsHandlers.Handlers => Handler == "" ? [] : [Handler];

    /// <summary>A layout may begin with another state.</summary>
    protected override void Created()
    {
        if (Node is not Element e) return;
        selected |= e.Is("selected");
        usable &= !e.Is("disabled");
        if (e.State == "") Follow();
    }

    protected override void Copied() => Clicked = null;

    protected override void Hidden()
    {
        over = down = false;
        Follow();
    }

    protected void Follow()
    {
        if (Node is not Element e) return;
        var look = down ? "pressed" : !usable && !selected ? "disabled" : over && !selected ? "hover" : "";
        e.State = selected ? $"selected {look}".Trim() : look; // what was chosen shows it, also when it can't be pressed
    }

    void IPointer.PointerOver(bool on)
    {
        over = on;
        Follow();
    }

    void IPointer.PointerDown(SKPoint at)
    {
        down = true;
        Follow();
    }

    void IPointer.PointerLost()
    {
        down = over = false;
        Follow();
    }

    void IPointer.PointerUp(SKPoint at, bool inside)
    {
        down = false;
        Follow();
        if (inside) Click();
    }

    bool ITakesKeys.CanFocus => usable;
    bool ITakesKeys.FocusByPointer => false;
    void ITakesKeys.Focus(bool on) { }

    bool ITakesKeys.Press(KeyPress key)
    {
        if (key.Key is not (Key.Enter or Key.Space)) return false;
        if (Interface.Current is not { IsReading: true }) PressByKey();
        return true;
    }

    /// <summary>Sinks and rises as under a finger.</summary>
    internal void PressByKey()
    {
        if (!usable || !IsShown || Interface.Current is { IsReading: true }) return;
        down = true;
        Follow();
        World.Tweens.Start(Node, new Tween(.08, () => _ => { }).Then(() =>
        {
            down = false;
            Follow();
        }));
        ByKey = true;
        try
        {
            Click();
        }
        finally
        {
            ByKey = false;
        }
    }
}
