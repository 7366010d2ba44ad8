using System.Numerics;
using Vexillora.Client.Miniatures.Castles;

namespace Vexillora.Client.Map.Castles;

/// <summary>
/// Dragon of a VIP (a paying player). It waits in the air until the player's castle appears, then glides down and circles around it.
/// </summary>
public sealed class DragonMoveAroundCastle : Component
{
    /// <summary>Speed of the flight around the castle, in degrees per second.</summary>
    public float orbitSpeed = 50;
    public GamePlayer owner = null!;
    /// <summary>Whether the dragon circles around the castle. Until the castle has appeared, the dragon waits in the air.</summary>
    public bool readyToFly;

    Vector3 startPos;
    Quaternion startRotQ;

    Node3D Dragon => (Node3D)Node;

    public static Node3D Make(GamePlayer owner)
    {
        var node = new Node3D("Dragon") { Position = new(.62f, .95f, 0) };
        node.Add(new DragonFigure { Tint = MapArea.ColourOf(owner.color), Scale = new(.85f) });
        node.Add<DragonMoveAroundCastle>(dragon => dragon.owner = owner);
        return node;
    }

    protected override void Created()
    {
        startPos = Dragon.Position;
        startRotQ = Dragon.Rotation;
        if (Main.reconnectToGame) readyToFly = true;
        else Dragon.Position = new(0, 3, 0);
    }

    /// <summary>
    /// Lets the dragon glide down when its owner's castle has appeared. "pid" is the number of the player whose castle it is, counted from 1 at the
    /// left of the screen.
    /// </summary>
    public void Castle_created(int pid)
    {
        if (GameEngineV2Main.GetPlayerFromPid(pid) != owner) return;
        Dragon.MoveTo(startPos, 1).With(Ease.OutSine);
        Dragon.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -MathF.PI / 2);
        Dragon.RotateTo(startRotQ, 1.5).With(Ease.OutSine);
        CallLater(nameof(StartCircling), 1.1);
    }

    public void StartCircling() => readyToFly = true;

    protected override void Frame()
    {
        if (!readyToFly) return;
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, orbitSpeed * World.FrameTime * MathF.PI / 180);
        Dragon.Position = Vector3.Transform(Dragon.Position, turn);
        Dragon.Rotation = turn * Dragon.Rotation;
    }
}
