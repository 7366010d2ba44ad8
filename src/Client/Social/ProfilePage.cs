using System.Numerics;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places.Yard;

namespace Vexillora.Client.Social;

/// <summary>Base class of the profile screens. They show a player's soldier in front of his castle, with panels beside them.</summary>
public abstract class ProfilePage : Component
{
    protected YardStage Yard { get; private set; } = null!;
    protected CastleInner Castle { get; private set; } = null!;
    protected VxSoldier Soldier => Yard.Soldier;

    /// <summary>Distance in metres by which the camera is moved to the right, so that the soldier appears further left.</summary>
    protected abstract float CameraOffset { get; }

    protected override void Created()
    {
        var scene = new Node3D("castle_3d");
        scene.Add<YardStage>();
        scene.Add<CastleInner>();
        Node.Add(scene);
        (Yard, Castle) = (scene.Get<YardStage>()!, scene.Get<CastleInner>()!);
        Yard.Camera.Position += new Vector3(CameraOffset, 0, 0);
        Soldier.Node.SetActive(false);
    }
}
