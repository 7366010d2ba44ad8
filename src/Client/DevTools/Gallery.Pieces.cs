using System.Numerics;

namespace Vexillora.Client.DevTools;

/// <summary>Part of the gallery of controls: reward cards and coats of arms.</summary>
public sealed partial class Gallery
{
    AllCardsLayout dealt = null!;
    TextField rewards = null!, arms = null!;
    ClanShield armsLarge = null!, armsMiddle = null!, armsSmall = null!;
    /// <summary>Element that shows the 3D coat of arms.</summary>
    CameraImage armsView = null!;
    /// <summary>Coat of arms in the 3D scene.</summary>
    ClanShield? arms3D;

    void DealCards() => dealt.Draw(rewards.Value, true, true);
    void CollectCards() => dealt.DrawSlideOutAnim();

    /// <summary>Adds a coat of arms to the 3D scene, and the camera that shows it in the gallery.</summary>
    void ShowArms3D()
    {
        var place = Node.Add(new Node("armoury"));
        var camera = place.Add(new Camera3D("armoury camera") { Position = new(20, 0, 3.2f) });
        camera.LookAt(new(20, 0, 0));
        armsView.Camera = camera;
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, -.5f);
        arms3D = place.Add(new Node3D("ClanShield3D") { Position = new(20, 0, 0), Rotation = turn }).Add<ClanShield>();
        DrawArms();
    }

    /// <summary>Draws the coat of arms whose code the player has typed, in all sizes and in 3D.</summary>
    void DrawArms()
    {
        foreach (var shield in new[] { armsLarge, armsMiddle, armsSmall, arms3D }) shield?.Draw(arms.Value);
    }
}
