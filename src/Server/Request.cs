using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vexillora.Server;

/// <summary>What a client asks. A member that is missing or of another kind reads as empty, 0 or false.</summary>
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
            // Half a surrogate pair: valid JSON, but no text.
            return "";
        }
    }

    public int Number(string member) =>
        Find(member, JsonValueKind.Number, out var value) && value.TryGetInt32(out var number) ? number : 0;

    /// <summary>For numbers that an int can't hold.</summary>
    public long Long(string member) =>
        Find(member, JsonValueKind.Number, out var value) && value.TryGetInt64(out var number) ? number : 0;

    public bool Flag(string member) => Find(member, JsonValueKind.True, out _);

    public bool Has(string member) => message.ValueKind == JsonValueKind.Object && message.TryGetProperty(member, out _);

    public IReadOnlyList<int> Numbers(string member) =>
        Find(member, JsonValueKind.Array, out var list)
            ? [.. list.EnumerateArray().Where(item => item.ValueKind == JsonValueKind.Number && item.TryGetInt32(out _)).Select(item => item.GetInt32())]
            : [];

    /// <summary>A copy that outlives the message.</summary>
    public JsonNode? ToNode() => JsonNode.Parse(message.GetRawText());

    /// <summary>The whole message as text, or as much of it as is wanted.</summary>
    public string Beginning(int longest) => message.GetRawText() is var text && text.Length > longest ? text[..longest] : text;

    bool Find(string member, JsonValueKind kind, out JsonElement value)
    {
        value = default;
        return message.ValueKind == JsonValueKind.Object && message.TryGetProperty(member, out value) && value.ValueKind == kind;
    }
}
