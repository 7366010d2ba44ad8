using System.Diagnostics;
using System.IO.Pipes;

namespace Vexillora.Tour;

/// <summary>
/// Connects two simulated players that play together, each in a process of its own. At each meeting they exchange a line of text, and the
/// faster one waits, which keeps their clocks together.
/// </summary>
sealed class Companion : IDisposable
{
    readonly string name = $"vexillora-friend-{Environment.ProcessId}";
    readonly PipeStream pipe;
    readonly StreamReader his;
    readonly StreamWriter mine;
    Process? process;

    /// <summary>Creates the connection in the first player's process. <see cref="Call"/> then starts the friend's process.</summary>
    public Companion() : this(null) { }

    /// <summary>Connects the friend's process to the first player's. "called" is the name of the first player's pipe.</summary>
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

    /// <summary>
    /// Sends texts to the other process, waits until it does the same, and returns its texts. Throws an IOException if that process has ended.
    /// </summary>
    public string[] Exchange(params string[] lines)
    {
        mine.WriteLine(string.Join('\t', lines));
        mine.Flush();
        return his.ReadLine()?.Split('\t') ?? throw new EndOfStreamException("The other guest is gone.");
    }

    public void Dispose()
    {
        pipe.Dispose();
        process?.WaitForExit();
    }
}
