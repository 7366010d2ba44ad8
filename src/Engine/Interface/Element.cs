using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// Appearance that an element inherits from its parent: accent colour (tint), text colour (ink), and visual state, such as "pressed".
/// </summary>
public readonly record struct InheritedLook(string Tint, string Ink, string State);

/// <summary>
/// A rectangle of the user interface that arranges its children; the base class of texts, icons and controls. Sizes are in layout units, of
/// which the window always has at least 1280 x 720.
/// </summary>
public class Element(string name = "") : Node(name)
{
    Length width = Length.Fit, height = Length.Fit;
    float x, y, gap, shiftX, shiftY, scaleX = 1, scaleY = 1, rotation, opacity = 1;
    string anchor = "", style = "", tint = "", state = "", pack = "", align = "";
    Sides? padding;
    BoxTransition boxTransition = new();
    int columns = 2;
    Flow flow;

    public Flow Flow { get => flow; set => SetAndArrange(ref flow, value); }
    public Length Width { get => width; set => SetAndArrange(ref width, value); }
    public Length Height { get => height; set => SetAndArrange(ref height, value); }

    /// <summary>
    /// Position in a parent whose children lie on top of each other, such as "left top" or "bottom"; centred if empty. X and Y are added to it.
    /// </summary>
    public string Anchor { get => anchor; set => SetAndArrange(ref anchor, value); }

    public float X { get => x; set => SetAndArrange(ref x, value); }
    public float Y { get => y; set => SetAndArrange(ref y, value); }
    public float Gap { get => gap; set => SetAndArrange(ref gap, value); }
    public Sides? Padding { get => padding; set => SetAndArrange(ref padding, value); }

    /// <summary>Distribution of the children along a row or column: "start", "center", "end", or "between" for equal gaps.</summary>
    public string Pack { get => pack; set => SetAndArrange(ref pack, value); }

    /// <summary>Alignment of the children across a row or column, or of a text's lines: "start", "center" or "end".</summary>
    public string Align { get => align; set => SetAndArrange(ref align, value); }

    public int Columns { get => columns; set => SetAndArrange(ref columns, value); }
    /// <summary>Name of the element's box style in the theme, such as "panel"; empty for an element whose box is invisible.</summary>
    public string Style { get => style; set => SetAndArrange(ref style, value); }

    /// <summary>Accent colour of the element and its children, for styles that use the colour name "tint".</summary>
    public string Tint { get => tint; set => SetAndRedraw(ref tint, value); }

    /// <summary>Visual state, such as "hover", "pressed", "selected" or "disabled". Several are separated by spaces.</summary>
    public string State { get => state; set => SetAndRedraw(ref state, value); }

    /// <summary>Whether the element has this visual state, such as "disabled".</summary>
    public bool Is(string state) => State.Split(' ').Contains(state);

    /// <summary>Whether the element can stop clicks. If false, or if it has neither a style nor a control, they reach what lies behind it.</summary>
    public bool IsHitTestVisible { get; set; } = true;

    /// <summary>Whether the content stays in the safe area, which leaves out window edges that the system covers.</summary>
    public bool UsesSafeArea { get; set { field = value; InvalidateLayout(); } }

    /// <summary>Whether children are cut off at the element's edges.</summary>
    public bool ClipsChildren { get; set; }

    /// <summary>
    /// Whether the element is drawn above everything else. Its changes then redraw nothing else, which suits elements that move all the time.
    /// </summary>
    public bool Floats { get; set { field = value; Changed(); } }

    /// <summary>Drawing order of top-level elements: those with a higher layer lie above others, even above those of other scenes.</summary>
    public int Layer { get; set; }

    /// <summary>Text for the game's own use, such as the argument that a click passes to its method.</summary>
    public string Argument { get; set; } = "";

    /// <summary>Distance by which the element is drawn right of its position. Unlike <see cref="X"/>, it doesn't affect the layout.</summary>
    public float ShiftX { get => shiftX; set => SetAndRedraw(ref shiftX, value); }

    /// <summary>Distance by which the element is drawn below its position. Unlike <see cref="Y"/>, it doesn't affect the layout.</summary>
    public float ShiftY { get => shiftY; set => SetAndRedraw(ref shiftY, value); }
    public float ScaleX { get => scaleX; set => SetAndRedraw(ref scaleX, value); }
    public float ScaleY { get => scaleY; set => SetAndRedraw(ref scaleY, value); }

    /// <summary>Rotation around the centre, in degrees clockwise.</summary>
    public float Rotation { get => rotation; set => SetAndRedraw(ref rotation, value); }
    public float Opacity { get => opacity; set => SetAndRedraw(ref opacity, Math.Clamp(value, 0, 1)); }

    /// <summary>Visual effect on the drawn element, such as burning away.</summary>
    public LayerEffect? Effect { get; set { field = value; Changed(); } }

    public float Scale { get => scaleX; set => (ScaleX, ScaleY) = (value, value); }

    /// <summary>Rectangle that the layout gives to the element, in layout units. Doesn't include scrolling, shift, scale and rotation.</summary>
    public SKRect Bounds { get; private set; }

    /// <summary>Increases whenever something changes that may affect how the element looks.</summary>
    internal long LookVersion { get; private set; }

    /// <summary>The <see cref="UserInterface"/> that last drew the element.</summary>
    internal UserInterface? DrawnBy;

    /// <summary>Number of the drawing pass in which the element was last drawn.</summary>
    internal long DrawnInPass;

    /// <summary>Hash of the element's look when it was last drawn.</summary>
    internal int DrawnLook;

    /// <summary>Area of the element without its children when it was last drawn, in pixels of the window.</summary>
    internal SKRect DrawnArea;

    /// <summary>Area of the element and its children when it was last drawn, in pixels of the window.</summary>
    internal SKRect DrawnAreaWithChildren;

    /// <summary>Whether the element was last drawn above everything else.</summary>
    internal bool DrawnFloating;

    /// <summary>Matrix from layout units to pixels of the window, as in the last frame.</summary>
    internal SKMatrix ToPixels = SKMatrix.Identity;

    /// <summary>Layout file that the element was created from. Its templates are used to create the rows of a list.</summary>
    internal Layout? Source;

    /// <summary>Last started animation of each kind, such as "move" or "fade". It may have ended.</summary>
    internal Dictionary<string, Tween>? RunningAnimations;

    /// <summary>Line of the layout file in which the element is described.</summary>
    internal int SourceLine;

    /// <summary>Whether children that a layout adds to a template are placed in this element.</summary>
    internal bool IsSlot;

    /// <summary>Name of the template that the element was created from, if it is a row of a list.</summary>
    internal string RowTemplate = "";

    public IEnumerable<Element> Elements => Children.OfType<Element>();
    protected IEnumerable<Element> ShownElements => Children.OfType<Element>().Where(e => e.ActiveSelf);

    protected bool SetAndArrange<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        InvalidateLayout();
        return true;
    }

    protected bool SetAndRedraw<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        Changed();
        return true;
    }

    /// <summary>Marks the element and its parents to be arranged again before the next frame, because its size may have changed.</summary>
    protected internal void InvalidateLayout()
    {
        Changed();
        for (Node? n = this; n is Element e; n = n.Parent)
        {
            e.measuredSize = null;
            e.isArranged = false;
        }
    }

    /// <summary>Marks the children to be arranged again before the next frame. The element's own size stays the same.</summary>
    protected void InvalidateChildLayout()
    {
        Changed();
        for (Node? n = this; n is Element e; n = n.Parent) e.isArranged = false;
    }

    internal void ResetTransition() => boxTransition.End();
    internal void LookChanged() => Changed();

    protected internal override void Changed()
    {
        LookVersion++;
        UserInterface.CountChange();
    }

    protected internal override void ChildrenChanged() => InvalidateLayout();

    protected override void Released() => DrawnBy?.Invalidate(this, DrawnAreaWithChildren);

    protected override void Copied()
    {
        DrawnBy = null;
        RunningAnimations = null;
        measuredSize = null;
        isArranged = false;
        boxTransition = new BoxTransition();
    }

    /// <summary>
    /// Sets a property of the element from an attribute in its layout file, such as w="100". Returns false if this kind of element has no such
    /// attribute.
    /// </summary>
    protected internal virtual bool SetAttribute(string attribute, string value)
    {
        switch (attribute)
        {
            case "name": Name = value; break;
            case "w": Width = Length.Parse(value); break;
            case "h": Height = Length.Parse(value); break;
            case "at": Anchor = RequireOneOf(value, "left", "right", "top", "bottom", "center"); break;
            case "x": X = Theme.Number(value); break;
            case "y": Y = Theme.Number(value); break;
            case "gap": Gap = Theme.Number(value); break;
            case "pad": Padding = value == "" ? null : Sides.Parse(value); break;
            case "pack": Pack = RequireOneOf(value, "start", "center", "end", "between"); break;
            case "align": Align = RequireOneOf(value, "start", "center", "end"); break;
            case "cols": Columns = Math.Max(1, (int)Theme.Number(value)); break;
            case "style": Style = value; break;
            case "tint": Tint = value; break;
            case "state": State = value; break;
            case "solid": IsHitTestVisible = value == "true"; break;
            case "safe": UsesSafeArea = value == "true"; break;
            case "clip": ClipsChildren = value == "true"; break;
            case "floats": Floats = value == "true"; break;
            case "layer": Layer = (int)Theme.Number(value); break;
            case "arg": Argument = value; break;
            case "hide": SetActive(value != "true"); break;
            case "opacity": Opacity = Theme.Number(value); break;
            case "scale": Scale = Theme.Number(value); break;
            case "turn": Rotation = Theme.Number(value); break;
            default: return false;
        }
        return true;
    }

    /// <summary>Returns the value of an attribute if it consists of allowed words, such as "left top"; otherwise throws an exception.</summary>
    protected static string RequireOneOf(string value, params ReadOnlySpan<string> words)
    {
        foreach (var word in value.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (!words.Contains(word)) throw new FormatException($"'{word}' is none of {string.Join(", ", words.ToArray())}");
        return value;
    }

    /// <summary>Checks the element's styles and colours. Throws an exception if the theme lacks one.</summary>
    protected internal virtual void Check(Painter painter)
    {
        if (Style != "") painter.Theme.Box(Style, "", Tint);
        if (Tint != "") painter.Theme.Color(Tint);
    }

    /// <summary>Last measured size, and the available width and height for which it was measured; null if the element must be measured again.</summary>
    (float Width, float Height, SKSize Size)? measuredSize;
    bool isArranged;

    public SKSize Measure(Painter painter, float availableWidth, float availableHeight)
    {
        if (Width.IsFixed && Height.IsFixed) return new(Width.Units, Height.Units);
        if (measuredSize is { } known && known.Width == availableWidth && known.Height == availableHeight) return known.Size;
        var insets = GetInsets(painter);
        var innerX = (Width.IsFixed ? Width.Units : availableWidth) - insets.Left - insets.Right;
        var innerY = (Height.IsFixed ? Height.Units : availableHeight) - insets.Top - insets.Bottom;
        SKSize content = default;
        Safely("measuring", () => content = MeasureContent(painter, innerX, innerY));
        var size = new SKSize(
            Width.IsFixed ? Width.Units : content.Width + insets.Left + insets.Right,
            Height.IsFixed ? Height.Units : content.Height + insets.Top + insets.Bottom);
        measuredSize = (availableWidth, availableHeight, size);
        return size;
    }

    protected virtual SKSize MeasureContent(Painter painter, float availableWidth, float availableHeight) => Flow switch
    {
        Flow.Row or Flow.Column => MeasureLine(painter, availableWidth, availableHeight, Flow == Flow.Row),
        Flow.Grid => MeasureGrid(painter, availableWidth, availableHeight),
        _ => MeasureStack(painter, availableWidth, availableHeight),
    };

    SKSize MeasureLine(Painter painter, float availableWidth, float availableHeight, bool row)
    {
        var children = ShownElements.ToList();
        var sizes = ComputeLengths(painter, children, row, availableWidth, availableHeight, out _);
        float along = 0, across = 0;
        for (var i = 0; i < sizes.Length; i++)
        {
            var size = children[i].Measure(painter, row ? sizes[i] : availableWidth, availableHeight);
            var gapBefore = i > 0 ? Gap : 0;
            along += (row ? size.Width : size.Height) + gapBefore;
            across = Math.Max(across, row ? size.Height : size.Width);
        }
        return row ? new(along, across) : new(across, along);
    }

    SKSize MeasureGrid(Painter painter, float availableWidth, float availableHeight)
    {
        var cell = (availableWidth - Gap * (Columns - 1)) / Columns;
        float height = 0, gapBefore = 0;
        foreach (var line in ShownElements.Chunk(Columns))
        {
            height += line.Max(c => c.Measure(painter, cell, availableHeight).Height) + gapBefore;
            gapBefore = Gap;
        }
        return new(availableWidth, height);
    }

    SKSize MeasureStack(Painter painter, float availableWidth, float availableHeight)
    {
        float width = 0, height = 0;
        foreach (var c in ShownElements)
        {
            var size = c.Measure(painter, availableWidth, availableHeight);
            width = Math.Max(width, size.Width);
            height = Math.Max(height, size.Height);
        }
        return new(width, height);
    }

    /// <summary>Returns the distances from the element's edges to its content. Includes the visible lower side of a raised button.</summary>
    protected virtual Sides GetInsets(Painter painter)
    {
        var box = Style == "" ? null : painter.Theme.Box(Style);
        var pad = Padding ?? (box is null ? default : new(box.PadLeft, box.PadTop, box.PadRight, box.PadBottom));
        if (box is not null) pad = pad with { Bottom = pad.Bottom + box.Lip };
        return UsesSafeArea ? pad + painter.SafeArea : pad;
    }

    /// <summary>Returns the element's area without the insets.</summary>
    protected SKRect GetContentArea(Painter painter)
    {
        var insets = GetInsets(painter);
        return new(Bounds.Left + insets.Left, Bounds.Top + insets.Top, Bounds.Right - insets.Right, Bounds.Bottom - insets.Bottom);
    }

    public void Arrange(Painter painter, SKRect bounds)
    {
        if (isArranged && bounds == Bounds) return;
        if (Bounds != bounds) LookVersion++;
        Bounds = bounds;
        isArranged = true;
        var area = GetContentArea(painter);
        Safely("arranging", () => ArrangeContent(painter, area));
    }

    /// <summary>Runs an action and reports exceptions, so that a faulty element doesn't affect the others.</summary>
    /// <param name="activity">What the action does, for the error message.</param>
    void Safely(string activity, Action action)
    {
        try
        {
            action();
        }
        catch (Exception fault)
        {
            World.Report(fault, $"{activity} '{Path}'");
        }
    }

    /// <summary>Places a top-level element in the window.</summary>
    internal void ArrangeRoot(Painter painter, SKRect window)
    {
        if (Width == Length.Fit && Height == Length.Fit) Arrange(painter, window);
        else ArrangeAnchored(painter, this, window);
    }

    protected virtual void ArrangeContent(Painter painter, SKRect area)
    {
        switch (Flow)
        {
            case Flow.Row or Flow.Column: ArrangeLine(painter, area, Flow == Flow.Row); break;
            case Flow.Grid: ArrangeGrid(painter, area); break;
            default: foreach (var c in ShownElements) ArrangeAnchored(painter, c, area); break;
        }
    }

    protected static void ArrangeAnchored(Painter painter, Element c, SKRect area)
    {
        var size = c.Measure(painter, area.Width, area.Height);
        float w = c.Width.Weight > 0 ? area.Width : size.Width, h = c.Height.Weight > 0 ? area.Height : size.Height;
        var left = area.MidX - w / 2;
        if (c.Anchor.Contains("left")) left = area.Left;
        else if (c.Anchor.Contains("right")) left = area.Right - w;
        var top = area.MidY - h / 2;
        if (c.Anchor.Contains("top")) top = area.Top;
        else if (c.Anchor.Contains("bottom")) top = area.Bottom - h;
        c.Arrange(painter, SKRect.Create(MathF.Round(left + c.X), MathF.Round(top + c.Y), w, h));
    }

    void ArrangeLine(Painter painter, SKRect area, bool row)
    {
        var children = ShownElements.ToList();
        if (children.Count == 0) return;
        var sizes = ComputeLengths(painter, children, row, area.Width, area.Height, out var rest);
        if (rest < -1)
        {
            var name = Path != "" ? Path : string.Join(", ", Descendants().OfType<Text>().Select(text => text.Value));
            painter.Typesetter.Misfits.Add($"'{name}' is {-rest:F0} units too small for its content");
        }
        rest = Math.Max(0, rest);
        var space = Gap;
        if (Pack == "between" && sizes.Length > 1) space += rest / (sizes.Length - 1);

        var next = (row ? area.Left : area.Top) + Pack switch { "center" => rest / 2, "end" => rest, _ => 0 };
        var availableAcross = row ? area.Height : area.Width;
        for (var i = 0; i < sizes.Length; i++)
        {
            var c = children[i];
            var size = c.Measure(painter, row ? sizes[i] : area.Width, area.Height);
            var fillsSpace = (row ? c.Height : c.Width).Weight > 0;
            var across = row ? size.Height : size.Width;
            if (fillsSpace) across = availableAcross;
            var spaceLeft = availableAcross - across;
            var side = (row ? area.Top : area.Left) + Align switch { "start" => 0, "end" => spaceLeft, _ => spaceLeft / 2 };
            var bounds = row
                ? SKRect.Create(next + c.X, MathF.Round(side + c.Y), sizes[i], across)
                : SKRect.Create(MathF.Round(side + c.X), next + c.Y, across, sizes[i]);
            c.Arrange(painter, bounds);
            next += sizes[i] + space;
        }
    }

    /// <summary>Returns the lengths of the children in a row or column. Children with weights share the space that the others leave.</summary>
    /// <param name="rest">Space that is left over; negative if the children are too long.</param>
    float[] ComputeLengths(Painter painter, List<Element> children, bool row, float availableWidth, float availableHeight, out float rest)
    {
        var sizes = new float[children.Count];
        var totalWeight = 0f;
        rest = (row ? availableWidth : availableHeight) - Gap * (children.Count - 1);
        for (var i = 0; i < sizes.Length; i++)
        {
            var weight = (row ? children[i].Width : children[i].Height).Weight;
            totalWeight += weight;
            if (weight > 0) continue;
            var size = children[i].Measure(painter, row ? Math.Max(0, rest) : availableWidth, availableHeight);
            sizes[i] = row ? size.Width : size.Height;
            rest -= sizes[i];
        }
        if (totalWeight == 0) return sizes;
        for (var i = 0; i < sizes.Length; i++)
        {
            var weight = (row ? children[i].Width : children[i].Height).Weight;
            if (weight > 0) sizes[i] = Math.Max(0, rest) * weight / totalWeight;
        }
        rest = Math.Min(0, rest);
        return sizes;
    }

    void ArrangeGrid(Painter painter, SKRect area)
    {
        var w = (area.Width - Gap * (Columns - 1)) / Columns;
        var top = area.Top;
        foreach (var line in ShownElements.Chunk(Columns))
        {
            var h = line.Max(c => c.Measure(painter, w, area.Height).Height);
            for (var i = 0; i < line.Length; i++) line[i].Arrange(painter, SKRect.Create(area.Left + i * (w + Gap), top, w, h));
            top += h + Gap;
        }
    }

    /// <summary>Draws the element into its <see cref="Bounds"/>, without its children.</summary>
    protected internal virtual void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        if (Style != "") painter.DrawBox(canvas, Bounds, boxTransition.GetStyle(this, painter, inherited));
    }

    /// <summary>Draws what lies above the children, such as a scroll bar.</summary>
    protected internal virtual void DrawOver(SKCanvas canvas, Painter painter, InheritedLook inherited) { }

    /// <summary>Offset at which the children are drawn, for scrolling.</summary>
    protected internal virtual SKPoint ScrollOffset => default;

    /// <summary>Returns the part of the element that handles a press at this point before the children do, such as a scroll bar.</summary>
    protected internal virtual IPointerHandler? PartAt(SKPoint at) => null;

    /// <summary>The children in the order in which the Tab key reaches them.</summary>
    protected internal virtual IEnumerable<Element> TabOrder => Elements;

    /// <summary>Returns how far the drawing extends beyond the element's bounds, such as by its shadow.</summary>
    protected internal virtual float DrawMargin(Painter painter) => Style == "" ? 0 : painter.Theme.DrawMargin(Style);

    /// <summary>
    /// Returns the colours and the state that the children inherit. <paramref name="moved"/> receives the distance by which scrolling, or a
    /// pressed button, moves the children.
    /// </summary>
    internal InheritedLook GetInheritedLook(Painter painter, InheritedLook inherited, out SKPoint moved)
    {
        moved = ScrollOffset;
        if (Style == "") return State == "" ? inherited : inherited with { State = State };
        var box = boxTransition.GetStyle(this, painter, inherited);
        moved.Y += box.Drop;
        return inherited with { Ink = box.TextColor == "" ? inherited.Ink : box.TextColor, State = "" };
    }

    /// <summary>Whether the element stops clicks even if it doesn't react to them.</summary>
    protected internal virtual bool BlocksClicks => IsHitTestVisible && Style != "";

    /// <summary>The element's rectangle in pixels of the window.</summary>
    public SKRect BoundsInPixels => ToPixels.MapRect(Bounds);

    /// <summary>The element's centre in pixels of the window, as last drawn.</summary>
    public SKPoint MiddleInPixels => ToPixels.MapPoint(new SKPoint(Bounds.MidX, Bounds.MidY));

    /// <summary>Requests a redraw after a change that the element can't notice itself.</summary>
    public void Redraw() => Changed();

    /// <summary>Scrolls all areas that contain the element until it is visible.</summary>
    public void ScrollIntoView()
    {
        for (var node = Parent; node is not null; node = node.Parent)
            if (node is ScrollArea area) area.ScrollIntoView(this);
    }

    /// <summary>Converts a point from pixels of the window to layout units.</summary>
    public SKPoint FromPixels(SKPoint pixels) => ToPixels.TryInvert(out var inverse) ? inverse.MapPoint(pixels) : pixels;
}

/// <summary>A visual effect on the drawing of an element and its children.</summary>
public abstract class LayerEffect
{
    /// <summary>Whether the effect applies only to the element itself, while its children are drawn normally.</summary>
    public virtual bool ExcludesChildren => false;

    /// <summary>Prepares the canvas before the element is drawn, usually by saving a layer.</summary>
    public abstract void Begin(SKCanvas canvas, SKRect bounds);

    /// <summary>Applies the effect after the element was drawn, and restores the canvas.</summary>
    public abstract void End(SKCanvas canvas, SKRect bounds);
}
