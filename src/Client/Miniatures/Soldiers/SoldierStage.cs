using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>
/// Shows a 3D soldier on a page, which the player can turn. In layouts: &lt;view name="character" is="SoldierStage"/&gt;; the controller has a field
/// "SoldierStage character" and draws character.Soldier.
/// </summary>
public sealed class SoldierStage : Component
{
    /// <summary>Half the width and half the height that the camera must show, in metres.</summary>
    const float HalfWidth = .78f, HalfHeight = 1.12f;

    /// <summary>Distance of the camera from the soldier, in metres.</summary>
    const float Distance = 5;

    /// <summary>Number of stages created so far. Each new stage gets a position of its own, so that its camera shows only its own soldier.</summary>
    static int stages;

    Node3D? root;
    VxSoldier soldier = null!;

    public VxSoldier Soldier
    {
        get
        {
            Build();
            return soldier;
        }
    }

    public VxSoldierRotator Rotator => Soldier.Node.Get<VxSoldierRotator>()!;
    public Camera3D Camera { get; private set; } = null!;
    public Light3D Light { get; private set; } = null!;

    /// <summary>Node that contains the soldier, the light and the camera.</summary>
    public Node3D Root
    {
        get
        {
            Build();
            return root!;
        }
    }

    protected override void Created() => Build();

    /// <summary>Creates the soldier with a light and a camera, far away from those of other pages, so that no camera shows a second soldier.</summary>
    void Build()
    {
        if (root is not null) return;
        root = new Node3D("studio") { Position = new(1000 + stages++ % 64 * 50, 0, 0) };
        Light = root.Add(new Light3D("light") { Lighting = Assets3D.Lightings["studio"] });
        Camera = root.Add(new Camera3D("camera") { Position = new(0, 1.42f, Distance), Far = 20 });
        var place = root.Add(new Node3D("VxSoldier") { Yaw = -16 });
        soldier = place.Add<VxSoldier>();
        place.Add<VxSoldierRotator>();
        Node.Add(root);
        Camera.LookAt(root.Position + new Vector3(0, .96f, 0));
        if (Node is CameraImage view) view.Camera = Camera;
    }

    /// <summary>Adjusts the camera's angle, so that the whole soldier is seen in a view of any shape.</summary>
    protected override void Frame()
    {
        if (Node is not CameraImage { Bounds: { Width: > 0, Height: > 0 } box }) return;
        var aspect = box.Width / box.Height;
        var half = MathF.Max(HalfHeight, HalfWidth / aspect) / Distance / MathF.Max(1, 16f / 9 / aspect);
        Camera.FieldOfView = MathF.Atan(half) * 360 / MathF.PI;
    }
}
