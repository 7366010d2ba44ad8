using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Tests.Map;

/// <summary>Base class for tests of 3D scenes, without a window and on a simulated clock.</summary>
public abstract class Ground : IDisposable
{
    protected readonly World World = new();
    readonly Witness witness = new();
    readonly List<string> faults = [];

    protected Ground()
    {
        World.Fault += Note;
        GameEngineV2Main.gameData = null;
        Main.myData = JsonValue.Parse("""{"userid":2001}""");
        ConnectionManager.connectionConfigJson = JsonValue.Missing;
        Add(new Node("witness")).Attach(witness);
    }

    /// <summary>Ids of the animation events that soldiers have broadcast.</summary>
    protected List<string> Told => witness.Told;

    void Note(string where, Exception fault) => faults.Add($"{where}: {fault}");

    public virtual void Dispose()
    {
        World.Fault -= Note;
        Assert.Empty(faults);
        GC.SuppressFinalize(this);
    }

    protected T Add<T>(T node) where T : Node => World.PersistentScene.Root.Add(node);

    protected VxSoldier Soldier(Action<VxSoldier>? setup = null, Node? parent = null)
    {
        var soldier = (parent ?? World.PersistentScene.Root).Add(new Node3D("VxSoldier")).Add(setup);
        soldier.Draw();
        return soldier;
    }

    protected void Run(double seconds)
    {
        for (; seconds > 1e-6; seconds -= 1 / 30.0) World.Step(1 / 30.0);
    }

    sealed class Witness : Component
    {
        public readonly List<string> Told = [];

        void OnCharacterAnimationClipEvent(VxSoldierAnimationClipEvent told) => Told.Add(told.id);
    }
}
