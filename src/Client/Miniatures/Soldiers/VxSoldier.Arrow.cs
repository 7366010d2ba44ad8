using System.Numerics;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Part of VxSoldier: shooting arrows.</summary>
public sealed partial class VxSoldier
{
    /// <summary>
    /// The soldier's latest arrow, which may already have disappeared; null before the first shot and after <see cref="RemoveArrow"/>.
    /// </summary>
    public ArrowController? arrow;

    /// <summary>Shoots an arrow that shows the player's guess of a number.</summary>
    /// <param name="speed">Factor of the arrow's speed when it isn't in slow motion: 1 means 2 metres per second.</param>
    /// <param name="color">Colour of the arrow's feathers and label: "green" or "blue"; all other words mean red.</param>
    /// <param name="shotState">
    /// "info" to shoot the arrow in slow motion, while other players are still guessing; "evaluate" to let it hit its target and show the label.
    /// </param>
    /// <param name="label">How far the player's guess was off, such as "+12"; empty for no label.</param>
    /// <param name="side">Side of the arrow on which the label stands: "left" or "right".</param>
    public ArrowController? AddArrow(Vector3 target, float speed, string color, string shotState, string label, string side)
    {
        if (currentInstance is not { Active: true } figure) return null; // the message can arrive after the fight
        if (arrow is null or { IsDestroyed: true })
        {
            var node = new Node3D("arrow");
            Node.Parent!.Add(node).WorldPosition = figure.BowHand;
            arrow = node.Add<ArrowController>(a =>
            {
                a.target = target;
                a.speed = speed;
                a.color = color;
            });
        }
        switch (shotState)
        {
            case "info":
                arrow.SetLabel(false, "", "");
                arrow.FireArrowSlow();
                SetState(1);
                CrossFadeAnimation(attackArcherAnimations[Random.Next(attackArcherAnimations.Length)]);
                SetSpeed(.5f);
                SoundManager.Play(SoundManager.instance.arrow1Sound);
                break;
            case "evaluate":
                arrow.SetLabel(true, label, side);
                arrow.target = target;
                arrow.FireArrowNormal();
                SetSpeed(1);
                break;
        }
        if (label == "") arrow.SetLabel(false, "", "");
        return arrow;
    }

    /// <summary>Removes the arrow that the soldier has shot.</summary>
    public void RemoveArrow()
    {
        if (arrow is { IsDestroyed: false }) arrow.Node.Destroy();
        arrow = null;
    }
}
