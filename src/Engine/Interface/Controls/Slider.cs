/*
 * Turns pointer and key input into a number within a range, and draws it as a groove, a fill and a
 * knob. Drags and keys both end in Change, which stores the number through Value and reports it
 * only if it differs from before. The setters of From, To and Step assign Value again, so the
 * number follows a new range or step without a notification. UpdateState merges the enabled,
 * pressed and hover flags into the State that selects the theme boxes.
 */
using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// A slider that sets a number between <see cref="From"/> and <see cref="To"/>. Calling <see cref="Change"/> raises <see cref="ValueChanged"/>;
/// setting <see cref="Value"/> doesn't.
/// </summary>
public class Slider : Element, IPointerHandler, IDraggable, IFocusable, ICallsHandlers
{
    const float KnobSize = 30, GrooveHeight = 14;

    float value, from, to = 1, step;
    bool enabled = true, isHovered, isPressed;
    string handler = "";

    public Slider(string name = "") : base(name) => (Width, Height) = (200, 36);

    public event Action<float>? ValueChanged;

    public float From { get => from; set { SetAndRedraw(ref from, value); Value = this.value; } }
    public float To { get => to; set { SetAndRedraw(ref to, value); Value = this.value; } }

    /// <summary>Distance between the allowed values, counted from <see cref="From"/>; 0 allows every value.</summary>
    public float Step { get => step; set { SetAndRedraw(ref step, value); Value = this.value; } }

    public float Value { get => value; set => SetAndRedraw(ref this.value, ToAllowedValue(value)); }
    public bool Enabled { get => enabled; set { enabled = value; UpdateState(); } }

    public void Change(float to)
    {
        var before = value;
        Value = to;
        // Compared after the assignment, because rounding can lead back to the old number: with
        // from 0, to 100 and step 5, a drag from 10 to 11 stays at 10 and notifies nobody.
        if (value == before) return;
        ValueChanged?.Invoke(value);
        Handlers.Call(this, handler, value, this);
    }

    float ToAllowedValue(float v)
    {
        // Rounding comes before limiting, so the result can be an end that isn't a multiple of the
        // step: with from 0, to 10 and step 6, 9 becomes 12 and then 10.
        if (step > 0) v = from + MathF.Round((v - from) / step) * step;
        // The ends are sorted because Math.Clamp throws if its minimum is above its maximum, as
        // when From is greater than To.
        return Math.Clamp(v, Math.Min(from, to), Math.Max(from, to));
    }

    IEnumerable<string> ICallsHandlers.Handlers => handler == "" ? [] : [handler];

    protected internal override bool SetAttribute(string attribute, string value)
    {
        switch (attribute)
        {
            case "from": From = Theme.Number(value); break;
            case "to": To = Theme.Number(value); break;
            case "step": Step = Theme.Number(value); break;
            // Limited to the current range at once, so "from" and "to" must come first: 5 set
            // before a "to" of 10 becomes 1, the default end.
            case "value": Value = Theme.Number(value); break;
            case "change": handler = value; break;
            case "state" when value == "disabled": Enabled = false; break;
            default: return base.SetAttribute(attribute, value);
        }
        return true;
    }

    protected override void Copied()
    {
        base.Copied();
        isHovered = false;
        isPressed = false;
        // Otherwise the copy would also call the subscribers of its source.
        ValueChanged = null;
    }

    void UpdateState()
    {
        if (!enabled) State = "disabled";
        else if (isPressed) State = "pressed";
        else State = isHovered ? "hover" : "";
    }

    /// <summary>
    /// Also works if From is above To, as both differences are then negative.
    /// </summary>
    float Fraction => to == from ? 0 : (value - from) / (to - from);

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        var groove = new SKRect(Bounds.Left, Bounds.MidY - GrooveHeight / 2, Bounds.Right, Bounds.MidY + GrooveHeight / 2);
        painter.DrawBox(canvas, groove, painter.Theme.Box("bar.track", State));
        var middle = Bounds.Left + KnobSize / 2 + (Bounds.Width - KnobSize) * Fraction;
        var fill = groove;
        fill.Inflate(-3, -3);
        fill.Right = MathF.Round(middle);
        painter.DrawBox(canvas, fill, painter.Theme.Box("bar.fill", State, inherited.Tint));
        painter.DrawBox(canvas, SKRect.Create(MathF.Round(middle - KnobSize / 2), Bounds.MidY - KnobSize / 2, KnobSize, KnobSize), painter.Theme.Box("slider.knob", State));
    }

    protected internal override float DrawMargin(Painter painter) => painter.Theme.Box("slider.knob", State).DrawMargin;

    void IPointerHandler.PointerOver(bool on)
    {
        isHovered = on;
        UpdateState();
    }

    void IPointerHandler.PointerDown(SKPoint at)
    {
        if (!enabled) return;
        isPressed = true;
        UpdateState();
        DragTo(at);
    }

    void IPointerHandler.PointerMove(SKPoint at)
    {
        if (enabled) DragTo(at);
    }

    void IPointerHandler.PointerUp(SKPoint at, bool inside)
    {
        // Done even when disabled, so that a slider disabled during a press doesn't stay pressed.
        isPressed = false;
        UpdateState();
    }

    /// <summary>
    /// Inverts the knob placement in Draw, whose centre stays half a knob away from both edges: at
    /// width 200, x = 100 gives 85 / 170 = .5.
    /// </summary>
    void DragTo(SKPoint at) => Change(from + Math.Clamp((at.X - Bounds.Left - KnobSize / 2) / (Bounds.Width - KnobSize), 0, 1) * (to - from));

    bool IFocusable.CanFocus => enabled;
    void IFocusable.OnFocusChanged(bool on) { }

    bool IFocusable.HandleKey(KeyPress key)
    {
        var by = step > 0 ? step : (to - from) / 20;
        switch (key.Key)
        {
            case Key.Left or Key.Down: Change(value - by); break;
            case Key.Right or Key.Up: Change(value + by); break;
            case Key.Home: Change(from); break;
            case Key.End: Change(to); break;
            default: return false;
        }
        return true;
    }
}
