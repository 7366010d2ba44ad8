using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// An area that scrolls vertically, or horizontally if its children form a row. Its padding must leave room for shadows, which are cut off at
/// the edges.
/// </summary>
public class ScrollArea : Element, IScrollable
{
    const float WheelStep = 90, BarRoom = 16;

    float position, view, length, speed, moved, heading, origin;
    Tween? motion;
    ScrollBar bar;

    public ScrollArea(string name = "") : base(name)
    {
        Flow = Flow.Column;
        ClipsChildren = true;
        bar = new(this);
    }

    public bool IsHorizontal => Flow == Flow.Row;

    /// <summary>Scroll position in layout units, from 0 to <see cref="MaxPosition"/>.</summary>
    public float Position
    {
        get => position;
        set
        {
            motion?.Stop();
            Move(Math.Max(0, value));
            InvalidateChildLayout(); // the content may have grown, so the position is limited only after the next layout
        }
    }

    public float MaxPosition => Math.Max(0, length - view);

    /// <summary>Length of the visible part, in layout units.</summary>
    public float VisibleLength => view;

    /// <summary>Whether a scroll bar appears when the content is longer than the area.</summary>
    public bool HasBar { get; set; } = true;

    bool MayHaveBar => HasBar && !IsHorizontal;

    public event Action? Scrolled;

    /// <summary>Scrolls smoothly to a position.</summary>
    public void ScrollTo(float target, double seconds = .3) => ScrollTo(() => target, seconds, Ease.OutCubic);

    /// <summary>Scrolls smoothly until a child is at the given place of the visible part: 0 is the start, .5 the middle, 1 the end.</summary>
    public void ScrollTo(Element child, float place = .5f, double seconds = .3) => ScrollTo(() => Goal(child, place), seconds, Ease.InOutQuad);

    public void JumpTo(Element child, float place = .5f) => JumpWhenArranged(() => Goal(child, place));

    /// <summary>Scrolls just far enough to show the whole child.</summary>
    public void ScrollIntoView(Element child)
    {
        if (view <= 0) // not arranged yet
        {
            JumpTo(child);
            return;
        }
        var (start, size) = Extent(child);
        var target = Math.Max(Math.Min(position, start - 12), Math.Min(start, start + size - view + 12));
        if (Math.Abs(target - position) > 1) ScrollTo(target);
    }

    float Goal(Element child, float place)
    {
        var (start, size) = Extent(child);
        return start - (view - size) * place;
    }

    (float Start, float Size) Extent(Element child) => IsHorizontal
        ? (child.Bounds.Left - Bounds.Left, child.Bounds.Width)
        : (child.Bounds.Top - Bounds.Top, child.Bounds.Height);

    protected void ScrollTo(Func<float> goal, double seconds, Ease ease)
    {
        motion?.Stop();
        aim = null;
        if (World is not { } world)
        {
            JumpWhenArranged(goal);
            return;
        }
        origin = position;
        heading = Math.Clamp(goal(), 0, MaxPosition);
        motion = world.Tweens.Start(this, new Tween(seconds, () => t => Move(origin + (Math.Clamp(goal(), 0, MaxPosition) - origin) * t)).With(ease));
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
        Scrolled?.Invoke();
    }

    /// <summary>Called after each change of the scroll position.</summary>
    protected virtual void Scrolling() { }

    Func<float>? aim;

    /// <summary>Jumps to a position after the next layout, when the sizes of the content are known.</summary>
    protected void JumpWhenArranged(Func<float> goal)
    {
        motion?.Stop();
        aim = goal;
        InvalidateChildLayout();
    }

    bool barShown;

    protected override SKSize MeasureContent(Painter painter, float roomX, float roomY) =>
        base.MeasureContent(painter, IsHorizontal ? 1e5f : roomX, roomY);

    protected override void ArrangeContent(Painter painter, SKRect area)
    {
        var inset = Inset(painter);
        view = IsHorizontal ? Bounds.Width : Bounds.Height;
        var besideBar = area with { Right = area.Right - BarRoom };
        // Assumes that a scroll bar is needed if there was one before, and arranges the content again if that was wrong.
        Lay(MayHaveBar && barShown ? besideBar : area);
        var needsBar = MaxPosition > 1;
        if (MayHaveBar && barShown != needsBar) Lay(needsBar ? besideBar : area);
        barShown = MaxPosition > 1;
        aim = null;

        void Lay(SKRect area)
        {
            var size = ArrangeScrolledContent(painter, area);
            length = size + (IsHorizontal ? inset.Left + inset.Right : inset.Top + inset.Bottom);
            var target = Math.Clamp(aim?.Invoke() ?? position, 0, MaxPosition);
            var isMoving = dragging || motion is { Stopped: false } && aim is null;
            if (isMoving || target == position) return;
            position = target;
            Scrolling();
            Changed();
        }
    }

    /// <summary>Arranges the content and returns its length.</summary>
    protected virtual float ArrangeScrolledContent(Painter painter, SKRect area)
    {
        var size = MeasureContent(painter, area.Width, area.Height);
        var all = area;
        if (IsHorizontal) all.Right = area.Left + Math.Max(area.Width, size.Width);
        else all.Bottom = area.Top + Math.Max(area.Height, size.Height);
        base.ArrangeContent(painter, all);
        return IsHorizontal ? size.Width : size.Height;
    }

    /// <summary>Offset at which the content is drawn, rounded to whole pixels so that texts stay sharp.</summary>
    protected internal override SKPoint ScrollOffset
    {
        get
        {
            var scale = DrawnBy?.Scale ?? 1;
            var by = -MathF.Round(position * scale) / scale;
            return IsHorizontal ? new(by, 0) : new(0, by);
        }
    }

    protected override void Copied()
    {
        base.Copied();
        motion = null;
        aim = null;
        dragging = false;
        Scrolled = null;
        bar = new(this);
    }

    protected internal override bool SetAttribute(string attribute, string value)
    {
        if (attribute != "bar") return base.SetAttribute(attribute, value);
        HasBar = value != "none";
        return true;
    }

    protected internal override void DrawOver(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        if (MaxPosition <= 1) return;
        Shade(canvas, painter, atStart: true, Math.Min(1, position / 30));
        Shade(canvas, painter, atStart: false, Math.Min(1, (MaxPosition - position) / 30));
        if (MayHaveBar) bar.Draw(canvas, painter);
    }

    /// <summary>Draws a soft shadow at an edge beyond which the content continues.</summary>
    void Shade(SKCanvas canvas, Painter painter, bool atStart, float strength)
    {
        if (strength <= 0) return;
        const float Deep = 12;
        var edge = atStart ? new SKPoint(Bounds.Left, Bounds.Top) : new SKPoint(Bounds.Right, Bounds.Bottom);
        var inner = atStart ? 1 : -1;
        var to = IsHorizontal ? new SKPoint(edge.X + Deep * inner, edge.Y) : new SKPoint(edge.X, edge.Y + Deep * inner);
        var dark = painter.Theme.Color("wood.deep");
        using var shader = SKShader.CreateLinearGradient(edge, to, [dark.WithAlpha((byte)(70 * strength)), dark.WithAlpha(0)], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        var area = Bounds;
        if (MayHaveBar) area.Right -= BarRoom;
        canvas.DrawRect(area, paint);
    }

    protected internal override IPointerHandler? PartAt(SKPoint at)
    {
        var hasBarNow = MayHaveBar && MaxPosition > 1;
        return hasBarNow && at.X > Bounds.Right - BarRoom ? bar : null;
    }

    bool dragging;

    float Along(SKPoint by) => IsHorizontal ? by.X : by.Y;

    bool IScrollable.TryStartDrag(SKPoint by)
    {
        var across = IsHorizontal ? by.Y : by.X;
        if (MaxPosition <= 1 || Math.Abs(Along(by)) < Math.Abs(across)) return false;
        motion?.Stop();
        dragging = true;
        speed = 0;
        moved = 0;
        if (World is { } world) world.Animating += MeasureSpeed;
        return true;
    }

    /// <summary>Measures how fast the content is dragged, for its momentum after the release.</summary>
    void MeasureSpeed(float seconds)
    {
        if (!dragging || Destroyed)
        {
            World.Current.Animating -= MeasureSpeed;
            return;
        }
        if (seconds <= 0) return;
        speed += (moved / seconds - speed) * .6f;
        moved = 0;
    }

    bool IsBeyondEnd => position < 0 || position > MaxPosition;

    void IScrollable.Drag(SKPoint by)
    {
        var step = -Along(by);
        moved += step;
        Move(position + (IsBeyondEnd ? step * .35f : step));
    }

    void IScrollable.EndDrag()
    {
        dragging = false;
        if (World is { } world) world.Animating -= MeasureSpeed;
        // The momentum lasts for a second. If it would lead past the end, it takes less time instead of becoming slower.
        var target = Math.Clamp(position + speed * .25f, 0, MaxPosition);
        var seconds = .3;
        if (!IsBeyondEnd) seconds = Math.Clamp(4 * (target - position) / (speed == 0 ? 1 : speed), .05, 1);
        if (target != position) ScrollTo(() => target, seconds, Ease.OutQuart);
    }

    bool IScrollable.Wheel(SKPoint by)
    {
        var step = -(IsHorizontal && by.X != 0 ? by.X : by.Y) * WheelStep;
        var from = motion is { Stopped: false } ? heading : position;
        var to = Math.Clamp(from + step, 0, MaxPosition);
        if (to == from && to == position) return false;
        ScrollTo(to, .18);
        return true;
    }

    /// <summary>The vertical scroll bar at the right edge.</summary>
    sealed class ScrollBar(ScrollArea area) : IPointerHandler, IDraggable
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
                var top = track.Top + (track.Height - size) * Math.Clamp(area.position / area.MaxPosition, 0, 1);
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

        void IPointerHandler.PointerOver(bool on)
        {
            over = on;
            Turn(on ? "hover" : "");
        }

        void IPointerHandler.PointerDown(SKPoint at)
        {
            var thumb = Thumb;
            grabbed = at.Y >= thumb.Top && at.Y <= thumb.Bottom ? at.Y - thumb.Top : thumb.Height / 2;
            Turn("pressed");
            Follow(at);
        }

        void IPointerHandler.PointerMove(SKPoint at) => Follow(at);
        void IPointerHandler.PointerUp(SKPoint at, bool inside) => Turn(over ? "hover" : "");

        void Follow(SKPoint at)
        {
            var room = Track.Height - Thumb.Height;
            if (room <= 0) return;
            area.motion?.Stop();
            area.Move(Math.Clamp((at.Y - grabbed - Track.Top) / room, 0, 1) * area.MaxPosition);
        }
    }
}
