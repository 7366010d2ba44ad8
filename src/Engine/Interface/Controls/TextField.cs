using System.Globalization;
using SkiaSharp;
using Topten.RichTextKit;

namespace Vexillora.Engine;

/// <summary>
/// A text input field with one or several lines. Calling <see cref="Change"/> raises <see cref="ValueChanged"/>; setting <see cref="Value"/> doesn't.
/// </summary>
public class TextField : Element, IPointerHandler, IDraggable, IFocusable, ICallsHandlers
{
    const char MaskCharacter = '•';

    readonly Text placeholder = new("Placeholder") { TextStyle = "field.hint", Align = "start", Width = Length.Rest };
    EditableText content = new();
    TextBlock? laidOut;

    /// <summary>Text and width for which <see cref="laidOut"/> was computed.</summary>
    (string Text, float Width) laidOutFor;
    bool isMasked, isCentered, enabled = true, isHovered, hasFocus, isCaretVisible;
    int lines = 1;
    float scrollPosition;

    /// <summary>Time of the last click, to recognise double clicks.</summary>
    double pressedAt = -1;
    string changeHandler = "", submitHandler = "";
    Tween? caretAnimation;

    public TextField(string name = "") : base(name)
    {
        Style = "field";
        Add(placeholder);
    }

    public event Action<string>? ValueChanged;

    /// <summary>Raised with the text when the player presses Enter, or Ctrl+Enter in a field with several lines.</summary>
    public event Action<string>? Submitted;

    public string Value
    {
        get => content.Text;
        set
        {
            if (content.Text == value) return;
            content.Reset(value ?? "");
            OnTextChanged();
        }
    }

    /// <summary>
    /// Replaces the text as if the player had typed it: the filter and the length limit apply, and <see cref="ValueChanged"/> is raised.
    /// </summary>
    public void Change(string text)
    {
        content.SelectAll();
        if (content.Insert(text)) OnEdited();
    }

    public Text Placeholder => placeholder;

    public bool Enabled { get => enabled; set { enabled = value; UpdateState(); } }

    /// <summary>Whether dots are shown instead of the text, as for passwords.</summary>
    public bool Masked
    {
        get => isMasked;
        set
        {
            if (SetAndRedraw(ref isMasked, value)) laidOut = null;
        }
    }

    /// <summary>Maximum length in characters; 0 for no limit.</summary>
    public int MaxLength { get => content.MaxLength; set => content.MaxLength = value; }

    /// <summary>Number of visible lines. A longer text scrolls.</summary>
    public int Lines
    {
        get => lines;
        set
        {
            content.IsMultiline = value > 1;
            SetAndArrange(ref lines, value);
            if (isCentered) placeholder.Lines = value;
        }
    }

    public bool Centered
    {
        get => isCentered;
        set
        {
            if (!SetAndRedraw(ref isCentered, value)) return;
            placeholder.Align = value ? "center" : "start";
            placeholder.Lines = value ? lines : 1;
            laidOut = null;
        }
    }

    /// <summary>Function that removes forbidden characters from a typed or pasted text, and returns the rest.</summary>
    public Func<string, string> Filter { get => content.Filter; set => content.Filter = value; }

    /// <summary>Name of the text style (font size, weight, colour) in the theme.</summary>
    public string TextStyle { get; set; } = "field";

    /// <summary>Returns the digits of a text, for use as a <see cref="Filter"/>. Those of other scripts, such as Arabic, are converted to 0 to 9.</summary>
    public static string Digits(string text) => string.Concat(text.Select(CharUnicodeInfo.GetDecimalDigitValue).Where(digit => digit >= 0));
    public static string OneLine(string text) => EditableText.OneLine(text);

    IEnumerable<string> ICallsHandlers.Handlers => new[] { changeHandler, submitHandler }.Where(h => h != "");

    protected internal override bool SetAttribute(string attribute, string value)
    {
        switch (attribute)
        {
            case "value": Value = value.Replace("\\n", "\n"); break;
            case "placeholder": placeholder.SetAttribute("text", value); break;
            case "masked": Masked = value == "true"; break;
            case "centered": Centered = value == "true"; break;
            case "numeric":
                if (value == "true") Filter = Digits;
                break;
            case "type": TextStyle = value; break;
            case "limit": MaxLength = (int)Theme.Number(value); break;
            case "lines": Lines = (int)Theme.Number(value); break;
            case "change": changeHandler = value; break;
            case "submit": submitHandler = value; break;
            case "state" when value == "disabled": Enabled = false; break;
            default: return base.SetAttribute(attribute, value);
        }
        return true;
    }

    protected override void Copied()
    {
        base.Copied();
        var old = content;
        content = new EditableText { MaxLength = old.MaxLength, IsMultiline = old.IsMultiline, Filter = old.Filter };
        content.Reset(old.Text);
        laidOut = null;
        caretAnimation = null;
        hasFocus = false;
        isHovered = false;
        ValueChanged = null;
        Submitted = null;
    }

    void UpdateState()
    {
        if (!enabled) State = "disabled";
        else if (hasFocus) State = "selected";
        else State = isHovered ? "hover" : "";
    }

    void OnTextChanged()
    {
        ShowCaret();
        Changed();
    }

    void OnEdited()
    {
        OnTextChanged();
        ValueChanged?.Invoke(Value);
        Handlers.Call(this, changeHandler, Value, this);
    }

    protected override SKSize MeasureContent(Painter painter, float availableWidth, float availableHeight) =>
        new(Math.Min(availableWidth, 260), LineHeight(painter) * lines);

    float LineHeight(Painter painter) => painter.Typesetter.LayOutEditable("X", painter.Theme.Text(TextStyle), null, default).MeasuredHeight;

    protected override void ArrangeContent(Painter painter, SKRect area)
    {
        if (lines > 1 && !isCentered) area.Bottom = area.Top + LineHeight(painter);
        base.ArrangeContent(painter, area);
    }

    string DisplayedText => isMasked ? new string(MaskCharacter, new System.Globalization.StringInfo(content.Text).LengthInTextElements) : content.Text;

    TextBlock LayOutText(Painter painter, float width)
    {
        if (laidOut is not null && laidOutFor == (DisplayedText, width)) return laidOut;
        laidOutFor = (DisplayedText, width);
        var style = painter.Theme.Text(TextStyle);
        laidOut = painter.Typesetter.LayOutEditable(DisplayedText, style, lines > 1 ? width : null, painter.Theme.Color(style.Color));
        if (isCentered && lines > 1) laidOut.Alignment = TextAlignment.Center;
        return laidOut;
    }

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        base.Draw(canvas, painter, inherited);
        var area = GetContentArea(painter);
        var block = LayOutText(painter, area.Width);
        var caret = block.GetCaretInfo(new CaretPosition(ToCodePoint(content.Caret))).CaretRectangle;
        ScrollToCaret(block, caret, area);
        var at = GetTextOrigin(block, area);
        canvas.Save();
        var visible = new SKRect(area.Left - 3, Bounds.Top, area.Right + 3, Bounds.Bottom);
        if (lines > 1) visible = SKRect.Inflate(area, 3, 3);
        canvas.ClipRect(visible);
        var options = new TextPaintOptions { Edging = SKFontEdging.Antialias, SelectionColor = painter.Theme.Color("selection") };
        var hasSelection = content.SelectionStart != content.SelectionEnd;
        if (hasFocus && hasSelection) options.Selection = new TextRange(ToCodePoint(content.SelectionStart), ToCodePoint(content.SelectionEnd));
        block.Paint(canvas, at, options);
        if (hasFocus && isCaretVisible)
        {
            using var paint = new SKPaint { Color = painter.Theme.Color("ink") };
            canvas.DrawRect(SKRect.Create(at.X + caret.MidX - 1, at.Y + caret.Top, 2, caret.Height), paint);
        }
        canvas.Restore();
    }

    /// <summary>Scrolls the text within the field so that the caret stays visible.</summary>
    void ScrollToCaret(TextBlock block, SKRect caret, SKRect area)
    {
        if (lines > 1) LimitScrolling(caret.Top, caret.Bottom, area.Height, block.MeasuredHeight);
        else LimitScrolling(caret.MidX, caret.MidX, area.Width, block.MeasuredWidth);

        void LimitScrolling(float caretStart, float caretEnd, float visibleLength, float length)
        {
            scrollPosition = hasFocus ? Math.Clamp(scrollPosition, caretEnd - visibleLength, caretStart) : 0;
            scrollPosition = Math.Clamp(scrollPosition, 0, Math.Max(0, length - visibleLength));
        }
    }

    SKPoint GetTextOrigin(TextBlock block, SKRect area)
    {
        if (lines > 1)
        {
            var above = isCentered ? Math.Max(0, area.Height - block.MeasuredHeight) / 2 : 0;
            return new(area.Left, area.Top - scrollPosition + above);
        }
        var before = isCentered ? Math.Max(0, area.Width - block.MeasuredWidth) / 2 : 0;
        return new(area.Left - scrollPosition + before, area.MidY - block.MeasuredHeight / 2);
    }

    /// <summary>Converts a UTF-16 index in the entered text to a Unicode code point index in the displayed text.</summary>
    int ToCodePoint(int index)
    {
        if (isMasked) return new System.Globalization.StringInfo(content.Text[..index]).LengthInTextElements;
        var codePoints = 0;
        for (var i = 0; i < index; i++)
            if (!char.IsLowSurrogate(content.Text[i])) codePoints++;
        return codePoints;
    }

    /// <summary>Converts a Unicode code point index in the displayed text to a UTF-16 index in the entered text.</summary>
    int FromCodePoint(int codePoint)
    {
        if (isMasked)
        {
            var starts = System.Globalization.StringInfo.ParseCombiningCharacters(content.Text);
            return codePoint < starts.Length ? starts[codePoint] : content.Text.Length;
        }
        var index = 0;
        for (; codePoint > 0 && index < content.Text.Length; codePoint--) index += char.IsHighSurrogate(content.Text[index]) ? 2 : 1;
        return index;
    }

    int FindCaretPosition(SKPoint point)
    {
        if (DrawnBy is null) return 0;
        var area = GetContentArea(DrawnBy.Painter);
        var block = LayOutText(DrawnBy.Painter, area.Width);
        var origin = GetTextOrigin(block, area);
        return FromCodePoint(block.HitTest(point.X - origin.X, point.Y - origin.Y).ClosestCodePointIndex);
    }

    void IPointerHandler.PointerOver(bool on)
    {
        isHovered = on;
        UpdateState();
    }

    void IPointerHandler.PointerDown(SKPoint at)
    {
        if (!enabled) return;
        var now = (World ?? World.Current).Time;
        if (now - pressedAt < .35) content.SelectWord(FindCaretPosition(at));
        else content.MoveCaretTo(FindCaretPosition(at));
        pressedAt = now;
        ShowCaret();
    }

    void IPointerHandler.PointerMove(SKPoint at)
    {
        if (!enabled) return;
        var index = FindCaretPosition(at);
        if (index == content.Caret) return;
        content.MoveCaretTo(index, select: true);
        ShowCaret();
    }

    bool IFocusable.CanFocus => enabled;
    bool IFocusable.ShowsFocus => true;

    void IFocusable.OnFocusChanged(bool on)
    {
        hasFocus = on;
        UpdateState();
        caretAnimation?.Stop();
        caretAnimation = null;
        ShowCaret();
    }

    /// <summary>Shows the caret at once and lets it blink from then on.</summary>
    void ShowCaret()
    {
        Changed();
        var isCaretInPlaceholder = isCentered && hasFocus; // the caret would stand in its middle
        placeholder.Opacity = content.Text != "" || isCaretInPlaceholder ? 0 : 1;
        caretAnimation?.Stop();
        isCaretVisible = true;
        if (!hasFocus || World is not { } world) return;
        caretAnimation = world.Tweens.Start(this, new Tween(1.06, () => t => SetAndRedraw(ref isCaretVisible, t < .5f || t >= 1))).With(Ease.Linear).Loop();
    }

    void IFocusable.HandleText(string text) => Insert(text);

    /// <summary>Inserts a typed or pasted text, and shakes the field if a part of it was refused.</summary>
    void Insert(string text)
    {
        if (content.Insert(text)) OnEdited();
        if (content.HasRefused) this.Shake(4, .25, 3);
    }

    bool IFocusable.HandleKey(KeyPress key)
    {
        switch (key.Key)
        {
            case Key.Left: content.Move(-1, key.Control && !isMasked, key.Shift); break;
            case Key.Right: content.Move(1, key.Control && !isMasked, key.Shift); break;
            case Key.Home: content.MoveCaretTo(FindLineEdge(0, key.Control), key.Shift); break;
            case Key.End: content.MoveCaretTo(FindLineEdge(1, key.Control), key.Shift); break;
            case Key.Up or Key.Down when lines > 1: MoveCaretByLines(key.Key == Key.Up ? -1 : 1, key.Shift); break;
            case Key.Backspace or Key.Delete:
                if (content.Delete(key.Key == Key.Backspace, key.Control && !isMasked)) OnEdited();
                break;
            case Key.A when key.Control: content.SelectAll(); break;
            case Key.C or Key.X when key.Control:
                if (isMasked || content.SelectedText == "") break;
                Clipboard.Text = content.SelectedText;
                if (key.Key == Key.X && content.Insert("")) OnEdited();
                break;
            case Key.V when key.Control:
                Insert(Clipboard.Text);
                break;
            case Key.Z when key.Control:
                if (content.Undo()) OnEdited();
                break;
            case Key.Enter when lines > 1 && !key.Control:
                if (content.Insert("\n")) OnEdited();
                break;
            case Key.Enter when Submitted is not null || submitHandler != "":
                Submitted?.Invoke(Value);
                Handlers.Call(this, submitHandler, Value, this);
                break;
            case Key.Escape:
                UserInterface.Current?.Focus(null);
                return Value != ""; // in an empty field, Escape also closes the page, because no text can be lost
            case Key.Enter or Key.Up or Key.Down or Key.PageUp or Key.PageDown or Key.F11: return false;
            default: return true; // typed characters arrive through HandleText()
        }
        ShowCaret();
        return true;
    }

    /// <summary>Returns the start or end of the line with the caret. A long line that wraps counts as one.</summary>
    /// <param name="side">0 for the start, 1 for the end.</param>
    /// <param name="isWholeText">Whether to return the start or end of the whole text instead.</param>
    int FindLineEdge(int side, bool isWholeText)
    {
        if (isWholeText || lines == 1) return side * content.Text.Length;
        var text = content.Text;
        if (side == 0) return text.LastIndexOf('\n', Math.Max(0, content.Caret - 1), content.Caret) + 1;
        var end = text.IndexOf('\n', content.Caret);
        return end >= 0 ? end : text.Length;
    }

    void MoveCaretByLines(int count, bool select)
    {
        if (DrawnBy is null) return;
        var block = LayOutText(DrawnBy.Painter, GetContentArea(DrawnBy.Painter).Width);
        var caret = block.GetCaretInfo(new CaretPosition(ToCodePoint(content.Caret))).CaretRectangle;
        var y = caret.MidY + count * caret.Height;
        if (y < 0) content.MoveCaretTo(0, select);
        else if (y > block.MeasuredHeight) content.MoveCaretTo(content.Text.Length, select);
        else content.MoveCaretTo(FromCodePoint(block.HitTest(caret.MidX, y).ClosestCodePointIndex), select);
    }
}
