using Microsoft.AspNetCore.Http.Features;

namespace Vexillora.Server.Net;

/// <summary>
/// What lies below a line's WebSocket. While more is to follow, frames wait here and then leave together:
/// to send them costs the system far more than to make them, and the client wakes up only once.
/// </summary>
sealed class Wire(IHttpUpgradeFeature upgrade) : Stream, IHttpUpgradeFeature
{
    const int Most = 16 * 1024;

    readonly MemoryStream waiting = new();
    Stream inner = Null;

    /// <summary>Another frame follows at once, whatever happens.</summary>
    public bool HasMore { get; set; }

    public bool IsUpgradableRequest => upgrade.IsUpgradableRequest;

    public async Task<Stream> UpgradeAsync()
    {
        inner = await upgrade.UpgradeAsync();
        return this;
    }

    /// <summary>The WebSocket writes one whole frame at a time.</summary>
    public override async ValueTask WriteAsync(ReadOnlyMemory<byte> frame, CancellationToken stopping = default)
    {
        var fits = waiting.Length + frame.Length <= Most;
        if (fits) waiting.Write(frame.Span);
        if (fits && HasMore) return;
        await inner.WriteAsync(waiting.GetBuffer().AsMemory(0, (int)waiting.Length), stopping);
        waiting.SetLength(0);
        if (!fits) await inner.WriteAsync(frame, stopping);
    }

    public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken stopping = default) => inner.ReadAsync(buffer, stopping);

    /// <summary>What is written has left already, or waits on purpose.</summary>
    public override Task FlushAsync(CancellationToken stopping) => Task.CompletedTask;

    protected override void Dispose(bool disposing) => inner.Dispose();

    public override bool CanRead => true;
    public override bool CanWrite => true;
    public override bool CanSeek => false;
    public override long Length => throw new NotSupportedException();
    public override long Position { get => throw new NotSupportedException(); set => throw new NotSupportedException(); }
    public override void Flush() { }
    public override int Read(byte[] buffer, int offset, int count) => throw new NotSupportedException();
    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();
    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();
    public override void SetLength(long value) => throw new NotSupportedException();
}
