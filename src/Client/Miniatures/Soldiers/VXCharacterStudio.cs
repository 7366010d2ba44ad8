namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Shows the local player's own soldier in 3D on a page.</summary>
public sealed class VXCharacterStudio : Component
{
    public static VXCharacterStudio? instance;

    SoldierStage stage = null!;

    public Node3D root => stage.Root;
    public VxSoldier charControl => stage.Soldier;
    public Camera3D myCamera => stage.Camera;
    public Light3D myLight => stage.Light;

    protected override void Created() => stage = Node.GetOrAdd<SoldierStage>();

    protected override void FirstFrame()
    {
        if (instance is null or { IsDestroyed: true }) instance = this;
        StopStream();
    }

    public static void StartStream() => instance?.root.SetActive(true);
    public static void StopStream() => instance?.root.SetActive(false);
    public static void SetSoldier() => instance?.SetCharacter();

    public void SetCharacter() => charControl.DrawMine();
}
