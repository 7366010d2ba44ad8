using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Makes an element react to being pressed. What happens is named in the layout or set by code.</summary>
public class Button : Component, IPointer
{
    bool usable = true, selected, over, down;

    /// <summary>Runs after every click on any button: for the sound of a click.</summary>
    public static event Action<Button>? AnyClick;

    public event Action? Clicked;

    /// <summary>Method of a component on it or above it, called with the element's argument, or its name.</summary>
    public string Handler { get; set; } = "";

    public bool Usable { get => usable; set { usable = value; Follow(); } }
    public bool Selected { get => selected; set { selected = value; Follow(); } }

    public bool DoesSomething => Handler != "" || Clicked is not null;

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
        if (Handler != "") CallHandler();
    }

    void CallHandler()
    {
        for (var node = Node; node is not null; node = node.Parent)
            foreach (var component in node.Components)
                if (!ReferenceEquals(component, this) && component is not Button && CallTable.Has(component.GetType(), Handler))
                {
                    var argument = Node is Element { Argument: not "" } e ? e.Argument : Node.Name;
                    CallTable.Bind(component, Handler, argument)!();
                    return;
                }
        World.Report(new MissingMethodException($"nobody above has a method '{Handler}'"), $"click on '{Node.Path}'");
    }

    /// <summary>A layout may begin with another state.</summary>
    protected override void Created()
    {
        if (Node is not Element e) return;
        selected |= e.State == "selected";
        usable &= e.State != "disabled";
        if (e.State == "") Follow();
    }

    protected override void Copied() => Clicked = null;

    protected override void Hidden()
    {
        over = down = false;
        Follow();
    }

    void Follow()
    {
        if (Node is Element e) e.State = !usable ? "disabled" : down ? "pressed" : selected ? "selected" : over ? "hover" : "";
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
}
