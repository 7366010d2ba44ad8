using System.Diagnostics;
using System.IO.Pipes;

namespace Vexillora.Tour;

/// <summary>
/// The other one of two wild guests, in a process of his own. Their clocks go together: when they meet, each waits until the other
/// has come as far, and they tell each other a line of words.
/// </summary>
sealed class Companion : IDisposable
{
    readonly string name = $"vexillora-friend-{Environment.ProcessId}";
    readonly PipeStream pipe;
    readonly StreamReader his;
    readonly StreamWriter mine;
    Process? process;

    /// <summary>For the one who calls a friend.</summary>
    public Companion() : this(null) { }

    /// <summary>For the friend, who was told the name.</summary>
    public Companion(string? called)
    {
        pipe = called is null ? new NamedPipeServerStream(name, PipeDirection.InOut) : new NamedPipeClientStream(".", called, PipeDirection.InOut);
        (pipe as NamedPipeClientStream)?.Connect();
        (his, mine) = (new StreamReader(pipe), new StreamWriter(pipe));
    }

    public bool HasCalled => process is not null;

    public void Call(string seed, string serverFolder)
    {
        process = Process.Start(Environment.ProcessPath!, ["--wild-friend", name, seed, serverFolder]);
        ((NamedPipeServerStream)pipe).WaitForConnection();
    }

    /// <summary>Throws an IOException when he is gone.</summary>
    public string[] Meet(params string[] words)
    {
        mine.WriteLine(string.Join('\t', words));
        mine.Flush();
        return his.ReadLine()?.Split('\t') ?? throw new EndOfStreamException("The other guest is gone.");
    }

    public void Dispose()
    {
        pipe.Dispose();
        process?.WaitForExit();
    }
}
