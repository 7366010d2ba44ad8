using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>What an element takes over from those around it: colours, and the state of a button that has no box of its own.</summary>
public readonly record struct Surroundings(string Tint, string Ink, string State);

/// <summary>
/// A piece of the interface: a box with a style that places its children. Text, icons, bars and the like are kinds of it.
/// Sizes and places are in units; at least 1280 x 720 of them are always there.
/// </summary>
public class Element(string name = "") : Node(name)
{
    Length width = Length.Fit, height = Length.Fit;
    float x, y, gap, shiftX, shiftY, scaleX = 1, scaleY = 1, turn, opacity = 1;
    string at = "", style = "", tint = "", state = "", pack = "", align = "";
    Sides? padding;
    StateLook look = new();
    int columns = 2;
    Flow flow;

    public Flow Flow { get => flow; set => Reform(ref flow, value); }
    public Length Width { get => width; set => Reform(ref width, value); }
    public Length Height { get => height; set => Reform(ref height, value); }

    /// <summary>The edges it keeps to inside a stack: "left top", "bottom"; centred when absent. X and Y move it from there.</summary>
    public string At { get => at; set => Reform(ref at, value); }

    public float X { get => x; set => Reform(ref x, value); }
    public float Y { get => y; set => Reform(ref y, value); }
    public float Gap { get => gap; set => Reform(ref gap, value); }
    public Sides? Padding { get => padding; set => Reform(ref padding, value); }

    /// <summary>Along the line: "start", "center", "end", "between".</summary>
    public string Pack { get => pack; set => Reform(ref pack, value); }

    /// <summary>Across the line, and for texts: "start", "center", "end".</summary>
    public string Align { get => align; set => Reform(ref align, value); }

    public int Columns { get => columns; set => Reform(ref columns, value); }
    public string Style { get => style; set => Reform(ref style, value); }

    /// <summary>A colour for itself and everything inside whose style asks for one.</summary>
    public string Tint { get => tint; set => Repaint(ref tint, value); }

    /// <summary>"hover", "pressed", "selected", "disabled" or what else the style knows; also several, with blanks between.</summary>
    public string State { get => state; set => Repaint(ref state, value); }

    public bool Is(string state) => State.Split(' ').Contains(state);

    /// <summary>Lets presses through to what lies below, although it is visible.</summary>
    public bool Solid { get; set; } = true;

    /// <summary>Keeps its content away from the edges of the window that the system covers.</summary>
    public bool IsSafe { get; set { field = value; Arranging(); } }

    /// <summary>Cuts off what stands over its edges.</summary>
    public bool Clips { get; set; }

    /// <summary>
    /// Drawn above everything else each time the picture changes, without anything below being drawn again: for what moves
    /// all the time.
    /// </summary>
    public bool Floats { get; set { field = value; Changed(); } }

    /// <summary>Top-level elements with a higher layer lie above others, whatever their scene.</summary>
    public int Layer { get; set; }

    /// <summary>Free data of whoever uses it, such as the argument of its click.</summary>
    public string Argument { get; set; } = "";

    public float ShiftX { get => shiftX; set => Repaint(ref shiftX, value); }
    public float ShiftY { get => shiftY; set => Repaint(ref shiftY, value); }
    public float ScaleX { get => scaleX; set => Repaint(ref scaleX, value); }
    public float ScaleY { get => scaleY; set => Repaint(ref scaleY, value); }

    /// <summary>Degrees, clockwise, around the middle.</summary>
    public float Turn { get => turn; set => Repaint(ref turn, value); }
    public float Opacity { get => opacity; set => Repaint(ref opacity, Math.Clamp(value, 0, 1)); }

    /// <summary>Something that is done to the whole drawing of it and all inside, such as burning away.</summary>
    public LayerEffect? Effect { get; set { field = value; Changed(); } }

    public float Scale { get => scaleX; set => (ScaleX, ScaleY) = (value, value); }

    /// <summary>Its place in the arrangement, in units of the window.</summary>
    public SKRect Bounds { get; private set; }

    internal long Look { get; private set; }
    internal Interface? Seen;
    internal long SeenIn;
    internal int SeenAs;
    internal SKRect SeenRect, SeenAll;
    internal bool SeenAfloat;

    /// <summary>From the units of its arrangement to the pixels of the window, as last drawn.</summary>
    internal SKMatrix ToWindow = SKMatrix.Identity;

    /// <summary>The layout file it was made from; more rows of its templates can be made with it.</summary>
    internal Layout? Source;

    /// <summary>Its running motions by kind.</summary>
    internal Dictionary<string, Tween>? Motions;

    internal int Line;
    internal bool IsSlot;

    /// <summary>The template whose row it is, when a list was filled with it.</summary>
    internal string RowOf = "";

    public IEnumerable<Element> Elements => Children.OfType<Element>();
    protected IEnumerable<Element> ShownElements => Children.OfType<Element>().Where(e => e.ActiveSelf);

    protected bool Reform<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        Arranging();
        return true;
    }

    protected bool Repaint<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        Changed();
        return true;
    }

    /// <summary>Its size may have changed: everything above it is arranged anew before the next drawing.</summary>
    protected internal void Arranging()
    {
        Changed();
        for (Node? n = this; n is Element e; n = n.Parent)
        {
            e.measured = null;
            e.arranged = false;
        }
    }

    /// <summary>Its children are placed anew; its own size stays.</summary>
    protected void ArrangingInside()
    {
        Changed();
        for (Node? n = this; n is Element e; n = n.Parent) e.arranged = false;
    }

    internal void ForgetLook() => look.Forget();
    internal void LookChanged() => Changed();

    protected internal override void Changed()
    {
        Look++;
        Interface.SomethingChanged();
    }

    protected internal override void ChildrenChanged() => Arranging();

    protected override void Released() => Seen?.Differs(this, SeenAll);

    protected override void Copied()
    {
        Seen = null;
        Motions = null;
        measured = null;
        arranged = false;
        look = new StateLook();
    }

    /// <summary>Takes an attribute of a layout file; false when this kind of element doesn't know it.</summary>
    protected internal virtual bool Set(string attribute, string value)
    {
        switch (attribute)
        {
            case "name": Name = value; break;
            case "w": Width = Length.Parse(value); break;
            case "h": Height = Length.Parse(value); break;
            case "at": At = Known(value, "left", "right", "top", "bottom", "center"); break;
            case "x": X = Theme.Number(value); break;
            case "y": Y = Theme.Number(value); break;
            case "gap": Gap = Theme.Number(value); break;
            case "pad": Padding = value == "" ? null : Sides.Parse(value); break;
            case "pack": Pack = Known(value, "start", "center", "end", "between"); break;
            case "align": Align = Known(value, "start", "center", "end"); break;
            case "cols": Columns = Math.Max(1, (int)Theme.Number(value)); break;
            case "style": Style = value; break;
            case "tint": Tint = value; break;
            case "state": State = value; break;
            case "solid": Solid = value == "true"; break;
            case "safe": IsSafe = value == "true"; break;
            case "clip": Clips = value == "true"; break;
            case "floats": Floats = value == "true"; break;
            case "layer": Layer = (int)Theme.Number(value); break;
            case "arg": Argument = value; break;
            case "hide": SetActive(value != "true"); break;
            case "opacity": Opacity = Theme.Number(value); break;
            case "scale": Scale = Theme.Number(value); break;
            case "turn": Turn = Theme.Number(value); break;
            default: return false;
        }
        return true;
    }

    protected static string Known(string value, params ReadOnlySpan<string> words)
    {
        foreach (var word in value.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (!words.Contains(word)) throw new FormatException($"'{word}' is none of {string.Join(", ", words.ToArray())}");
        return value;
    }

    /// <summary>Complains about styles and colours that the theme doesn't have.</summary>
    protected internal virtual void Check(Painter painter)
    {
        if (Style != "") painter.Theme.Box(Style, "", Tint);
        if (Tint != "") painter.Theme.Color(Tint);
    }

    (float Width, float Height, SKSize Size)? measured;
    bool arranged;

    public SKSize Measure(Painter painter, float roomX, float roomY)
    {
        if (Width.IsFixed && Height.IsFixed) return new(Width.Units, Height.Units);
        if (measured is { } known && known.Width == roomX && known.Height == roomY) return known.Size;
        var p = Inset(painter);
        SKSize content = default;
        Safely("measuring", () => content = MeasureContent(painter, (Width.IsFixed ? Width.Units : roomX) - p.Left - p.Right, (Height.IsFixed ? Height.Units : roomY) - p.Top - p.Bottom));
        var size = new SKSize(Width.IsFixed ? Width.Units : content.Width + p.Left + p.Right, Height.IsFixed ? Height.Units : content.Height + p.Top + p.Bottom);
        measured = (roomX, roomY, size);
        return size;
    }

    protected virtual SKSize MeasureContent(Painter painter, float roomX, float roomY)
    {
        float along = 0, across = 0;
        var count = 0;
        switch (Flow)
        {
            case Flow.Grid:
                var cell = (roomX - Gap * (Columns - 1)) / Columns;
                foreach (var line in ShownElements.Chunk(Columns))
                    along += line.Max(c => c.Measure(painter, cell, roomY).Height) + (count++ > 0 ? Gap : 0);
                return new(roomX, along);
            case Flow.Row or Flow.Column:
                var row = Flow == Flow.Row;
                var sizes = Divide(painter, ShownElements.ToList(), row, roomX, roomY, out _);
                foreach (var c in ShownElements)
                {
                    var m = c.Measure(painter, row ? sizes[count] : roomX, roomY);
                    along += (row ? m.Width : m.Height) + (count++ > 0 ? Gap : 0);
                    across = Math.Max(across, row ? m.Height : m.Width);
                }
                return row ? new(along, across) : new(across, along);
            default:
                foreach (var c in ShownElements)
                {
                    var m = c.Measure(painter, roomX, roomY);
                    (along, across) = (Math.Max(along, m.Width), Math.Max(across, m.Height));
                }
                return new(along, across);
        }
    }

    /// <summary>The space between its edge and its content; a button's content sits in the middle of the face, not of the whole button.</summary>
    protected virtual Sides Inset(Painter painter)
    {
        var box = Style == "" ? null : painter.Theme.Box(Style);
        var pad = Padding ?? (box is null ? default : new(box.PadLeft, box.PadTop, box.PadRight, box.PadBottom));
        if (box is not null) pad = pad with { Bottom = pad.Bottom + box.Lip };
        return IsSafe ? pad + painter.SafeArea : pad;
    }

    public void Arrange(Painter painter, SKRect place)
    {
        if (arranged && place == Bounds) return;
        if (Bounds != place) Look++;
        Bounds = place;
        arranged = true;
        var p = Inset(painter);
        Safely("arranging", () => ArrangeContent(painter, new SKRect(place.Left + p.Left, place.Top + p.Top, place.Right - p.Right, place.Bottom - p.Bottom)));
    }

    /// <summary>What one element can't do is missing; everything around it works.</summary>
    void Safely(string what, Action act)
    {
        try
        {
            act();
        }
        catch (Exception fault)
        {
            World.Report(fault, $"{what} '{Path}'");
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
        float w = c.Width.Share > 0 ? area.Width : size.Width, h = c.Height.Share > 0 ? area.Height : size.Height;
        var left = c.At.Contains("left") ? area.Left : c.At.Contains("right") ? area.Right - w : area.MidX - w / 2;
        var top = c.At.Contains("top") ? area.Top : c.At.Contains("bottom") ? area.Bottom - h : area.MidY - h / 2;
        c.Arrange(painter, SKRect.Create(MathF.Round(left + c.X), MathF.Round(top + c.Y), w, h));
    }

    void ArrangeLine(Painter painter, SKRect area, bool row)
    {
        var children = ShownElements.ToList();
        if (children.Count == 0) return;
        var sizes = Divide(painter, children, row, area.Width, area.Height, out var rest);
        if (rest < -1) painter.Type.Misfits.Add($"'{(Path != "" ? Path : string.Join(", ", Below().OfType<Text>().Select(text => text.Value)))}' holds {-rest:F0} too much");
        rest = Math.Max(0, rest);
        var space = Gap;

        var next = (row ? area.Left : area.Top) + Pack switch { "center" => rest / 2, "end" => rest, _ => 0 };
        if (Pack == "between" && sizes.Length > 1) space += rest / (sizes.Length - 1);
        for (var i = 0; i < sizes.Length; i++)
        {
            var c = children[i];
            var m = c.Measure(painter, row ? sizes[i] : area.Width, area.Height);
            var across = row ? (c.Height.Share > 0 ? area.Height : m.Height) : (c.Width.Share > 0 ? area.Width : m.Width);
            var free = (row ? area.Height : area.Width) - across;
            var side = (row ? area.Top : area.Left) + Align switch { "start" => 0, "end" => free, _ => free / 2 };
            c.Arrange(painter, row ? SKRect.Create(next + c.X, MathF.Round(side + c.Y), sizes[i], across) : SKRect.Create(MathF.Round(side + c.X), next + c.Y, across, sizes[i]));
            next += sizes[i] + space;
        }
    }

    /// <summary>How long each child of a line becomes: what has a size of its own first, then the shares of the rest.</summary>
    float[] Divide(Painter painter, List<Element> children, bool row, float roomX, float roomY, out float rest)
    {
        var sizes = new float[children.Count];
        var shares = 0f;
        rest = (row ? roomX : roomY) - Gap * (children.Count - 1);
        for (var i = 0; i < sizes.Length; i++)
        {
            var share = (row ? children[i].Width : children[i].Height).Share;
            shares += share;
            if (share > 0) continue;
            var m = children[i].Measure(painter, row ? Math.Max(0, rest) : roomX, roomY);
            rest -= sizes[i] = row ? m.Width : m.Height;
        }
        if (shares == 0) return sizes;
        for (var i = 0; i < sizes.Length; i++)
            if ((row ? children[i].Width : children[i].Height).Share is > 0 and var share) sizes[i] = Math.Max(0, rest) * share / shares;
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

    /// <summary>Draws itself, without its children, into its Bounds.</summary>
    protected internal virtual void Draw(SKCanvas canvas, Painter painter, Surroundings around)
    {
        if (Style != "") painter.Box(canvas, Bounds, look.Box(this, painter, around));
    }

    /// <summary>Draws what lies over its children.</summary>
    protected internal virtual void DrawOver(SKCanvas canvas, Painter painter, Surroundings around) { }

    /// <summary>How far its children are drawn from where they are arranged.</summary>
    protected internal virtual SKPoint Scrolled => default;

    /// <summary>A part of it that is pressed by itself although children may lie there, such as a scroll bar.</summary>
    protected internal virtual IPointer? Grip(SKPoint at) => null;

    /// <summary>Its children in the order in which keys walk through them.</summary>
    protected internal virtual IEnumerable<Element> InReadingOrder => Elements;

    /// <summary>How far it may draw beyond its bounds.</summary>
    protected internal virtual float Reach(Painter painter) => Style == "" ? 0 : painter.Theme.Reach(Style);

    /// <summary>What its children take over, and how far a pressed or lifted look moves them.</summary>
    internal Surroundings Inside(Painter painter, Surroundings around, out SKPoint moved)
    {
        moved = Scrolled;
        if (Style == "") return State == "" ? around : around with { State = State };
        var box = look.Box(this, painter, around);
        moved.Y += box.Drop;
        return around with { Ink = box.TextColor == "" ? around.Ink : box.TextColor, State = "" };
    }

    /// <summary>Whether presses end here: everything that can be seen holds them, unless it isn't solid.</summary>
    protected internal virtual bool Blocks => Solid && Style != "";

    /// <summary>The pixels of the window that it covers.</summary>
    public SKRect InWindow => ToWindow.MapRect(Bounds);

    /// <summary>The pixel of the window where its middle was last drawn.</summary>
    public SKPoint Middle => ToWindow.MapPoint(new SKPoint(Bounds.MidX, Bounds.MidY));

    /// <summary>Something that its drawing depends on has changed without its knowing.</summary>
    public void Redraw() => Changed();

    /// <summary>Scrolls whatever it lies in until it can be seen.</summary>
    public void Reveal()
    {
        for (var node = Parent; node is not null; node = node.Parent)
            if (node is ScrollArea area) area.Reveal(this);
    }

    /// <summary>A point of the window, in pixels, told in the units of its arrangement.</summary>
    public SKPoint FromWindow(SKPoint pixels) => ToWindow.TryInvert(out var back) ? back.MapPoint(pixels) : pixels;
}

/// <summary>Something that is done to the drawing of a whole subtree.</summary>
public abstract class LayerEffect
{
    /// <summary>It holds for the element's own drawing, not for what lies inside.</summary>
    public virtual bool OnlyItself => false;

    /// <summary>Called before the subtree is drawn; usually saves a layer.</summary>
    public abstract void Begin(SKCanvas canvas, SKRect bounds);

    /// <summary>Called after it; must put the canvas back.</summary>
    public abstract void End(SKCanvas canvas, SKRect bounds);
}
