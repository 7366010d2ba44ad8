using SkiaSharp;

namespace Vexillora.Client.Core;

/// <summary>Lets the player move an element with the pointer.</summary>
public sealed class DragAndDrop : Component, IPointerHandler, IDraggable
{
    /// <summary>Position of the pointer in the previous frame.</summary>
    SKPoint last;

    void IPointerHandler.PointerDown(SKPoint at) => last = GameClient.Interface.Pointer;

    void IPointerHandler.PointerMove(SKPoint at)
    {
        var element = (Element)Node;
        var now = GameClient.Interface.Pointer;
        (element.X, element.Y) = (element.X + now.X - last.X, element.Y + now.Y - last.Y);
        last = now;
    }
}
