using System.Numerics;

namespace Vexillora.Client.Core;

/// <summary>Turns for ever.</summary>
public class SimpleRotate : Component
{
    public bool rotX, rotY, rotZ;

    /// <summary>Degrees a second.</summary>
    public float rotXSpeed = 50, rotYSpeed = 50, rotZSpeed = 50;

    protected override void Frame()
    {
        var turn = new Vector3(rotX ? -rotXSpeed : 0, rotY ? rotYSpeed : 0, rotZ ? -rotZSpeed : 0) * World.FrameTime;
        if (Node is Node3D thing) thing.Turn(turn);
        else if (Node is Element element) element.Turn -= turn.Z;
    }
}

/// <summary>The same under the name that some scenes use.</summary>
public sealed class Generic_SimpleRotate : SimpleRotate;

/// <summary>Drifts on for ever.</summary>
public sealed class Generic_SimpleTranslate : Component
{
    public bool moveX, moveY, moveZ;

    /// <summary>Units a second.</summary>
    public float moveXSpeed = 2, moveYSpeed = 2, moveZSpeed = 2;

    protected override void Frame()
    {
        var step = new Vector3(moveX ? -moveXSpeed : 0, moveY ? moveYSpeed : 0, moveZ ? -moveZSpeed : 0) * World.FrameTime;
        if (Node is Node3D thing) thing.Position += Vector3.Transform(step, thing.Rotation);
        else if (Node is Element element) (element.ShiftX, element.ShiftY) = (element.ShiftX + step.X, element.ShiftY - step.Y);
    }
}

/// <summary>Floats on water: up and down, with a gentle sway.</summary>
public sealed class Generic_WaterBob : Component
{
    public float bobbingHeight = .08f, bobbingSpeed = 1.5f;

    /// <summary>Degrees.</summary>
    public float rotationAmount = .8f;

    /// <summary>Neighbours move out of step.</summary>
    public bool randomOffset = true;

    public Vector2 randomRange = new(.1f, 1);

    Vector3 startPos;
    Quaternion startRotation;

    Node3D Thing => (Node3D)Node;

    protected override void FirstFrame()
    {
        (startPos, startRotation) = (Thing.WorldPosition, Thing.Rotation);
        if (!randomOffset) return;
        bobbingSpeed += Chance();
        rotationAmount += Chance();
    }

    float Chance() => float.Lerp(randomRange.X, randomRange.Y, Random.Shared.NextSingle());

    protected override void Frame()
    {
        var t = (float)World.Time * bobbingSpeed;
        Thing.WorldPosition = Thing.WorldPosition with { Y = startPos.Y + bobbingHeight * MathF.Sin(t) };
        Thing.Rotation = startRotation;
        Thing.Turn(rotationAmount * new Vector3(MathF.Sin(t * .5f), MathF.Sin(t * .7f), MathF.Sin(t * .9f)));
    }
}

/// <summary>A swarm that scatters from the middle, spinning and shrinking, faster and faster.</summary>
public sealed class HalloweenFX : Component
{
    /// <summary>How many there are; copies of the first child fill up.</summary>
    public int N = 20;

    float v;

    protected override void Shown()
    {
        v = 0;
        for (var i = 0; i < N; i++)
        {
            var one = Child(i) ?? (Child(0) is { } first ? (Node3D)first.Copy(Node) : null);
            if (one is null) return;
            one.Position = Vector3.Zero;
            one.Scale = new(1.8f);
            one.Rotation = Quaternion.Normalize(new(Any(), Any(), Any(), Any()));
        }

        static float Any() => Random.Shared.NextSingle() * 2 - 1;
    }

    Node3D? Child(int index) => Node.Children.Count > index ? Node.Children[index] as Node3D : null;

    protected override void Frame()
    {
        var dt = World.FrameTime;
        v += dt / 50;
        for (var i = 0; i < N && Child(i) is { } one; i++)
        {
            one.Scale = new(Math.Max(.01f, one.Scale.X - dt));
            one.Turn(new(0, 150 * dt, 0));
            one.Position += new Vector3(0, 0, -v) + Vector3.Transform(new(0, 0, dt), one.Rotation);
        }
    }
}

/// <summary>Lets a camera that is off take one picture.</summary>
public sealed class PhotoManager : Component
{
    public Camera3D? uiCamera;

    public void TakePhoto()
    {
        if (uiCamera is null) return;
        uiCamera.Enabled = true;
        CallLater(nameof(PutAway), 0);
    }

    void PutAway()
    {
        uiCamera!.Enabled = false;
        Main.TraceLog("Vexillora.PhotoManager.TakePhoto: the picture is taken");
    }
}
