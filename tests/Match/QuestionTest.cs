using Vexillora.Engine.Tests;

namespace Vexillora.Match.Tests;

/// <summary>Base class for tests of questions in the match screen, which are answered with pointer and keyboard.</summary>
public abstract class QuestionTest : MatchScreenTest
{
    readonly RecordingSoundDevice soundDevice = new();

    protected QuestionTest() => SoundManager.instance.Mixer = new SoundMixer(soundDevice);

    /// <summary>
    /// Returns the commands that were sent since the last call, without "ready". That is sent when the map was generated, which takes a
    /// varying time.
    /// </summary>
    protected override string[] TakeSentCommands() => [.. base.TakeSentCommands().Where(message => message != "ready")];

    /// <summary>Returns the names of the sounds that were played since the last call.</summary>
    protected string[] TakeSounds()
    {
        var heard = soundDevice.Started.Select(run => run.Clip.Name).ToArray();
        soundDevice.Started.Clear();
        return heard;
    }

    protected Element Find(string path) => World.Find<Element>(path)!;
    protected bool IsVisible(string path) => Find(path).Active;
}
