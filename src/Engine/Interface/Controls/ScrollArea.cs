using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// An area that scrolls vertically, or horizontally if its children form a row. Its padding must leave room for shadows, which are cut off at
/// the edges.
/// </summary>
public class ScrollArea : Element, IScrollable
{
    const float WheelStep = 90, BarWidth = 16;

    float position, visibleLength, contentLength, speed, draggedDistance, targetPosition, startPosition;
    Tween? animation;
    ScrollBar bar;

    public ScrollArea(string name = "") : base(name)
    {
        Flow = Flow.Column;
        ClipsChildren = true;
        bar = new(this);
    }

    public bool IsHorizontal => Flow == Flow.Row;

    /// <summary>
    /// Scroll position in layout units, from 0 to <see cref="MaxPosition"/>. It can lie outside while the player drags the content beyond its end.
    /// </summary>
    public float Position
    {
        get => position;
        set
        {
            animation?.Stop();
            SetPosition(Math.Max(0, value));
            InvalidateChildLayout(); // the content may have grown, so the position is limited only after the next layout
        }
    }

    public float MaxPosition => Math.Max(0, contentLength - visibleLength);

    /// <summary>Length of the visible part, in layout units.</summary>
    public float VisibleLength => visibleLength;

    /// <summary>Whether a scroll bar appears when the content is longer than the area. Horizontal areas never have one.</summary>
    public bool HasBar { get; set; } = true;

    bool MayHaveBar => HasBar && !IsHorizontal;

    public event Action? Scrolled;

    /// <summary>Scrolls smoothly to a position.</summary>
    public void ScrollTo(float target, double seconds = .3) => ScrollTo(() => target, seconds, Ease.OutCubic);

    /// <summary>Scrolls smoothly until a child is at a certain position within the visible part.</summary>
    /// <param name="alignment">Position of the child: 0 for the start of the visible part, .5 for its middle, 1 for its end.</param>
    public void ScrollTo(Element child, float alignment = .5f, double seconds = .3) => ScrollTo(() => FindPosition(child, alignment), seconds, Ease.InOutQuad);

    public void JumpTo(Element child, float alignment = .5f) => JumpWhenArranged(() => FindPosition(child, alignment));

    /// <summary>Scrolls just far enough to show the whole child.</summary>
    public void ScrollIntoView(Element child)
    {
        if (visibleLength <= 0) // not arranged yet
        {
            JumpTo(child);
            return;
        }
        var (start, size) = FindExtent(child);
        var target = Math.Max(Math.Min(position, start - 12), Math.Min(start, start + size - visibleLength + 12));
        if (Math.Abs(target - position) > 1) ScrollTo(target);
    }

    float FindPosition(Element child, float alignment)
    {
        var (start, size) = FindExtent(child);
        return start - (visibleLength - size) * alignment;
    }

    (float Start, float Size) FindExtent(Element child) => IsHorizontal
        ? (child.Bounds.Left - Bounds.Left, child.Bounds.Width)
        : (child.Bounds.Top - Bounds.Top, child.Bounds.Height);

    protected void ScrollTo(Func<float> getTarget, double seconds, Ease ease)
    {
        animation?.Stop();
        pendingJump = null;
        if (World is not { } world)
        {
            JumpWhenArranged(getTarget);
            return;
        }
        startPosition = position;
        targetPosition = Math.Clamp(getTarget(), 0, MaxPosition);
        animation = world.Tweens.Start(this, new Tween(seconds, () => MoveTowardsTarget).With(ease));

        void MoveTowardsTarget(float progress)
        {
            var target = Math.Clamp(getTarget(), 0, MaxPosition);
            SetPosition(startPosition + (target - startPosition) * progress);
        }
    }

    /// <summary>Corrects the scroll position after content above has grown or shrunk, so that the visible part stays in place.</summary>
    protected void ShiftBy(float distance)
    {
        position += distance;
        startPosition += distance;
        targetPosition += distance;
    }

    void SetPosition(float to)
    {
        if (position == to) return;
        position = to;
        OnScrolled();
        Changed();
        Scrolled?.Invoke();
    }

    /// <summary>Lets derived classes react to a new scroll position.</summary>
    protected virtual void OnScrolled() { }

    Func<float>? pendingJump;

    /// <summary>Jumps to a position after the next layout, when the sizes of the content are known.</summary>
    protected void JumpWhenArranged(Func<float> getTarget)
    {
        animation?.Stop();
        pendingJump = getTarget;
        InvalidateChildLayout();
    }

    bool isBarVisible;

    protected override SKSize MeasureContent(Painter painter, float availableWidth, float availableHeight) =>
        base.MeasureContent(painter, IsHorizontal ? 1e5f : availableWidth, availableHeight);

    protected override void ArrangeContent(Painter painter, SKRect area)
    {
        var inset = GetInsets(painter);
        visibleLength = IsHorizontal ? Bounds.Width : Bounds.Height;
        var besideBar = area with { Right = area.Right - BarWidth };
        // Assumes that a scroll bar is needed if there was one before, and arranges the content again if that was wrong.
        ArrangeInside(MayHaveBar && isBarVisible ? besideBar : area);
        var needsBar = MaxPosition > 1;
        if (MayHaveBar && isBarVisible != needsBar) ArrangeInside(needsBar ? besideBar : area);
        isBarVisible = MaxPosition > 1;
        pendingJump = null;

        void ArrangeInside(SKRect area)
        {
            var size = ArrangeScrolledContent(painter, area);
            contentLength = size + (IsHorizontal ? inset.Left + inset.Right : inset.Top + inset.Bottom);
            var target = Math.Clamp(pendingJump?.Invoke() ?? position, 0, MaxPosition);
            var isMoving = isDragging || animation is { Stopped: false } && pendingJump is null;
            if (isMoving || target == position) return;
            position = target;
            OnScrolled();
            Changed();
        }
    }

    /// <summary>Arranges the content and returns its length.</summary>
    protected virtual float ArrangeScrolledContent(Painter painter, SKRect area)
    {
        var size = MeasureContent(painter, area.Width, area.Height);
        var content = area;
        if (IsHorizontal) content.Right = area.Left + Math.Max(area.Width, size.Width);
        else content.Bottom = area.Top + Math.Max(area.Height, size.Height);
        base.ArrangeContent(painter, content);
        return IsHorizontal ? size.Width : size.Height;
    }

    /// <summary>Offset at which the content is drawn, rounded to whole pixels so that texts stay sharp.</summary>
    protected internal override SKPoint ScrollOffset
    {
        get
        {
            var scale = DrawnBy?.Scale ?? 1;
            var offset = -MathF.Round(position * scale) / scale;
            return IsHorizontal ? new(offset, 0) : new(0, offset);
        }
    }

    protected override void Copied()
    {
        base.Copied();
        animation = null;
        pendingJump = null;
        isDragging = false;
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
        DrawEdgeShadow(canvas, painter, atStart: true, Math.Min(1, position / 30));
        DrawEdgeShadow(canvas, painter, atStart: false, Math.Min(1, (MaxPosition - position) / 30));
        if (MayHaveBar) bar.Draw(canvas, painter);
    }

    /// <summary>Draws a soft shadow at the start or end of the area, to show that the content continues there. "strength" is from 0 to 1.</summary>
    void DrawEdgeShadow(SKCanvas canvas, Painter painter, bool atStart, float strength)
    {
        if (strength <= 0) return;
        const float ShadowDepth = 12;
        var edge = atStart ? new SKPoint(Bounds.Left, Bounds.Top) : new SKPoint(Bounds.Right, Bounds.Bottom);
        var inner = atStart ? 1 : -1;
        var to = IsHorizontal ? new SKPoint(edge.X + ShadowDepth * inner, edge.Y) : new SKPoint(edge.X, edge.Y + ShadowDepth * inner);
        var dark = painter.Theme.Color("wood.deep");
        using var shader = SKShader.CreateLinearGradient(edge, to, [dark.WithAlpha((byte)(70 * strength)), dark.WithAlpha(0)], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        var area = Bounds;
        if (MayHaveBar) area.Right -= BarWidth;
        canvas.DrawRect(area, paint);
    }

    protected internal override IPointerHandler? PartAt(SKPoint at)
    {
        var hasBarNow = MayHaveBar && MaxPosition > 1;
        return hasBarNow && at.X > Bounds.Right - BarWidth ? bar : null;
    }

    bool isDragging;

    float AlongAxis(SKPoint distance) => IsHorizontal ? distance.X : distance.Y;

    bool IScrollable.TryStartDrag(SKPoint distance)
    {
        var across = IsHorizontal ? distance.Y : distance.X;
        if (MaxPosition <= 1 || Math.Abs(AlongAxis(distance)) < Math.Abs(across)) return false;
        animation?.Stop();
        isDragging = true;
        speed = 0;
        draggedDistance = 0;
        if (World is { } world) world.Animating += MeasureSpeed;
        return true;
    }

    /// <summary>Measures how fast the content is dragged, for its momentum after the release.</summary>
    void MeasureSpeed(float seconds)
    {
        if (!isDragging || IsDestroyed)
        {
            World.Current.Animating -= MeasureSpeed;
            return;
        }
        if (seconds <= 0) return;
        speed += (draggedDistance / seconds - speed) * .6f;
        draggedDistance = 0;
    }

    bool IsBeyondEnd => position < 0 || position > MaxPosition;

    void IScrollable.Drag(SKPoint distance)
    {
        var step = -AlongAxis(distance);
        draggedDistance += step;
        SetPosition(position + (IsBeyondEnd ? step * .35f : step));
    }

    void IScrollable.EndDrag()
    {
        isDragging = false;
        if (World is { } world) world.Animating -= MeasureSpeed;
        // After its release, the content keeps the pointer's speed at first, and stops after a second. If it reaches the end before, the
        // animation is shorter, so that it still begins at that speed.
        var target = Math.Clamp(position + speed * .25f, 0, MaxPosition);
        var seconds = .3; // for the way back from beyond the end
        if (!IsBeyondEnd) seconds = Math.Clamp(4 * (target - position) / (speed == 0 ? 1 : speed), .05, 1);
        if (target != position) ScrollTo(() => target, seconds, Ease.OutQuart);
    }

    bool IScrollable.ScrollByWheel(SKPoint distance)
    {
        var step = -(IsHorizontal && distance.X != 0 ? distance.X : distance.Y) * WheelStep;
        var from = animation is { Stopped: false } ? targetPosition : position;
        var to = Math.Clamp(from + step, 0, MaxPosition);
        if (to == from && to == position) return false;
        ScrollTo(to, .18);
        return true;
    }

    /// <summary>The vertical scroll bar at the right edge.</summary>
    sealed class ScrollBar(ScrollArea area) : IPointerHandler, IDraggable
    {
        /// <summary>Visual state of the scroll bar's thumb: "hover", "pressed", or empty.</summary>
        string state = "";
        bool isHovered;
        float grabOffset;

        SKRect Track => new(area.Bounds.Right - 12, area.Bounds.Top + 6, area.Bounds.Right - 4, area.Bounds.Bottom - 6);

        SKRect Thumb
        {
            get
            {
                var track = Track;
                var size = Math.Max(36, track.Height * area.visibleLength / area.contentLength);
                var top = track.Top + (track.Height - size) * Math.Clamp(area.position / area.MaxPosition, 0, 1);
                return new(track.Left, top, track.Right, top + size);
            }
        }

        public void Draw(SKCanvas canvas, Painter painter)
        {
            painter.DrawBox(canvas, Track, painter.Theme.Box("scroll.track"));
            painter.DrawBox(canvas, Thumb, painter.Theme.Box("scroll.thumb", state));
        }

        void SetState(string to)
        {
            state = to;
            area.Changed();
        }

        void IPointerHandler.PointerOver(bool on)
        {
            isHovered = on;
            SetState(on ? "hover" : "");
        }

        void IPointerHandler.PointerDown(SKPoint at)
        {
            var thumb = Thumb;
            grabOffset = at.Y >= thumb.Top && at.Y <= thumb.Bottom ? at.Y - thumb.Top : thumb.Height / 2;
            SetState("pressed");
            DragTo(at);
        }

        void IPointerHandler.PointerMove(SKPoint at) => DragTo(at);
        void IPointerHandler.PointerUp(SKPoint at, bool inside) => SetState(isHovered ? "hover" : "");

        void DragTo(SKPoint at)
        {
            var range = Track.Height - Thumb.Height;
            if (range <= 0) return;
            area.animation?.Stop();
            area.SetPosition(Math.Clamp((at.Y - grabOffset - Track.Top) / range, 0, 1) * area.MaxPosition);
        }
    }
}
