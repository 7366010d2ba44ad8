using Vexillora.Engine.Tests;

namespace Vexillora.Match.Tests;

/// <summary>Questions are played in the match screen, with pointer and keys.</summary>
public abstract class Questions : Scene
{
    const string SendTrace = "WebSocket.Send string: ";

    readonly HeardDevice ears = new();

    protected Questions() => SoundManager.instance.Mixer = new SoundMixer(ears);

    /// <summary>What has gone to the server since the last look, without its numbers.</summary>
    protected string[] Sent()
    {
        var sent = Trace.Where(line => line.Contains(SendTrace)).Select(line => JsonValue.Parse(line[(line.IndexOf(SendTrace) + SendTrace.Length)..]))
            .Select(message => string.Join(" ", message.Members.Where(member => member.Key is not ("type" or "msgnum")).Select(member => member.Value.Text)))
            .Where(message => message != "ready").ToArray(); // the map is shaped at its own pace
        Trace.Clear();
        return sent;
    }

    /// <summary>The short sounds since the last look.</summary>
    protected string[] Heard()
    {
        var heard = ears.Started.Select(run => run.Clip.Name).ToArray();
        ears.Started.Clear();
        return heard;
    }

    protected void Press(Key key) => Ui.Handle(new InputFrame { Keys = [new(key)] });

    protected Element Find(string path) => World.Find<Element>(path)!;
    protected bool IsSeen(string path) => Find(path).Active;
    protected string Read(string path) => World.Find<Text>(path)!.Value;
}
