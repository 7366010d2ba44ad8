using Vexillora.Engine.Tests;

namespace Vexillora.Match.Tests;

/// <summary>Base class for tests of questions in the match screen, which are answered with pointer and keyboard.</summary>
public abstract class Questions : Scene
{
    readonly HeardDevice ears = new();

    protected Questions() => SoundManager.instance.Mixer = new SoundMixer(ears);

    /// <summary>
    /// Returns the commands that were sent since the last call, without "ready". That is sent when the map was generated, which takes a
    /// varying time.
    /// </summary>
    protected override string[] Sent() => [.. base.Sent().Where(message => message != "ready")];

    /// <summary>Returns the names of the sounds that were played since the last call.</summary>
    protected string[] Heard()
    {
        var heard = ears.Started.Select(run => run.Clip.Name).ToArray();
        ears.Started.Clear();
        return heard;
    }

    protected Element Find(string path) => World.Find<Element>(path)!;
    protected bool IsSeen(string path) => Find(path).Active;
}
