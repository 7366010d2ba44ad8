using System.Buffers;
using System.Collections.Concurrent;
using System.IO.Compression;
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Text.Json;

namespace Vexillora.Server.Net;

/// <summary>
/// A client's WebSocket connection, with the exchange of keys and the encryption of messages. Only one thread at a time may call
/// <see cref="Receive"/>; <see cref="Post"/> and <see cref="Flush"/> may be called from any thread.
/// </summary>
sealed class ClientConnection(WebSocket socket, FrameBatchingStream stream, TimeProvider time) : IDisposable
{
    const int MaxInvalidRequests = 10, MaxBytesTogether = 16 * 1024;
    const int MaxFrameLength = 256 * 1024;
    const int MaxTextLength = 1024 * 1024;
    /// <summary>If more bytes than this wait to be sent, the connection is aborted.</summary>
    const int MaxQueuedBytes = 8 * 1024 * 1024,
        BacklogBytes = 512 * 1024; // if more bytes than this wait to be sent, the server reads no further requests
    const int MinDeflatedLength = 1024;
    static readonly TimeSpan CloseTimeout = TimeSpan.FromSeconds(5), PollInterval = TimeSpan.FromMilliseconds(10);
    /// <summary>Bytes with which the client's first frame begins. The encrypted key follows.</summary>
    static ReadOnlySpan<byte> Greeting => "VXO1"u8;
    const int GreetingLength = 132;

    /// <summary>Messages to be sent, each with a task that must complete before the message is sent. A null message closes the connection.</summary>
    readonly ConcurrentQueue<(Message? Message, Task Before)> queue = new();
    byte[] incoming = new byte[1024];

    /// <summary>The pending read of the next frame. It continues while earlier requests are being handled.</summary>
    ValueTask<Memory<byte>> nextFrame;
    int invalidRequests;

    ARC4? fromClient, toClient;
    /// <summary>Number of bytes that wait to be sent, and whether a thread is sending them (1) or not (0).</summary>
    int queuedBytes, sending;
    volatile bool closing;
    WebSocketCloseStatus closeStatus = WebSocketCloseStatus.NormalClosure;
    ITimer? closeTimer;

    /// <summary>
    /// Exchanges the encryption keys: the client's first frame contains the key for the server's messages, and the reply contains the key for the
    /// client's messages. Returns whether this succeeded.
    /// </summary>
    public async Task<bool> Handshake(ServerKey key, CancellationToken timeout)
    {
        var greeting = await ReceiveFrame(timeout);
        if (greeting.IsEmpty) return await AnswerCloseFrame();
        if (greeting.Length != GreetingLength || !greeting.Span.StartsWith(Greeting)) return false;
        if (key.Decrypt(greeting.Span[Greeting.Length..]) is not { } clientKey) return false;

        toClient = new ARC4(clientKey);
        var answer = RandomNumberGenerator.GetBytes(32);
        fromClient = new ARC4(answer);
        toClient.Transform(answer, answer);
        await socket.SendAsync(answer, WebSocketMessageType.Binary, endOfMessage: true, timeout);
        // From now on without a timeout, because a cancellation token costs as much as all other work on a frame. Abort ends the wait.
        nextFrame = ReceiveFrame();
        return true;
    }

    /// <summary>
    /// Waits for a request and also takes others that have arrived by then, up to about 16 KB, so that they are answered together. Returns false if
    /// the connection has ended.
    /// </summary>
    public async ValueTask<bool> Receive(Queue<Request> requests)
    {
        var length = 0;
        while (requests.Count == 0 || (nextFrame.IsCompletedSuccessfully && length < MaxBytesTogether))
        {
            var frame = await nextFrame;
            // An empty frame means that the connection has ended. Requests that arrived before are handled first; then the next call gets an
            // empty frame again, which is the default value.
            nextFrame = default;
            if (frame.IsEmpty) return requests.Count > 0 || await AnswerCloseFrame();
            var text = Decipher(frame);
            length += text.Length;
            try
            {
                requests.Enqueue(new Request(JsonElement.Parse(text.Span)));
                invalidRequests = 0;
            }
            catch (JsonException)
            {
                // A client that sends only invalid JSON has lost its position in the cipher stream, and should reconnect.
                if (++invalidRequests == MaxInvalidRequests) return requests.Count > 0;
            }
            nextFrame = ReceiveFrame();
        }
        return true;
    }

    /// <summary>
    /// Answers a client's close frame after all queued messages have been sent. Always returns false, which <see cref="Receive"/> passes on to tell
    /// that the connection has ended.
    /// </summary>
    async ValueTask<bool> AnswerCloseFrame()
    {
        while (socket.State == WebSocketState.CloseReceived && IsSending) await Task.Delay(PollInterval);
        if (socket.State == WebSocketState.CloseReceived) await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, CancellationToken.None);
        return false;
    }

    bool IsSending => Volatile.Read(ref sending) == 1 || !queue.IsEmpty;

    ReadOnlyMemory<byte> Decipher(Memory<byte> frame)
    {
        fromClient!.Transform(frame.Span, frame.Span);
        return frame.Span.StartsWith("{\""u8) ? frame : Inflate(frame);
    }

    /// <summary>Receives a frame; empty if the connection has ended. The next call reuses the frame's memory.</summary>
    async ValueTask<Memory<byte>> ReceiveFrame(CancellationToken timeout = default)
    {
        var length = 0;
        while (true)
        {
            var part = await socket.ReceiveAsync(incoming.AsMemory(length), timeout);
            if (part.MessageType != WebSocketMessageType.Binary) return default;
            length += part.Count;
            if (part.EndOfMessage) return incoming.AsMemory(0, length);
            if (length < incoming.Length) continue;
            if (length >= MaxFrameLength) return default;
            Array.Resize(ref incoming, incoming.Length * 4);
        }
    }

    /// <summary>Decompresses a frame. If that fails, or the text is too long, returns the frame unchanged, which is then rejected as invalid JSON.</summary>
    static ReadOnlyMemory<byte> Inflate(ReadOnlyMemory<byte> packed)
    {
        using var reader = new DeflateStream(new MemoryStream(packed.ToArray()), CompressionMode.Decompress);
        var text = new byte[Math.Min(MaxTextLength, packed.Length * 16)];
        try
        {
            var length = reader.ReadAtLeast(text, text.Length, throwOnEndOfStream: false);
            while (length == text.Length && length < MaxTextLength)
            {
                Array.Resize(ref text, Math.Min(MaxTextLength, length * 4));
                length += reader.ReadAtLeast(text.AsSpan(length), text.Length - length, throwOnEndOfStream: false);
            }
            return length is 0 or MaxTextLength ? packed : text.AsMemory(0, length);
        }
        catch (InvalidDataException)
        {
            return packed;
        }
    }

    /// <summary>Adds a message to the queue. <see cref="Flush"/> sends it, but not before the given task has completed.</summary>
    public void Post(Message message, Task before)
    {
        if (closing) return;
        // A client that doesn't read must not fill the memory.
        if (Interlocked.Add(ref queuedBytes, message.Text.Length) > MaxQueuedBytes) Abort();
        else queue.Enqueue((message, before));
    }

    /// <summary>Whether too many bytes are waiting to be sent. Until they are sent, no more requests are read from the client.</summary>
    public bool HasSendBacklog => !closing && Volatile.Read(ref queuedBytes) > BacklogBytes;

    /// <summary>Lets <see cref="Flush"/> close the connection, after all queued messages have been sent and the given task has completed.</summary>
    public void PostClose(Task before)
    {
        if (closing) return;
        closing = true;
        queue.Enqueue((null, before));
    }

    /// <summary>Closes the connection because the server is shutting down.</summary>
    public void End()
    {
        closeStatus = WebSocketCloseStatus.EndpointUnavailable;
        PostClose(Task.CompletedTask);
        Flush();
    }

    public void Abort()
    {
        closing = true;
        socket.Abort();
    }

    /// <summary>Sends the queued messages, unless another thread is already sending them.</summary>
    public async void Flush()
    {
        try
        {
            while (!queue.IsEmpty && Interlocked.CompareExchange(ref sending, 1, 0) == 0)
            {
                while (queue.TryDequeue(out var first))
                {
                    await first.Before;
                    stream.HasMore = queue.TryPeek(out var second) && second.Before.IsCompleted;
                    if (first.Message is null) await SendCloseFrame();
                    else await Send(first.Message);
                }
                Volatile.Write(ref sending, 0);
            }
        }
        catch (Exception error)
            when (error is WebSocketException or ObjectDisposedException or OperationCanceledException or IOException or InvalidOperationException)
        {
            // The connection is lost. Receive notices this, too, and the session ends. "sending" stays 1, so that nothing more is sent.
            Abort();
            queue.Clear();
        }
    }

    async ValueTask Send(Message message)
    {
        Interlocked.Add(ref queuedBytes, -message.Text.Length);
        if (message.IsPublic)
        {
            await socket.SendAsync(message.Text, WebSocketMessageType.Text, endOfMessage: true, CancellationToken.None);
            return;
        }
        var text = message.Text.Length < MinDeflatedLength ? message.Text : Deflate(message.Text);
        var frame = ArrayPool<byte>.Shared.Rent(text.Length);
        toClient!.Transform(text.Span, frame);
        await socket.SendAsync(frame.AsMemory(0, text.Length), WebSocketMessageType.Binary, endOfMessage: true, CancellationToken.None);
        ArrayPool<byte>.Shared.Return(frame);
    }

    static ReadOnlyMemory<byte> Deflate(ReadOnlyMemory<byte> text)
    {
        using var packed = new MemoryStream(text.Length / 2);
        using (var writer = new DeflateStream(packed, CompressionLevel.Fastest, leaveOpen: true)) writer.Write(text.Span);
        return packed.GetBuffer().AsMemory(0, (int)packed.Length);
    }

    async Task SendCloseFrame()
    {
        // A client that never answers the close frame is cut off.
        closeTimer = time.CreateTimer(_ => socket.Abort(), null, CloseTimeout, Timeout.InfiniteTimeSpan);
        await socket.CloseOutputAsync(closeStatus, null, CancellationToken.None);
    }

    public void Dispose()
    {
        closeTimer?.Dispose();
        socket.Dispose();
    }
}
