namespace Vexillora.Match.Tests;

/// <summary>Questions are played in the match screen; whatever goes wrong inside fails the test.</summary>
public abstract class Questions : Scene
{
    readonly List<string> faults = [];

    protected Questions() => World.Fault += Note;

    void Note(string where, Exception fault) => faults.Add($"{where}: {fault}");

    public override void Dispose()
    {
        World.Fault -= Note;
        base.Dispose();
        Assert.Empty(faults);
    }
}
