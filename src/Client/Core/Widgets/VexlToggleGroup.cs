namespace Vexillora.Client.Core;

/// <summary>A row of buttons of which one is chosen and carries the check mark: tabs, or a choice of one.</summary>
public sealed class VexlToggleGroup : Component
{
    /// <summary>All that have a check mark, unless told otherwise.</summary>
    public Element[] allChildren
    {
        get => field.Length > 0 ? field : field = [.. ((Element)Node).Elements.Where(child => child.Find("Background/Checkmark") is not null)];
        set;
    } = [];

    public Element? active;

    /// <summary>Clicks choose; without it the screen keeps the marks itself.</summary>
    public bool toggle = true;

    /// <summary>A second click takes the choice back.</summary>
    public bool allowSwitchOff;

    protected override void Hidden() => active = null;

    /// <summary>Shows what a click on one of them does; without one, nothing is chosen.</summary>
    public void Draw(Element? clicked = null)
    {
        foreach (var child in allChildren)
        {
            var (mark, button) = (child.Need<Element>("Background/Checkmark"), child.Get<Button>()!);
            if (child != clicked) Set(false, true);
            else if (toggle)
            {
                active = active == child ? null : child;
                Set(active != null, active == null || allowSwitchOff);
            }
            else if (allowSwitchOff) button.Usable = true;
            if (child.Name.Contains("EMPTY")) Set(false, false);

            void Set(bool marked, bool usable)
            {
                mark.SetActive(marked);
                button.Usable = usable;
            }
        }
    }
}
