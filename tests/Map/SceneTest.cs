using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Tests.Map;

/// <summary>Base class for tests of 3D scenes, without a window and on a simulated clock.</summary>
public abstract class SceneTest : IDisposable
{
    protected readonly World World = new();
    readonly BroadcastRecorder witness = new();
    readonly List<string> faults = [];

    protected SceneTest()
    {
        World.Fault += RecordFault;
        GameEngineV2Main.gameData = null;
        Main.myData = JsonValue.Parse("""{"userid":2001}""");
        ConnectionManager.connectionConfigJson = JsonValue.Missing;
        Add(new Node("witness")).Attach(witness);
    }

    /// <summary>Ids of the animation events that soldiers have broadcast.</summary>
    protected List<string> AnimationEvents => witness.Told;

    void RecordFault(string where, Exception fault) => faults.Add($"{where}: {fault}");

    public virtual void Dispose()
    {
        World.Fault -= RecordFault;
        Assert.Empty(faults);
        GC.SuppressFinalize(this);
    }

    protected T Add<T>(T node) where T : Node => World.PersistentScene.Root.Add(node);

    protected VxSoldier AddSoldier(Action<VxSoldier>? setup = null, Node? parent = null)
    {
        var soldier = (parent ?? World.PersistentScene.Root).Add(new Node3D("VxSoldier")).Add(setup);
        soldier.Draw();
        return soldier;
    }

    protected void Advance(double seconds)
    {
        for (; seconds > 1e-6; seconds -= 1 / 30.0) World.Step(1 / 30.0);
    }

    sealed class BroadcastRecorder : Component
    {
        public readonly List<string> Told = [];

        void OnCharacterAnimationClipEvent(VxSoldierAnimationClipEvent told) => Told.Add(told.id);
    }
}
