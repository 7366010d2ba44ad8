using System.Numerics;

namespace Vexillora.Client.Core;

/// <summary>Rotates its node continuously.</summary>
public class SimpleRotate : Component
{
    public bool rotX, rotY, rotZ;

    /// <summary>Speed around each axis, in degrees per second.</summary>
    public float rotXSpeed = 50, rotYSpeed = 50, rotZSpeed = 50;

    protected override void Frame()
    {
        var turn = new Vector3(rotX ? -rotXSpeed : 0, rotY ? rotYSpeed : 0, rotZ ? -rotZSpeed : 0) * World.FrameTime;
        if (Node is Node3D target) target.Rotate(turn);
        else if (Node is Element element) element.Rotation -= turn.Z;
    }
}

/// <summary>A second name for <see cref="SimpleRotate"/> in layouts.</summary>
public sealed class Generic_SimpleRotate : SimpleRotate;

/// <summary>Moves its node continuously.</summary>
public sealed class Generic_SimpleTranslate : Component
{
    public bool moveX, moveY, moveZ;

    /// <summary>Speed along each axis, in units per second.</summary>
    public float moveXSpeed = 2, moveYSpeed = 2, moveZSpeed = 2;

    protected override void Frame()
    {
        var step = new Vector3(moveX ? -moveXSpeed : 0, moveY ? moveYSpeed : 0, moveZ ? -moveZSpeed : 0) * World.FrameTime;
        if (Node is Node3D target) target.Position += Vector3.Transform(step, target.Rotation);
        else if (Node is Element element) (element.ShiftX, element.ShiftY) = (element.ShiftX + step.X, element.ShiftY - step.Y);
    }
}

/// <summary>Makes its node float as if on water: up and down, with a gentle sway.</summary>
public sealed class Generic_WaterBob : Component
{
    public float bobbingHeight = .08f, bobbingSpeed = 1.5f;

    /// <summary>Largest tilt, in degrees.</summary>
    public float rotationAmount = .8f;

    /// <summary>Whether speed and tilt vary randomly, so that neighbouring objects don't move in step.</summary>
    public bool randomOffset = true;

    /// <summary>Range of the random numbers that are added to speed and tilt.</summary>
    public Vector2 randomRange = new(.1f, 1);

    Vector3 startPos;
    Quaternion startRotation;

    Node3D Target => (Node3D)Node;

    protected override void FirstFrame()
    {
        startPos = Target.WorldPosition;
        startRotation = Target.Rotation;
        if (!randomOffset) return;
        bobbingSpeed += RandomAmount();
        rotationAmount += RandomAmount();
    }

    float RandomAmount() => float.Lerp(randomRange.X, randomRange.Y, Random.Shared.NextSingle());

    protected override void Frame()
    {
        var t = (float)World.Time * bobbingSpeed;
        Target.WorldPosition = Target.WorldPosition with { Y = startPos.Y + bobbingHeight * MathF.Sin(t) };
        Target.Rotation = startRotation;
        Target.Rotate(rotationAmount * new Vector3(MathF.Sin(t * .5f), MathF.Sin(t * .7f), MathF.Sin(t * .9f)));
    }
}

/// <summary>Makes the node's 3D objects fly away from its centre, spinning, shrinking, and faster and faster.</summary>
public sealed class HalloweenFX : Component
{
    /// <summary>Number of flying 3D objects, which are the node's children. If there are fewer children, the first one is copied.</summary>
    public int N = 20;

    /// <summary>
    /// Distance by which all objects move along the negative z axis in each frame. Each object also moves in a direction of its own.
    /// </summary>
    float v;

    protected override void Shown()
    {
        v = 0;
        for (var i = 0; i < N; i++)
        {
            var part = Child(i) ?? (Child(0) is { } first ? (Node3D)first.Copy(Node) : null);
            if (part is null) return;
            part.Position = Vector3.Zero;
            part.Scale = new(1.8f);
            part.Rotation = Quaternion.Normalize(new(RandomComponent(), RandomComponent(), RandomComponent(), RandomComponent()));
        }

        static float RandomComponent() => Random.Shared.NextSingle() * 2 - 1;
    }

    Node3D? Child(int index) => Node.Children.Count > index ? Node.Children[index] as Node3D : null;

    protected override void Frame()
    {
        var dt = World.FrameTime;
        v += dt / 50;
        for (var i = 0; i < N && Child(i) is { } part; i++)
        {
            part.Scale = new(Math.Max(.01f, part.Scale.X - dt));
            part.Rotate(new(0, 150 * dt, 0));
            part.Position += new Vector3(0, 0, -v) + Vector3.Transform(new(0, 0, dt), part.Rotation);
        }
    }
}

/// <summary>Switches a camera on for a single frame, as if it took a photo.</summary>
public sealed class PhotoManager : Component
{
    public Camera3D? uiCamera;

    public void TakePhoto()
    {
        if (uiCamera is null) return;
        uiCamera.Enabled = true;
        CallLater(nameof(SwitchOff), 0);
    }

    void SwitchOff()
    {
        uiCamera!.Enabled = false;
        Main.TraceLog("Vexillora.PhotoManager.TakePhoto: the camera is off again");
    }
}
