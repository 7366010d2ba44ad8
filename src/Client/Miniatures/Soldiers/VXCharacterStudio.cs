namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Shows the local player's own soldier in 3D on a page. Unused.</summary>
public sealed class VXCharacterStudio : Component
{
    public static VXCharacterStudio? instance;

    SoldierStage stage = null!;

    public Node3D root => stage.Root;
    /// <summary>The local player's soldier.</summary>
    public VxSoldier charControl => stage.Soldier;
    public Camera3D myCamera => stage.Camera;
    public Light3D myLight => stage.Light;

    protected override void Created() => stage = Node.GetOrAdd<SoldierStage>();

    protected override void FirstFrame()
    {
        if (instance is null or { IsDestroyed: true }) instance = this;
        StopStream();
    }

    /// <summary>Shows the local player's 3D soldier, which is then drawn in each frame.</summary>
    public static void StartStream() => instance?.root.SetActive(true);

    /// <summary>Hides the local player's 3D soldier, so that drawing it takes no time.</summary>
    public static void StopStream() => instance?.root.SetActive(false);

    /// <summary>Updates the soldier after a change of the player's level or outfit.</summary>
    public static void SetSoldier() => instance?.SetCharacter();

    /// <summary>Draws the soldier with the local player's current level and outfit.</summary>
    public void SetCharacter() => charControl.DrawMine();
}
