using System.Numerics;
using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>An element that shows the view of a 3D camera. Objects in the view can be clicked.</summary>
public class CameraImage : Element, IAnimatedElement
{
    TouchHandler touchHandler;
    Camera3D? camera;
    int drawnVersion;

    public CameraImage(string name = "") : base(name)
    {
        touchHandler = new TouchHandler(this);
        Add<AnimationDriver>();
    }

    void IAnimatedElement.AdvanceAnimation(float seconds)
    {
        if (camera is not null && camera.TextureVersion != drawnVersion) Redraw();
    }

    /// <summary>The camera whose image is shown, rendered at the size of this element.</summary>
    public Camera3D? Camera
    {
        get => camera;
        set
        {
            camera = value;
            if (camera is not null) camera.DisplayElement = this;
            Redraw();
        }
    }

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        base.Draw(canvas, painter, inherited);
        if (camera is not { IsDestroyed: false } || DrawnBy?.Skia is not { } skia) return;
        var size = BoundsInPixels.Size;
        camera.TextureSize = ((int)MathF.Ceiling(size.Width), (int)MathF.Ceiling(size.Height));
        drawnVersion = camera.TextureVersion;
        if (camera.Texture is not { } texture) return;
        using var image = skia.WrapTexture(texture);
        canvas.DrawImage(image, Bounds, new SKSamplingOptions(SKFilterMode.Linear));
    }

    protected override void Copied()
    {
        base.Copied();
        touchHandler = new TouchHandler(this);
    }

    /// <summary>
    /// Returns the handler for clicks if the point is over a 3D object that can be clicked; otherwise null, so that dragging there scrolls the page.
    /// </summary>
    protected internal override IPointerHandler? PartAt(SKPoint at) => touchHandler.FindZone(at) is null ? null : touchHandler;

    sealed class TouchHandler(CameraImage cameraImage) : IPointerHandler, IDraggable
    {
        TouchDispatcher? dispatcher;

        public TouchZone? FindZone(SKPoint at)
        {
            if (cameraImage.camera is not { IsDestroyed: false } camera || cameraImage.World is not { } world) return null;
            dispatcher ??= new TouchDispatcher(world);
            var b = cameraImage.Bounds;
            return dispatcher.Find(camera, new Vector2((at.X - b.Left) / b.Width, (at.Y - b.Top) / b.Height), b.Width / b.Height);
        }

        public void PointerDown(SKPoint at) => dispatcher?.Press(FindZone(at), new(at.X, at.Y));
        public void PointerMove(SKPoint at) => dispatcher?.Move(new(at.X, at.Y));
        public void PointerUp(SKPoint at, bool inside) => dispatcher?.Release(FindZone(at), new(at.X, at.Y));
    }
}
