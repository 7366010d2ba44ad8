using Microsoft.AspNetCore.Http.Features;

namespace Vexillora.Server.Net;

/// <summary>
/// The stream below a connection's WebSocket. It collects frames while more are to follow and sends them together: sending costs the
/// system far more than creating them, and the client wakes up only once.
/// </summary>
sealed class FrameBatchingStream(IHttpUpgradeFeature upgrade) : Stream, IHttpUpgradeFeature
{
    const int Most = 16 * 1024;

    readonly MemoryStream waiting = new();
    Stream inner = Null;

    /// <summary>Whether another frame is certain to follow at once.</summary>
    public bool HasMore { get; set; }

    public bool IsUpgradableRequest => upgrade.IsUpgradableRequest;

    public async Task<Stream> UpgradeAsync()
    {
        inner = await upgrade.UpgradeAsync();
        return this;
    }

    /// <summary>Sends a frame, or keeps it if more are to follow. The WebSocket passes one whole frame at a time.</summary>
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

    /// <summary>Does nothing: what was written has been sent already, or waits on purpose.</summary>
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
