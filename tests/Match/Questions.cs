using Vexillora.Engine.Tests;

namespace Vexillora.Match.Tests;

/// <summary>Questions are played in the match screen, with pointer and keys.</summary>
public abstract class Questions : Scene
{
    readonly HeardDevice ears = new();

    protected Questions() => SoundManager.instance.Mixer = new SoundMixer(ears);

    /// <summary>The map is shaped at its own pace, and tells when it is ready.</summary>
    protected override string[] Sent() => [.. base.Sent().Where(message => message != "ready")];

    /// <summary>The short sounds since the last look.</summary>
    protected string[] Heard()
    {
        var heard = ears.Started.Select(run => run.Clip.Name).ToArray();
        ears.Started.Clear();
        return heard;
    }

    protected Element Find(string path) => World.Find<Element>(path)!;
    protected bool IsSeen(string path) => Find(path).Active;
}
