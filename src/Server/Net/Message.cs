using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vexillora.Server.Net;

/// <summary>One message on its way out: its JSON text, written once however many receive it.</summary>
public sealed class Message
{
    static readonly JsonWriterOptions Plainly = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public Message(JsonObject tree, bool everybodys = false)
    {
        Everybodys = everybodys;
        using var text = new MemoryStream(512);
        using (var writer = new Utf8JsonWriter(text, Plainly)) tree.WriteTo(writer);
        Text = text.ToArray();
    }

    public ReadOnlyMemory<byte> Text { get; }

    /// <summary>A public list, the same for everybody: it needs no cipher.</summary>
    public bool Everybodys { get; }
}
