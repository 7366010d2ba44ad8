namespace Vexillora.Engine;

/// <summary>
/// A button that switches on and off; in a <see cref="ToggleGroup"/> at most one is on. Calling <see cref="Change"/> raises
/// <see cref="ValueChanged"/>; setting <see cref="IsOn"/> doesn't.
/// </summary>
public class Toggle : Button
{
    bool on;

    public event Action<bool>? ValueChanged;

    public bool IsOn { get => on; set => Set(value, quiet: true); }

    /// <summary>Name of an element that is visible only while the toggle is on, such as the page of a tab.</summary>
    public string Shows { get; set; } = "";

    public void Change(bool value) => Set(value, quiet: false);

    public override bool HasAction => true;

    protected override void RunAction()
    {
        if (!on || Group?.AllowsNone != false) Change(!on);
    }

    ToggleGroup? Group => Node.FindAbove<ToggleGroup>();

    /// <summary>Switches the toggle on or off.</summary>
    /// <param name="quiet">Whether to raise no events.</param>
    internal void Set(bool value, bool quiet)
    {
        if (on == value) return;
        if (value) Group?.SwitchOff(except: this, quiet);
        on = value;
        Selected = value;
        (Node as Switch)?.Slide(value);
        ShowPage();
        if (quiet) return;
        ValueChanged?.Invoke(value);
        Handlers.Call(Node, Handler, value, Argument, this);
    }

    protected override void Created()
    {
        base.Created();
        Selected |= on;
        on = Selected;
        (Node as Switch)?.Slide(on, isInstant: true);
        ShowPage();
    }

    protected override void Copied()
    {
        base.Copied();
        ValueChanged = null;
    }

    void ShowPage()
    {
        if (Shows == "") return;
        for (var node = Node; node is not null; node = node.Parent)
            if (node.Find(Shows) is { } page)
            {
                page.SetActive(on);
                return;
            }
        throw new KeyNotFoundException($"'{Node.Path}' shows '{Shows}', but there is no such element");
    }
}

/// <summary>
/// Ensures that at most one toggle inside the element is on. When the player switches on another one, the previous one is switched off first.
/// </summary>
public class ToggleGroup : Component
{
    /// <summary>Whether the player can switch off the selected toggle, so that none is selected.</summary>
    public bool AllowsNone { get; set; }

    public IEnumerable<Toggle> Toggles => Node.GetAll<Toggle>().Where(t => t.Node.FindAbove<ToggleGroup>() == this);
    public Toggle? Chosen => Toggles.FirstOrDefault(t => t.IsOn);

    /// <summary>Switches all toggles off.</summary>
    /// <param name="quiet">Whether to raise no events.</param>
    public void SwitchOff(bool quiet = true) => SwitchOff(null, quiet);

    internal void SwitchOff(Toggle? except, bool quiet)
    {
        foreach (var toggle in Toggles.ToArray())
            if (toggle != except) toggle.Set(false, quiet);
    }
}
