namespace Vexillora.Client.Core;

/// <summary>A row of buttons of which one is selected, such as tabs.</summary>
public sealed class VexlToggleGroup : Component
{
    /// <summary>The buttons of the group; by default, all child elements that have a check mark.</summary>
    public Element[] allChildren
    {
        get
        {
            if (field.Length == 0) field = [.. ((Element)Node).Elements.Where(child => child.Find("Background/Checkmark") is not null)];
            return field;
        }
        set;
    } = [];

    public Element? active;

    /// <summary>Whether <see cref="Draw"/> selects the clicked button. If false, the screen itself updates the selection.</summary>
    public bool toggle = true;

    /// <summary>Whether a second click deselects a button.</summary>
    public bool allowSwitchOff;

    protected override void Hidden() => active = null;

    /// <summary>Updates the selection after a click on a button of the group. Null deselects all buttons.</summary>
    public void Draw(Element? clicked = null)
    {
        foreach (var child in allChildren)
        {
            var mark = child.Need<Element>("Background/Checkmark");
            var button = child.Get<Button>()!;
            if (child != clicked) Set(false, true);
            else if (toggle)
            {
                active = active == child ? null : child;
                Set(active != null, active == null || allowSwitchOff);
            }
            else if (allowSwitchOff) button.Enabled = true;
            if (child.Name.Contains("EMPTY")) Set(false, false);

            void Set(bool marked, bool usable)
            {
                mark.SetActive(marked);
                button.Enabled = usable;
            }
        }
    }
}
