using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// A panel that opens beside a control and above everything else, such as a dropdown's list. It closes when the player presses elsewhere or the
/// control disappears.
/// </summary>
public sealed class Popup : Element, IPointerHandler
{
    const float OwnerGap = 4, Edge = 8; // in layout units

    sealed class OwnerWatcher : Component
    {
        protected override void Frame() => ((Popup)Node).CheckOwner();
    }

    readonly Element owner, content;
    readonly float height;
    SKRect ownerBounds;

    Popup(Element owner, Element content, float height) : base("Popup")
    {
        this.owner = owner;
        this.content = content;
        this.height = height;
        Width = Length.Rest;
        Height = Length.Rest;
        Layer = 1000;
        content.Anchor = "left top";
        Add(content);
        Add<OwnerWatcher>();
    }

    /// <summary>Opens a popup below a control, or above it if there is too little room below and more above.</summary>
    /// <param name="height">Desired height in layout units. The popup becomes smaller if there is less room.</param>
    public static Popup Open(Element owner, Element content, float height)
    {
        var popup = new Popup(owner, content, height);
        var isBelow = popup.Place(UserInterface.Current!);
        (owner.Scene?.Root ?? World.Current.ActiveScene.Root).Add(popup);
        content.Appear(isBelow ? -8 : 8);
        return popup;
    }

    /// <summary>Positions the content below or above the control. Returns true for below.</summary>
    bool Place(UserInterface ui)
    {
        ownerBounds = owner.BoundsInPixels;
        var (left, top, right, bottom) = (ownerBounds.Left / ui.Scale, ownerBounds.Top / ui.Scale, ownerBounds.Right / ui.Scale, ownerBounds.Bottom / ui.Scale);
        float below = ui.Size.Height - bottom - OwnerGap - Edge, above = top - OwnerGap - Edge;
        var isBelow = height <= below || below >= above;
        content.Width = right - left;
        content.Height = Math.Min(height, isBelow ? below : above);
        content.X = Math.Clamp(left, Edge, Math.Max(Edge, ui.Size.Width - Edge - (right - left)));
        content.Y = isBelow ? bottom + OwnerGap : top - OwnerGap - content.Height.Units;
        return isBelow;
    }

    public event Action? Closed;

    public void Close()
    {
        if (IsDestroyed) return;
        Destroy();
        Closed?.Invoke();
    }

    /// <summary>Closes the popup if its control has disappeared, and moves it if the control has moved.</summary>
    void CheckOwner()
    {
        if (!owner.Active) Close();
        else if (owner.BoundsInPixels != ownerBounds) Place(UserInterface.Current!); // the control has moved, for example because the window has a new size
    }

    void IPointerHandler.PointerDown(SKPoint at)
    {
        if (!content.Bounds.Contains(at)) Close();
    }
}
