using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vexillora.Server;

/// <summary>A message from a client. JSON members that are missing or have another type are read as "", 0 or false.</summary>
public readonly struct Request(JsonElement message)
{
    public string Text(string member)
    {
        try
        {
            return Find(member, JsonValueKind.String, out var value) ? value.GetString()! : "";
        }
        catch (InvalidOperationException)
        {
            // A lone surrogate is valid JSON, but no valid text.
            return "";
        }
    }

    public int Number(string member) =>
        Find(member, JsonValueKind.Number, out var value) && value.TryGetInt32(out var number) ? number : 0;

    /// <summary>Reads a number that may be too large for an int.</summary>
    public long Long(string member) =>
        Find(member, JsonValueKind.Number, out var value) && value.TryGetInt64(out var number) ? number : 0;

    public bool Flag(string member) => Find(member, JsonValueKind.True, out _);

    public bool Has(string member) => message.ValueKind == JsonValueKind.Object && message.TryGetProperty(member, out _);

    public IReadOnlyList<int> Numbers(string member) =>
        Find(member, JsonValueKind.Array, out var list)
            ? [.. list.EnumerateArray().Where(item => item.ValueKind == JsonValueKind.Number && item.TryGetInt32(out _)).Select(item => item.GetInt32())]
            : [];

    /// <summary>Copies the message, so that it can be stored or changed.</summary>
    public JsonNode? ToNode() => JsonNode.Parse(message.GetRawText());

    /// <summary>Returns the message as JSON text, cut off at a maximum length.</summary>
    public string ToTruncatedText(int maxLength)
    {
        var text = message.GetRawText();
        return text.Length > maxLength ? text[..maxLength] : text;
    }

    bool Find(string member, JsonValueKind kind, out JsonElement value)
    {
        value = default;
        return message.ValueKind == JsonValueKind.Object && message.TryGetProperty(member, out value) && value.ValueKind == kind;
    }
}
