using System.Buffers;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vexillora.Server.Net;

/// <summary>An outgoing message as JSON text, which is created only once for all its recipients.</summary>
public sealed class Message
{
    static readonly JsonWriterOptions WriterOptions = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    const int MaxReusedLength = 16 * 1024;

    [ThreadStatic]
    static (ArrayBufferWriter<byte> Text, Utf8JsonWriter Writer)? reusableWriter;

    static (ArrayBufferWriter<byte>, Utf8JsonWriter) CreateWriter()
    {
        var text = new ArrayBufferWriter<byte>(1024);
        return (text, new Utf8JsonWriter(text, WriterOptions));
    }

    /// <summary>Creates a message from a JSON tree. "isPublic" tells that it contains nothing private, and can be sent without encryption.</summary>
    public Message(JsonObject tree, bool isPublic = false)
    {
        IsPublic = isPublic;
        Text = Write(tree, static (writer, tree) => tree.WriteTo(writer));
    }

    /// <summary>
    /// Creates a reply that contains nothing but the command's name and error code. Most replies are like this, so they are written without a JSON
    /// tree, which is faster.
    /// </summary>
    public Message(string command, string error) => Text = Write((command, error), static (writer, answer) =>
    {
        writer.WriteStartObject();
        writer.WriteString("type"u8, "command"u8);
        writer.WriteString("command"u8, answer.command);
        writer.WriteString("error"u8, answer.error);
        writer.WriteEndObject();
    });

    static byte[] Write<T>(T content, Action<Utf8JsonWriter, T> write)
    {
        var (text, writer) = reusableWriter ?? CreateWriter();
        // The writer isn't used again after an error, which leaves half a text in it, or after a long text, which makes it too large.
        reusableWriter = null;
        write(writer, content);
        writer.Flush();
        var bytes = text.WrittenSpan.ToArray();
        if (text.Capacity > MaxReusedLength) return bytes;
        text.ResetWrittenCount();
        writer.Reset();
        reusableWriter = (text, writer);
        return bytes;
    }

    public ReadOnlyMemory<byte> Text { get; }

    /// <summary>Whether the message contains only public data, such as a ranking, so that it can be sent without encryption.</summary>
    public bool IsPublic { get; }
}
