using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// Something that opens beside a control, over everything else, and closes when the player presses elsewhere or Escape,
/// or when its control goes away.
/// </summary>
public sealed class Popup : Element, IPointer
{
    const float Distance = 4, Edge = 8;

    sealed class Watch : Component
    {
        protected override void Frame() => ((Popup)Node).LookAfter();
    }

    readonly Element owner, content;

    Popup(Element owner, Element content) : base("Popup")
    {
        (this.owner, this.content) = (owner, content);
        (Width, Height, Layer) = (Length.Rest, Length.Rest, 1000);
        Add(content);
        Add<Watch>();
    }

    /// <summary>Opens below the control, or above it where there is more room. "height" is what the content would like.</summary>
    public static Popup Open(Element owner, Element content, float height)
    {
        var ui = Interface.Current!;
        var around = owner.InWindow;
        var (left, top, right, bottom) = (around.Left / ui.Scale, around.Top / ui.Scale, around.Right / ui.Scale, around.Bottom / ui.Scale);
        float below = ui.Units.Height - bottom - Distance - Edge, above = top - Distance - Edge;
        var under = height <= below || below >= above;
        height = Math.Min(height, under ? below : above);
        (content.At, content.Width, content.Height) = ("left top", right - left, height);
        (content.X, content.Y) = (Math.Clamp(left, Edge, Math.Max(Edge, ui.Units.Width - Edge - (right - left))), under ? bottom + Distance : top - Distance - height);
        var popup = new Popup(owner, content);
        (owner.Scene?.Root ?? ui.World.ActiveScene.Root).Add(popup);
        content.Appear(under ? -8 : 8);
        return popup;
    }

    public event Action? Closed;

    public void Close()
    {
        if (Destroyed) return;
        Destroy();
        Closed?.Invoke();
    }

    void LookAfter()
    {
        if (!owner.Active) Close();
    }

    void IPointer.PointerDown(SKPoint at)
    {
        if (!content.Bounds.Contains(at)) Close();
    }
}
