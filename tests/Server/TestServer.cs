using Microsoft.Extensions.Time.Testing;

namespace Vexillora.Server.Tests;

/// <summary>Runs a real server for one test, on a simulated clock.</summary>
public sealed class TestServer : IAsyncDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vexillora-").FullName;

    readonly WallClock wallClock;

    readonly string address;

    TestServer(string address) => (this.address, wallClock) = (address, new WallClock(Time));

    /// <summary>Error of the server's date and time, as if the computer's clock were wrong. Timers aren't affected.</summary>
    public TimeSpan ClockError { set => wallClock.Off = value; }

    public static readonly DateTimeOffset Start = new(2026, 6, 10, 12, 0, 0, TimeSpan.Zero);

    public FakeTimeProvider Time { get; } = new(Start);
    public List<string> Log { get; } = [];
    public GameServer Server { get; private set; } = null!;
    public string Folder => folder;

    /// <summary>
    /// Starts a server. If "address" isn't empty, the server can also be reached at that address, and treats each client that uses it as if it ran on
    /// another computer.
    /// </summary>
    public static async Task<TestServer> Open(string address = "")
    {
        var server = new TestServer(address);
        await server.Restart();
        return server;
    }

    public async Task Restart()
    {
        if (Server is not null) await Server.DisposeAsync();
        Server = await GameServer.StartAsync(new GameServerOptions { DataFolder = folder, Address = address, Time = wallClock, Log = line => { lock (Log) Log.Add(line); } });
    }

    sealed class WallClock(TimeProvider time) : TimeProvider
    {
        public TimeSpan Off { get; set; }
        public override DateTimeOffset GetUtcNow() => time.GetUtcNow() + Off;
        public override long GetTimestamp() => time.GetTimestamp();
        public override long TimestampFrequency => time.TimestampFrequency;
        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) => time.CreateTimer(callback, state, dueTime, period);
    }

    /// <summary>Returns the latest confirmation code that was mailed to an address.</summary>
    public string GetMailedCode(string address) => Server.Outbox.Last(mail => mail.To == address && mail.Code != "").Code;

    public async ValueTask DisposeAsync()
    {
        await Server.DisposeAsync();
        Directory.Delete(folder, recursive: true);
        Assert.DoesNotContain(Log, line => line.Contains("failed"));
    }
}
