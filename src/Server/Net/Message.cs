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
        var (text, writer) = pen ?? NewPen();
        // What fails halfway leaves it stained, and a long list makes it bigger than anybody needs again.
        pen = null;
        tree.WriteTo(writer);
        writer.Flush();
        Text = text.WrittenSpan.ToArray();
        if (text.Capacity > Usual) return;
        text.ResetWrittenCount();
        writer.Reset();
        pen = (text, writer);
    }

    public ReadOnlyMemory<byte> Text { get; }

    /// <summary>A public list, the same for everybody: it needs no cipher.</summary>
    public bool Everybodys { get; }
}
