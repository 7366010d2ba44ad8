using System.IO.Pipes;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Vexillora.Server.Data;

namespace Vexillora.Desktop;

/// <summary>
/// Ensures that only one process of the game uses a data folder. A second process passes its invitation link to the first and ends.
/// </summary>
public sealed class SingleInstance : IDisposable
{
    const int MaxLinkLength = 2000, ASFW_ANY = -1;

    readonly string pipeName;
    readonly FileStream lockFile;
    readonly CancellationTokenSource end = new();

    SingleInstance(string pipe, FileStream claim)
    {
        (this.pipeName, this.lockFile) = (pipe, claim);
        _ = Task.Run(Listen);
    }

    /// <summary>Raised on another thread when the player starts the game again, with the invitation link or an empty text.</summary>
    public event Action<string>? StartedAgain;

    /// <summary>
    /// Claims the data folder for this process. If another process of the game already uses the folder, passes the invitation link to it and returns
    /// null.
    /// </summary>
    /// <param name="link">Invitation link that the player has opened; null for none.</param>
    /// <exception cref="IOException">The folder can't be written to, or the other process doesn't answer.</exception>
    public static SingleInstance? Claim(string folder, string? link)
    {
        var pipe = "vexillora-" + Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(Path.GetFullPath(folder))))[..16];
        FileStream? claim;
        try
        {
            Directory.CreateDirectory(folder);
            claim = LockFile.TryLock(Path.Combine(folder, "running"));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new IOException($"The game can't keep its data in {folder}: {e.Message}", e);
        }
        if (claim is not null) return new SingleInstance(pipe, claim);
        SendLink(pipe, link ?? "");
        return null;
    }

    static void SendLink(string pipe, string link)
    {
        try
        {
            using var client = new NamedPipeClientStream(".", pipe, PipeDirection.Out, PipeOptions.CurrentUserOnly);
            client.Connect(3000);
            // Windows lets only the program that the player has just started bring another one to the front.
            if (OperatingSystem.IsWindows()) AllowSetForegroundWindow(ASFW_ANY);
            client.Write(Encoding.UTF8.GetBytes(link));
        }
        // For example, the other game belongs to another user, or the pipe's path in the temporary folder is too long.
        catch (Exception e) when (e is IOException or TimeoutException or UnauthorizedAccessException or ArgumentException or SocketException)
        {
            throw new IOException("A game with this data folder is already running, but it isn't responding. Close it, or wait a moment.", e);
        }
    }

    async Task Listen()
    {
        while (!end.IsCancellationRequested)
        {
            try
            {
                const PipeOptions options = PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly;
                await using var server = new NamedPipeServerStream(pipeName, PipeDirection.In, 1, PipeTransmissionMode.Byte, options);
                await server.WaitForConnectionAsync(end.Token);
                var text = new byte[MaxLinkLength];
                var length = await server.ReadAtLeastAsync(text, text.Length, throwOnEndOfStream: false, end.Token);
                StartedAgain?.Invoke(Encoding.UTF8.GetString(text, 0, length));
            }
            catch (OperationCanceledException)
            {
                return;
            }
            catch (IOException)
            {
                await Task.Delay(200, CancellationToken.None);
            }
        }
    }

    [DllImport("user32")]
    static extern bool AllowSetForegroundWindow(int process);

    public void Dispose()
    {
        end.Cancel();
        lockFile.Dispose();
    }
}
