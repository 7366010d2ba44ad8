using Microsoft.AspNetCore.Http.Features;

namespace Vexillora.Server.Net;

/// <summary>Stream that sends several WebSocket frames in one write, because each write costs the system far more than creating a frame.</summary>
sealed class FrameBatchingStream(IHttpUpgradeFeature upgrade) : Stream, IHttpUpgradeFeature
{
    const int MaxBatchBytes = 16 * 1024;

    readonly MemoryStream batch = new();
    Stream inner = Null;

    /// <summary>Whether another WebSocket frame will follow immediately, so that both can be sent in one write.</summary>
    public bool HasMore { get; set; }

    public bool IsUpgradableRequest => upgrade.IsUpgradableRequest;

    /// <summary>Upgrades the HTTP connection to a WebSocket, which then sends and receives through this stream.</summary>
    public async Task<Stream> UpgradeAsync()
    {
        inner = await upgrade.UpgradeAsync();
        return this;
    }

    /// <summary>Sends a WebSocket frame, or keeps it if another one follows immediately. The WebSocket passes one whole frame at a time.</summary>
    public override async ValueTask WriteAsync(ReadOnlyMemory<byte> frame, CancellationToken stopping = default)
    {
        var fits = batch.Length + frame.Length <= MaxBatchBytes;
        if (fits) batch.Write(frame.Span);
        if (fits && HasMore) return;
        await inner.WriteAsync(batch.GetBuffer().AsMemory(0, (int)batch.Length), stopping);
        batch.SetLength(0);
        if (!fits) await inner.WriteAsync(frame, stopping);
    }

    public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken stopping = default) => inner.ReadAsync(buffer, stopping);

    /// <summary>Does nothing, because <see cref="WriteAsync"/> alone decides when frames are sent.</summary>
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
