using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>
/// An arrow that stands for a player's guess of a number. It flies slowly until everybody has guessed, then hits the target and shows how far the
/// guess was off.
/// </summary>
public sealed class ArrowController : Component
{
    /// <summary>How deep the arrow sticks in its target, in metres.</summary>
    const float StuckDepth = .10f;

    static readonly Dictionary<string, SurfaceFinish> Finishes = new()
    {
        ["shaft"] = SurfaceFinish.Read("#c99a5e pattern=wood"),
        ["tip"] = SurfaceFinish.Read("#5d6470 metal=.7 gloss=.5"),
        ["feather"] = SurfaceFinish.Read("#ffffff tint=1 gloss=.1"),
        ["nock"] = SurfaceFinish.Read("#f4e6c8"),
    };

    static readonly Lazy<Mesh> Shape = new(Build);
    static readonly Material Paint = Materials.Solid(1.1f, bothSides: true);

    // colours of the feathers, by the player's colour
    static readonly Vector3 mRed = SurfaceFinish.Hex("#f0382a"), mGreen = SurfaceFinish.Hex("#4cd048"), mBlue = SurfaceFinish.Hex("#3a86ff");

    /// <summary>Factor of the arrow's speed when it isn't in slow motion: 1 means 2 metres per second.</summary>
    public float speed = 5;

    /// <summary>Speed of the arrow in slow motion, in metres per second.</summary>
    public float slowSpeed = .25f;

    /// <summary>Whether the arrow flies in slow motion, while other players are still answering the question.</summary>
    public bool slowMove;
    public Vector3 target;
    /// <summary>Colour of the player who shoots: "green" or "blue". All other words mean red.</summary>
    public string color = "none";

    /// <summary>Time at which the arrow was shot (see World.Time).</summary>
    public double spawnTime;

    /// <summary>Seconds after the shot until the arrow disappears.</summary>
    public double destroyTime = 15;

    /// <summary>Whether the arrow is flying.</summary>
    public bool fired;
    public ValuePlate labelLeft = null!, labelRight = null!;

    Model3D arrow = null!;

    /// <summary>Distance from the arrow to the target when it was last fired, in metres.</summary>
    float flightLength;

    /// <summary>Camera that the arrow's labels always face.</summary>
    public Camera3D? Viewer { set => labelLeft.Viewer = labelRight.Viewer = value; }

    /// <summary>Raised when the arrow hits its target.</summary>
    public event Action? Landed;

    Node3D Tip => (Node3D)Node;

    protected override void Created()
    {
        arrow = Node.Add(new Model3D("Arrow", Shape.Value, Paint));
        (labelLeft, labelRight) = (Plate("labelLeft", -1), Plate("labelRight", 1));
        spawnTime = World.Time;

        ValuePlate Plate(string name, int side)
        {
            var plate = Node.Add(new ValuePlate(name) { Position = new(0, 0, -.78f), Side = side });
            plate.SetActive(false);
            return plate;
        }
    }

    protected override void Shown() => World.Animating += Advance;
    protected override void Hidden() => World.Animating -= Advance;

    void Advance(float seconds)
    {
        if (World.Time > spawnTime + destroyTime)
        {
            Node.Destroy();
            return;
        }
        if (!fired) return;
        var remaining = Vector3.Distance(Tip.WorldPosition, target);
        if (remaining > .5f)
        {
            var step = seconds * (slowMove ? slowSpeed : speed * 2);
            Tip.WorldPosition = Vector3.Lerp(Tip.WorldPosition, target, Math.Min(1, step / remaining));
            MoveAlongArc(Vector3.Distance(Tip.WorldPosition, target));
            return;
        }
        SoundManager.Play(SoundManager.instance.arrow2Sound);
        Tip.WorldPosition = target;
        fired = false;
        arrow.Position = new(0, 0, StuckDepth);
        arrow.Rotation = Quaternion.Identity;
        Landed?.Invoke();
    }

    /// <summary>Moves the visible arrow along a flat arc, while its node flies straight. "remaining" is the distance to the target.</summary>
    void MoveAlongArc(float remaining)
    {
        if (slowMove || flightLength <= 0) return;
        var done = Math.Clamp(1 - remaining / flightLength, 0, 1);
        arrow.Position = new(0, flightLength * .05f * MathF.Sin(done * MathF.PI), 0);
        arrow.Rotation = Angles.ToQuaternion(new(MathF.Atan(.16f * MathF.Cos(done * MathF.PI)) * -180 / MathF.PI, 0, 0));
    }

    /// <summary>Gives the arrow's feathers the colour of the player who shoots (see <see cref="color"/>).</summary>
    public void SetColor() => arrow.Uniforms.Set("tint", color switch { "green" => mGreen, "blue" => mBlue, _ => mRed });

    /// <summary>Fires the arrow in slow motion, while other players are still answering the question.</summary>
    public void FireArrowSlow()
    {
        slowMove = true;
        Fire();
    }

    /// <summary>Fires the arrow at full speed, and restarts the time after which the arrow disappears.</summary>
    public void FireArrowNormal()
    {
        slowMove = false;
        spawnTime = World.Time;
        Fire();
    }

    void Fire()
    {
        SetColor();
        flightLength = Vector3.Distance(Tip.WorldPosition, target);
        var direction = Vector3.Normalize(target - Tip.WorldPosition);
        if (flightLength > .01f) Tip.Rotation = Quaternion.CreateFromYawPitchRoll(MathF.Atan2(direction.X, direction.Z), -MathF.Asin(direction.Y), 0);
        arrow.Position = default;
        arrow.Rotation = Quaternion.Identity;
        fired = true;
    }

    /// <summary>Shows how far the guess was off, on the "left" or "right" side of the arrow. Hides both labels if "show" is false.</summary>
    public void SetLabel(bool show, string value, string side)
    {
        if (!show)
        {
            labelLeft.SetActive(false);
            labelRight.SetActive(false);
            return;
        }
        var label = side switch { "left" => labelLeft, "right" => labelRight, _ => null };
        if (label is null) return;
        label.Show(value, color);
        label.SetActive(true);
    }

    /// <summary>Builds the arrow's mesh, with its tip at the origin and pointing along +z.</summary>
    static Mesh<SolidVertex> Build()
    {
        var m = new MeshBuilder(Finishes);
        m.Pole("shaft", new(0, 0, -.92f), new(0, 0, -.03f), .0125f);
        m.Pole("tip", new(0, 0, -.08f), new(0, 0, .03f), .024f, .003f);
        m.Ball("nock", new(0, 0, -.925f), .018f, 1, 7);
        for (var i = 0; i < 3; i++)
            m.Within(Matrix4x4.CreateRotationY(-MathF.PI / 2) * Matrix4x4.CreateRotationZ(i * MathF.Tau / 3 + MathF.PI / 2),
                () => m.Plate("feather", .004f, new(-.64f, .012f), new(-.72f, .085f), new(-.88f, .085f), new(-.90f, .012f)));
        return m.Build();
    }
}
