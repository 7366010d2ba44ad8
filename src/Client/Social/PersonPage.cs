using System.Numerics;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places.Yard;

namespace Vexillora.Client.Social;

/// <summary>A page that shows a player before his castle yard, with its panels beside him.</summary>
public abstract class PersonPage : Component
{
    protected YardStage Yard { get; private set; } = null!;
    protected CastleInner Castle { get; private set; } = null!;
    protected VxSoldier Soldier => Yard.Soldier;

    /// <summary>How many metres the yard lies left of the middle.</summary>
    protected abstract float Aside { get; }

    protected override void Created()
    {
        var set = new Node3D("castle_3d");
        set.Add<YardStage>();
        set.Add<CastleInner>();
        Node.Add(set);
        (Yard, Castle) = (set.Get<YardStage>()!, set.Get<CastleInner>()!);
        Yard.Camera.Position += new Vector3(Aside, 0, 0);
        Soldier.Node.SetActive(false);
    }
}
