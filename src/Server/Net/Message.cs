using System.Buffers;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vexillora.Server.Net;

/// <summary>One message on its way out: its JSON text, written once however many receive it.</summary>
public sealed class Message
{
    static readonly JsonWriterOptions Plainly = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    const int Usual = 16 * 1024;

    [ThreadStatic]
    static (ArrayBufferWriter<byte> Text, Utf8JsonWriter Writer)? pen;

    static (ArrayBufferWriter<byte>, Utf8JsonWriter) NewPen()
    {
        var text = new ArrayBufferWriter<byte>(1024);
        return (text, new Utf8JsonWriter(text, Plainly));
    }

    public Message(JsonObject tree, bool everybodys = false)
    {
        Everybodys = everybodys;
        Text = Write(tree, static (writer, tree) => tree.WriteTo(writer));
    }

    /// <summary>The answer to a command that says no more than how it went. Most do, and they need no tree.</summary>
    public Message(string command, string error) => Text = Write((command, error), static (writer, answer) =>
    {
        writer.WriteStartObject();
        writer.WriteString("type"u8, "command"u8);
        writer.WriteString("command"u8, answer.command);
        writer.WriteString("error"u8, answer.error);
        writer.WriteEndObject();
    });

    static byte[] Write<T>(T what, Action<Utf8JsonWriter, T> write)
    {
        var (text, writer) = pen ?? NewPen();
        // What fails halfway leaves it stained, and a long list makes it bigger than anybody needs again.
        pen = null;
        write(writer, what);
        writer.Flush();
        var bytes = text.WrittenSpan.ToArray();
        if (text.Capacity > Usual) return bytes;
        text.ResetWrittenCount();
        writer.Reset();
        pen = (text, writer);
        return bytes;
    }

    public ReadOnlyMemory<byte> Text { get; }

    /// <summary>A public list, the same for everybody: it needs no cipher.</summary>
    public bool Everybodys { get; }
}
