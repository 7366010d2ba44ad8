using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// An area that scrolls vertically, or horizontally if its children form a row. Its padding must leave room for shadows, which are cut off at
/// the edges.
/// </summary>
public class ScrollArea : Element, IScrolls
{
    const float WheelStep = 90, BarRoom = 16;

    float position, view, length, speed, moved, heading, origin;
    Tween? motion;
    ScrollBar bar;

    public ScrollArea(string name = "") : base(name)
    {
        Flow = Flow.Column;
        Clips = true;
        bar = new(this);
    }

    public bool Sideways => Flow == Flow.Row;

    /// <summary>Scroll position in layout units, from 0 to <see cref="End"/>.</summary>
    public float Position
    {
        get => position;
        set
        {
            motion?.Stop();
            Move(Math.Max(0, value));
            ArrangingInside(); // the content may have grown, so the position is limited only after the next layout
        }
    }

    public float End => Math.Max(0, length - view);

    /// <summary>Length of the visible part, in layout units.</summary>
    public float View => view;

    /// <summary>Whether a scroll bar appears when the content is longer than the area.</summary>
    public bool HasBar { get; set; } = true;

    public event Action? Moved;

    /// <summary>Scrolls smoothly to a position.</summary>
    public void GlideTo(float target, double seconds = .3) => GlideTo(() => target, seconds, Ease.OutCubic);

    /// <summary>Scrolls smoothly until a child is at the given place of the visible part: 0 is the start, .5 the middle, 1 the end.</summary>
    public void GlideTo(Element child, float place = .5f, double seconds = .3) => GlideTo(() => Goal(child, place), seconds, Ease.InOutQuad);

    public void JumpTo(Element child, float place = .5f) => Aim(() => Goal(child, place));

    /// <summary>Scrolls just far enough to show the whole child.</summary>
    public void Reveal(Element child)
    {
        if (view <= 0) // not arranged yet
        {
            JumpTo(child);
            return;
        }
        var (start, size) = Extent(child);
        var target = Math.Max(Math.Min(position, start - 12), Math.Min(start, start + size - view + 12));
        if (Math.Abs(target - position) > 1) GlideTo(target);
    }

    float Goal(Element child, float place)
    {
        var (start, size) = Extent(child);
        return start - (view - size) * place;
    }

    (float Start, float Size) Extent(Element child) => Sideways
        ? (child.Bounds.Left - Bounds.Left, child.Bounds.Width)
        : (child.Bounds.Top - Bounds.Top, child.Bounds.Height);

    protected void GlideTo(Func<float> goal, double seconds, Ease ease)
    {
        motion?.Stop();
        aim = null;
        if (World is not { } world)
        {
            Aim(goal);
            return;
        }
        origin = position;
        heading = Math.Clamp(goal(), 0, End);
        motion = world.Tweens.Start(this, new Tween(seconds, () => t => Move(origin + (Math.Clamp(goal(), 0, End) - origin) * t)).With(ease));
    }

    /// <summary>Corrects the scroll position after content above has grown, so that the visible part stays in place.</summary>
    protected void Shift(float by)
    {
        position += by;
        origin += by;
        heading += by;
    }

    void Move(float to)
    {
        if (position == to) return;
        position = to;
        Scrolling();
        Changed();
        Moved?.Invoke();
    }

    /// <summary>Called after each change of the scroll position.</summary>
    protected virtual void Scrolling() { }

    Func<float>? aim;

    /// <summary>Jumps to a position as soon as the sizes of the content are known.</summary>
    protected void Aim(Func<float> goal)
    {
        motion?.Stop();
        aim = goal;
        ArrangingInside();
    }

    bool barShown;

    protected override SKSize MeasureContent(Painter painter, float roomX, float roomY) =>
        base.MeasureContent(painter, Sideways ? 1e5f : roomX, roomY);

    protected override void ArrangeContent(Painter painter, SKRect area)
    {
        var inset = Inset(painter);
        view = Sideways ? Bounds.Width : Bounds.Height;
        var besideBar = area with { Right = area.Right - BarRoom };
        var mayHaveBar = HasBar && !Sideways;
        // Assumes that a scroll bar is needed if there was one before, and arranges the content again if that was wrong.
        Lay(mayHaveBar && barShown ? besideBar : area);
        if (mayHaveBar && barShown != End > 1) Lay(End > 1 ? besideBar : area);
        barShown = End > 1;
        aim = null;

        void Lay(SKRect area)
        {
            var size = LayContent(painter, area);
            length = size + (Sideways ? inset.Left + inset.Right : inset.Top + inset.Bottom);
            var target = Math.Clamp(aim?.Invoke() ?? position, 0, End);
            if (dragging || motion is { Stopped: false } && aim is null || target == position) return;
            position = target;
            Scrolling();
            Changed();
        }
    }

    /// <summary>Arranges the content and returns its length.</summary>
    protected virtual float LayContent(Painter painter, SKRect area)
    {
        var size = MeasureContent(painter, area.Width, area.Height);
        var all = Sideways ? area with { Right = area.Left + Math.Max(area.Width, size.Width) } : area with { Bottom = area.Top + Math.Max(area.Height, size.Height) };
        base.ArrangeContent(painter, all);
        return Sideways ? size.Width : size.Height;
    }

    /// <summary>Offset at which the content is drawn, rounded to whole pixels so that texts stay sharp.</summary>
    protected internal override SKPoint Scrolled
    {
        get
        {
            var scale = Seen?.Scale ?? 1;
            var by = -MathF.Round(position * scale) / scale;
            return Sideways ? new(by, 0) : new(0, by);
        }
    }

    protected override void Copied()
    {
        base.Copied();
        (motion, aim, dragging, Moved) = (null, null, false, null);
        bar = new(this);
    }

    protected internal override bool Set(string attribute, string value)
    {
        if (attribute != "bar") return base.Set(attribute, value);
        HasBar = value != "none";
        return true;
    }

    protected internal override void DrawOver(SKCanvas canvas, Painter painter, Surroundings around)
    {
        if (End <= 1) return;
        Shade(canvas, painter, atStart: true, Math.Min(1, position / 30));
        Shade(canvas, painter, atStart: false, Math.Min(1, (End - position) / 30));
        if (HasBar && !Sideways) bar.Draw(canvas, painter);
    }

    /// <summary>Draws a soft shadow at an edge beyond which the content continues.</summary>
    void Shade(SKCanvas canvas, Painter painter, bool atStart, float strength)
    {
        if (strength <= 0) return;
        const float Deep = 12;
        var edge = atStart ? new SKPoint(Bounds.Left, Bounds.Top) : new SKPoint(Bounds.Right, Bounds.Bottom);
        var inner = atStart ? 1 : -1;
        var to = Sideways ? new SKPoint(edge.X + Deep * inner, edge.Y) : new SKPoint(edge.X, edge.Y + Deep * inner);
        var dark = painter.Theme.Color("wood.deep");
        using var shader = SKShader.CreateLinearGradient(edge, to, [dark.WithAlpha((byte)(70 * strength)), dark.WithAlpha(0)], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        var area = Bounds;
        if (HasBar && !Sideways) area.Right -= BarRoom;
        canvas.DrawRect(area, paint);
    }

    protected internal override IPointer? Grip(SKPoint at) => HasBar && !Sideways && End > 1 && at.X > Bounds.Right - BarRoom ? bar : null;

    bool dragging;

    float Along(SKPoint by) => Sideways ? by.X : by.Y;

    bool IScrolls.TakesDrag(SKPoint by)
    {
        if (End <= 1 || Math.Abs(Along(by)) < (Sideways ? Math.Abs(by.Y) : Math.Abs(by.X))) return false;
        motion?.Stop();
        (dragging, speed, moved) = (true, 0, 0);
        if (World is { } world) world.Gliding += Measure;
        return true;
    }

    /// <summary>Measures how fast the content is dragged, for its momentum after the release.</summary>
    void Measure(float seconds)
    {
        if (!dragging || Destroyed) World.Current.Gliding -= Measure;
        else if (seconds > 0) (speed, moved) = (speed + (moved / seconds - speed) * .6f, 0);
    }

    void IScrolls.Drag(SKPoint by)
    {
        var step = -Along(by);
        moved += step;
        var beyond = position < 0 || position > End;
        Move(position + (beyond ? step * .35f : step));
    }

    void IScrolls.DragEnd()
    {
        dragging = false;
        if (World is { } world) world.Gliding -= Measure;
        // The momentum lasts for a second. If it would lead past the end, it takes less time instead of becoming slower.
        var target = Math.Clamp(position + speed * .25f, 0, End);
        var seconds = position < 0 || position > End ? .3 : Math.Clamp(4 * (target - position) / (speed == 0 ? 1 : speed), .05, 1);
        if (target != position) GlideTo(() => target, seconds, Ease.OutQuart);
    }

    bool IScrolls.Wheel(SKPoint by)
    {
        var step = -(Sideways && by.X != 0 ? by.X : by.Y) * WheelStep;
        var from = motion is { Stopped: false } ? heading : position;
        var to = Math.Clamp(from + step, 0, End);
        if (to == from && to == position) return false;
        GlideTo(to, .18);
        return true;
    }

    /// <summary>The vertical scroll bar at the right edge.</summary>
    sealed class ScrollBar(ScrollArea area) : IPointer, IKeepsPointer
    {
        string state = "";
        bool over;
        float grabbed;

        SKRect Track => new(area.Bounds.Right - 12, area.Bounds.Top + 6, area.Bounds.Right - 4, area.Bounds.Bottom - 6);

        SKRect Thumb
        {
            get
            {
                var track = Track;
                var size = Math.Max(36, track.Height * area.view / area.length);
                var top = track.Top + (track.Height - size) * Math.Clamp(area.position / area.End, 0, 1);
                return new(track.Left, top, track.Right, top + size);
            }
        }

        public void Draw(SKCanvas canvas, Painter painter)
        {
            painter.Box(canvas, Track, painter.Theme.Box("scroll.track"));
            painter.Box(canvas, Thumb, painter.Theme.Box("scroll.thumb", state));
        }

        void Turn(string to)
        {
            state = to;
            area.Changed();
        }

        void IPointer.PointerOver(bool on)
        {
            over = on;
            Turn(on ? "hover" : "");
        }

        void IPointer.PointerDown(SKPoint at)
        {
            var thumb = Thumb;
            grabbed = at.Y >= thumb.Top && at.Y <= thumb.Bottom ? at.Y - thumb.Top : thumb.Height / 2;
            Turn("pressed");
            Follow(at);
        }

        void IPointer.PointerMove(SKPoint at) => Follow(at);
        void IPointer.PointerUp(SKPoint at, bool inside) => Turn(over ? "hover" : "");

        void Follow(SKPoint at)
        {
            var room = Track.Height - Thumb.Height;
            if (room <= 0) return;
            area.motion?.Stop();
            area.Move(Math.Clamp((at.Y - grabbed - Track.Top) / room, 0, 1) * area.End);
        }
    }
}
