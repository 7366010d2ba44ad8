using System.Numerics;
using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>An element that shows the view of a 3D camera. Objects in the view can be clicked.</summary>
public class CameraImage : Element, IAnimatedElement
{
    Hand hand;
    Camera3D? camera;
    int seen;

    public CameraImage(string name = "") : base(name)
    {
        hand = new Hand(this);
        Add<AnimationDriver>();
    }

    void IAnimatedElement.AdvanceAnimation(float seconds)
    {
        if (camera is not null && camera.TextureVersion != seen) Redraw();
    }

    /// <summary>The camera whose image is shown, rendered at the size of this element.</summary>
    public Camera3D? Camera
    {
        get => camera;
        set
        {
            camera = value;
            if (camera is not null) camera.ShownBy = this;
            Redraw();
        }
    }

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        base.Draw(canvas, painter, inherited);
        if (camera is not { Destroyed: false } || DrawnBy?.Skia is not { } skia) return;
        var size = BoundsInPixels.Size;
        camera.TextureSize = ((int)MathF.Ceiling(size.Width), (int)MathF.Ceiling(size.Height));
        seen = camera.TextureVersion;
        if (camera.Texture is not { } texture) return;
        using var picture = skia.WrapTexture(texture);
        canvas.DrawImage(picture, Bounds, new SKSamplingOptions(SKFilterMode.Linear));
    }

    protected override void Copied()
    {
        base.Copied();
        hand = new Hand(this);
    }

    /// <summary>Returns a pointer handler only over 3D objects that can be clicked. Elsewhere, dragging scrolls the page.</summary>
    protected internal override IPointerHandler? PartAt(SKPoint at) => hand.Under(at) is null ? null : hand;

    sealed class Hand(CameraImage view) : IPointerHandler, IDraggable
    {
        TouchDispatcher? touch;

        public TouchZone? Under(SKPoint at)
        {
            if (view.camera is not { Destroyed: false } camera || view.World is not { } world) return null;
            touch ??= new TouchDispatcher(world);
            var b = view.Bounds;
            return touch.Find(camera, new Vector2((at.X - b.Left) / b.Width, (at.Y - b.Top) / b.Height), b.Width / b.Height);
        }

        public void PointerDown(SKPoint at) => touch?.Press(Under(at), new(at.X, at.Y));
        public void PointerMove(SKPoint at) => touch?.Move(new(at.X, at.Y));
        public void PointerUp(SKPoint at, bool inside) => touch?.Release(Under(at), new(at.X, at.Y));
    }
}
