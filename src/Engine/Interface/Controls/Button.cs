using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>Makes an element clickable with the mouse and the keyboard. A click runs an action, or calls a method that the layout names.</summary>
public class Button : Component, IPointerHandler, IFocusable, ICallsHandlers
{
    bool enabled = true, selected, isHovered, isPressed;

    /// <summary>Raised at every click on any button, to play the click sound.</summary>
    public static event Action<Button>? AnyClick;

    public event Action? Clicked;

    /// <summary>Name of the method that a click calls. It belongs to the nearest component that has it, searched from the button upwards.</summary>
    public string Handler { get; set; } = "";

    /// <summary>Keys that click the button even if it doesn't have the focus, such as Escape for "close".</summary>
    public IReadOnlyList<Key> Shortcuts { get; set; } = [];

    /// <summary>Whether the click that is being handled came from the keyboard.</summary>
    public bool IsFromKeyboard { get; private set; }

    public bool Enabled { get => enabled; set { enabled = value; UpdateState(); } }
    public bool Selected { get => selected; set { selected = value; UpdateState(); } }

    /// <summary>Whether a click has any effect. Tests report buttons that have none.</summary>
    public virtual bool HasAction => Handler != "" || Clicked is not null;

    /// <summary>Sets the action that a click runs, instead of any earlier action or method.</summary>
    public void OnClick(Action action)
    {
        Handler = "";
        Clicked = action;
    }

    public void Click()
    {
        if (!enabled || !IsShown) return;
        AnyClick?.Invoke(this);
        Clicked?.Invoke();
        RunAction();
    }

    /// <summary>Text that a click passes to the method named in the layout: the element's argument, or else its name.</summary>
    protected string Argument => Node is Element { Argument: not "" } e ? e.Argument : Node.Name;

    protected virtual void RunAction() => Handlers.Call(Node, Handler, Argument, this);

    IEnumerable<string> ICallsHandlers.Handlers => Handler == "" ? [] : [Handler];

    /// <summary>Reads the initial state from the layout: selected or disabled.</summary>
    protected override void Created()
    {
        if (Node is not Element e) return;
        selected |= e.Is("selected");
        enabled &= !e.Is("disabled");
        if (e.State == "") UpdateState();
    }

    protected override void Copied() => Clicked = null;

    protected override void Hidden()
    {
        isHovered = isPressed = false;
        UpdateState();
    }

    protected void UpdateState()
    {
        if (Node is not Element e) return;
        if (selected) e.State = isPressed ? "selected pressed" : "selected"; // even when it is disabled
        else if (isPressed) e.State = "pressed";
        else if (!enabled) e.State = "disabled";
        else e.State = isHovered ? "hover" : "";
    }

    void IPointerHandler.PointerOver(bool on)
    {
        isHovered = on;
        UpdateState();
    }

    void IPointerHandler.PointerDown(SKPoint at)
    {
        isPressed = true;
        UpdateState();
    }

    void IPointerHandler.PointerCancel()
    {
        isPressed = isHovered = false;
        UpdateState();
    }

    void IPointerHandler.PointerUp(SKPoint at, bool inside)
    {
        isPressed = false;
        UpdateState();
        if (inside) Click();
    }

    bool IFocusable.CanFocus => enabled;
    bool IFocusable.FocusByPointer => false;
    void IFocusable.OnFocusChanged(bool on) { }

    bool IFocusable.HandleKey(KeyPress key)
    {
        if (key.Key is not (Key.Enter or Key.Space)) return false;
        if (UserInterface.Current is not { IsIgnoringInput: true }) PressByKey();
        return true;
    }

    /// <summary>Clicks the button, and shows it pressed for a moment.</summary>
    internal void PressByKey()
    {
        if (!enabled || !IsShown || UserInterface.Current is { IsIgnoringInput: true }) return;
        isPressed = true;
        UpdateState();
        World.Tweens.Start(Node, new Tween(.08, () => _ => { }).Then(() =>
        {
            isPressed = false;
            UpdateState();
        }));
        IsFromKeyboard = true;
        try
        {
            Click();
        }
        finally
        {
            IsFromKeyboard = false;
        }
    }
}
