using System.Globalization;
using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// A dropdown list. It shows the chosen option, and all options when pressed. Calling <see cref="Change"/> raises <see cref="ValueChanged"/>; setting
/// <see cref="SelectedIndex"/> doesn't.
/// </summary>
public class Dropdown : Element, IPointerHandler, IFocusable, ICallsHandlers
{
    const float RowHeight = 40;
    const int MaxVisibleRows = 8;

    readonly Text text = new("Text") { TextStyle = "field", Align = "start", Width = Length.Rest };
    IReadOnlyList<string> options = [];
    string handler = "";
    int selectedIndex = -1, highlighted;
    bool enabled = true, isHovered;
    Popup? popup;
    List<Element> rows = [];

    public Dropdown(string name = "") : base(name)
    {
        Style = "dropdown";
        Flow = Flow.Row;
        Gap = 8;
        Add(text);
        Add(new Icon { IconName = "down", Color = "ink.soft", Size = 18 });
    }

    public event Action<int>? ValueChanged;

    public IReadOnlyList<string> Options
    {
        get => options;
        set
        {
            options = value;
            SelectedIndex = Math.Min(Math.Max(selectedIndex, 0), value.Count - 1);
            UpdateText();
        }
    }

    /// <summary>Index of the chosen option; -1 for none.</summary>
    public int SelectedIndex
    {
        get => selectedIndex;
        set
        {
            selectedIndex = Math.Clamp(value, -1, options.Count - 1);
            UpdateText();
        }
    }

    public string Value => selectedIndex < 0 ? "" : options[selectedIndex];
    public bool Enabled { get => enabled; set { enabled = value; UpdateState(); } }

    public void Change(int index)
    {
        var before = selectedIndex;
        SelectedIndex = index;
        if (selectedIndex == before) return;
        ValueChanged?.Invoke(selectedIndex);
        Handlers.Call(this, handler, Value, selectedIndex, this);
    }

    IEnumerable<string> ICallsHandlers.Handlers => handler == "" ? [] : [handler];

    protected internal override bool SetAttribute(string attribute, string value)
    {
        switch (attribute)
        {
            case "options": Options = value.Split('|', StringSplitOptions.TrimEntries); break;
            case "choice": SelectedIndex = (int)Theme.Number(value); break;
            case "change": handler = value; break;
            case "state" when value == "disabled": Enabled = false; break;
            default: return base.SetAttribute(attribute, value);
        }
        return true;
    }

    protected override void Copied()
    {
        base.Copied();
        popup = null;
        rows = [];
        isHovered = false;
        ValueChanged = null;
    }

    void UpdateText() => text.Value = Value;

    void UpdateState()
    {
        if (!enabled) State = "disabled";
        else if (popup is not null) State = "selected";
        else State = isHovered ? "hover" : "";
    }

    void Open()
    {
        if (!enabled || options.Count == 0) return;
        var list = new ScrollArea { Style = "dropdown.list" };
        rows = [.. options.Select(MakeRow)];
        foreach (var row in rows) list.Add(row);
        popup = Popup.Open(this, list, RowHeight * Math.Min(options.Count, MaxVisibleRows) + 12);
        popup.Closed += () =>
        {
            popup = null;
            UpdateState();
        };
        UpdateState();
        Highlight(Math.Max(selectedIndex, 0));
        list.JumpTo(rows[highlighted]);
    }

    Element MakeRow(string option, int index)
    {
        var row = new Element { Style = "dropdown.option", Flow = Flow.Row, Width = Length.Rest, Height = RowHeight };
        row.Add(new Text { TextStyle = "field", Align = "start", Width = Length.Rest, Value = option });
        row.Add<Button>(b => b.OnClick(() => Choose(index)));
        return row;
    }

    void Choose(int index)
    {
        popup?.Close();
        Change(index);
    }

    void Highlight(int index)
    {
        highlighted = Math.Clamp(index, 0, rows.Count - 1);
        for (var i = 0; i < rows.Count; i++) rows[i].Get<Button>()!.Selected = i == highlighted;
        rows[highlighted].ScrollIntoView();
    }

    void IPointerHandler.PointerOver(bool on)
    {
        isHovered = on;
        UpdateState();
    }

    void IPointerHandler.PointerUp(SKPoint at, bool inside)
    {
        if (inside) Open();
    }

    bool IFocusable.CanFocus => enabled;
    bool IFocusable.FocusByPointer => true;

    void IFocusable.OnFocusChanged(bool on)
    {
        // Pressing an option also takes the focus away. The list must stay open until the release, which chooses the option.
        if (!on && UserInterface.Current?.PointerIsDown != true) popup?.Close();
    }

    bool IFocusable.HandleKey(KeyPress key)
    {
        switch (key.Key)
        {
            case Key.Enter or Key.Space when popup is null: Open(); break;
            case Key.Enter or Key.Space: Choose(highlighted); break;
            case Key.Escape when popup is not null: popup.Close(); break;
            case Key.Up or Key.Down: Step(key.Key == Key.Up ? -1 : 1); break;
            case Key.PageUp or Key.PageDown when popup is not null: Highlight(highlighted + (key.Key == Key.PageUp ? -MaxVisibleRows : MaxVisibleRows)); break;
            case Key.Home when popup is not null: Highlight(0); break;
            case Key.End when popup is not null: Highlight(rows.Count - 1); break;
            default: return false;
        }
        return true;
    }

    void Step(int change)
    {
        if (popup is null) Change(Math.Clamp(selectedIndex + change, 0, options.Count - 1));
        else Highlight(highlighted + change);
    }

    /// <summary>
    /// Chooses the next option that begins with the typed letter, ignoring case and accents. While the list is open, the option is only highlighted.
    /// </summary>
    void IFocusable.HandleText(string text)
    {
        var from = popup is null ? selectedIndex : highlighted;
        for (var i = 1; i <= options.Count; i++)
        {
            var index = (from + i) % options.Count;
            if (!CultureInfo.InvariantCulture.CompareInfo.IsPrefix(options[index], text, CompareOptions.IgnoreCase | CompareOptions.IgnoreNonSpace)) continue;
            if (popup is null) Change(index);
            else Highlight(index);
            return;
        }
    }
}
