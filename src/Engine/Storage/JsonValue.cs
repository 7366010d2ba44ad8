using System.Collections;
using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using System.Text.Unicode;

namespace Vexillora.Engine;

public enum JsonKind { Missing, Null, Boolean, Number, Text, Array, Object }

/// <summary>A JSON value with its members. Reading a member that doesn't exist gives an empty value instead of an exception. Not thread-safe.</summary>
public sealed class JsonValue : IEnumerable<JsonValue>, IEquatable<JsonValue>
{
    /// <summary>The value of a member that doesn't exist.</summary>
    public static readonly JsonValue Missing = new(JsonKind.Missing, null);

    static readonly JsonDocumentOptions Options = new() { MaxDepth = 200 };
    static readonly List<JsonValue> NoItems = [];

    // Parsed values are only decoded when they are first read, because most of a message never is.
    JsonElement undecoded;

    // A string for texts, numbers and booleans; a list for arrays; JsonMembers for objects.
    object? content;

    JsonValue(JsonKind kind, object? content) => (Kind, this.content) = (kind, content);

    JsonValue(JsonElement element)
    {
        undecoded = element;
        Kind = element.ValueKind switch
        {
            JsonValueKind.Object => JsonKind.Object,
            JsonValueKind.Array => JsonKind.Array,
            JsonValueKind.String => JsonKind.Text,
            JsonValueKind.Number => JsonKind.Number,
            JsonValueKind.True or JsonValueKind.False => JsonKind.Boolean,
            _ => JsonKind.Null,
        };
    }

    /// <summary>Creates an object without members.</summary>
    public JsonValue() : this(JsonKind.Object, new JsonMembers()) { }

    public static JsonValue Array(params ReadOnlySpan<JsonValue> items) => new(JsonKind.Array, new List<JsonValue>([.. items]));

    public static implicit operator JsonValue(string? text) => text is null ? new(JsonKind.Null, null) : new(JsonKind.Text, text);
    public static implicit operator JsonValue(long number) => new(JsonKind.Number, number.ToString(CultureInfo.InvariantCulture));
    public static implicit operator JsonValue(bool on) => new(JsonKind.Boolean, on ? "true" : "false");

    public static implicit operator JsonValue(double number) =>
        double.IsFinite(number) ? new(JsonKind.Number, number.ToString(CultureInfo.InvariantCulture)) : new(JsonKind.Null, null);

    public static implicit operator JsonValue(float number) =>
        float.IsFinite(number) ? new(JsonKind.Number, number.ToString(CultureInfo.InvariantCulture)) : new(JsonKind.Null, null);

    /// <summary>Parses JSON text. A <see cref="JsonException"/> gives the position of a syntax error.</summary>
    public static JsonValue Parse(string json) => Parse(Encoding.UTF8.GetBytes(json));

    public static JsonValue Parse(ReadOnlySpan<byte> utf8)
    {
        if (!Utf8.IsValid(utf8)) utf8 = Encoding.UTF8.GetBytes(Encoding.UTF8.GetString(utf8));
        return new JsonValue(JsonElement.Parse(utf8, Options));
    }

    public static bool TryParse(string json, out JsonValue value) => TryParse(Encoding.UTF8.GetBytes(json), out value);

    public static bool TryParse(ReadOnlySpan<byte> utf8, out JsonValue value)
    {
        try
        {
            value = Parse(utf8);
            return true;
        }
        catch (JsonException)
        {
            value = Missing;
            return false;
        }
    }

    public JsonKind Kind { get; }

    /// <summary>Whether the value exists. Null also counts as existing.</summary>
    public bool Exists => Kind != JsonKind.Missing;

    /// <summary>The text, or a number or boolean as it is written in JSON; "" for everything else.</summary>
    public string Text => Kind is JsonKind.Text or JsonKind.Number or JsonKind.Boolean ? (string)Content! : "";

    public bool Bool => Kind == JsonKind.Number ? Double != 0 : Text == "true";

    /// <summary>
    /// The value as an integer, even if it is written as a text; 0 if it is no number. Numbers beyond the range of the type are clamped.
    /// </summary>
    public int Int => (int)Math.Clamp(Long, int.MinValue, int.MaxValue);

    public long Long => long.TryParse(Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var whole) ? whole : (long)Double;

    public double Double =>
        double.TryParse(Text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && double.IsFinite(number) ? number : 0;

    public float Float => (float)Double;

    /// <summary>The number of items or members.</summary>
    public int Count => Kind switch { JsonKind.Array => Items.Count, JsonKind.Object => MemberList.Count, _ => 0 };

    /// <summary>The members of an object with their names, in order; none for any other value.</summary>
    public IEnumerable<KeyValuePair<string, JsonValue>> Members => Kind == JsonKind.Object ? MemberList : [];

    public bool Has(string name) => Kind == JsonKind.Object && MemberList.Find(name) >= 0;

    /// <summary>The object's member with this name. Setting it adds or replaces it; setting it to <see cref="Missing"/> removes it.</summary>
    public JsonValue this[string name]
    {
        get => Kind == JsonKind.Object && MemberList.Find(name) is >= 0 and var at ? MemberList[at].Value : Missing;
        set
        {
            if (Kind != JsonKind.Object) throw new InvalidOperationException($"\"{name}\" can't be set, because this value is of kind {Kind}, not an object");
            if (value is null) MemberList.Set(name, (string?)null);
            else if (value.Exists) MemberList.Set(name, value);
            else MemberList.Remove(name);
        }
    }

    public JsonValue this[int index] => Kind == JsonKind.Array && (uint)index < (uint)Items.Count ? Items[index] : Missing;

    public void Add(JsonValue item)
    {
        if (Kind != JsonKind.Array) throw new InvalidOperationException($"Nothing can be added, because this value is of kind {Kind}, not an array");
        Items.Add(item);
    }

    public bool Remove(string name) => Kind == JsonKind.Object && MemberList.Remove(name);

    /// <summary>The items of an array, or the values of an object's members; none for any other value.</summary>
    public IEnumerator<JsonValue> GetEnumerator()
    {
        if (Kind == JsonKind.Object) return MemberList.Select(member => member.Value).GetEnumerator();
        return (Kind == JsonKind.Array ? Items : NoItems).GetEnumerator();
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Compares texts, numbers and booleans by kind and value, but arrays and objects by reference. Null and a missing value are equal.</summary>
    public static bool operator ==(JsonValue? a, JsonValue? b)
    {
        if (ReferenceEquals(a, b)) return true;
        var isNullA = a is null || a.Kind <= JsonKind.Null;
        var isNullB = b is null || b.Kind <= JsonKind.Null;
        if (isNullA || isNullB) return isNullA && isNullB;
        if (a!.Kind != b!.Kind || a.Kind >= JsonKind.Array) return false;
        return a.Text == b.Text || (a.Kind == JsonKind.Number && a.Double == b.Double && a.Long == b.Long);
    }

    public static bool operator !=(JsonValue? a, JsonValue? b) => !(a == b);
    public bool Equals(JsonValue? other) => this == other;
    public override bool Equals(object? other) => other is JsonValue value && this == value;

    public override int GetHashCode() => Kind switch
    {
        JsonKind.Number => Double.GetHashCode(),
        JsonKind.Text or JsonKind.Boolean => Text.GetHashCode(),
        JsonKind.Array or JsonKind.Object => Content!.GetHashCode(),
        _ => 0,
    };

    /// <summary>Returns compact JSON. For the plain text of a value, use <see cref="Text"/>.</summary>
    public override string ToString() => JsonText.Write(this, indented: false);

    public string ToString(bool indented) => JsonText.Write(this, indented);

    object? Content => content ??= Decode();
    List<JsonValue> Items => (List<JsonValue>)Content!;
    JsonMembers MemberList => (JsonMembers)Content!;

    object? Decode()
    {
        var element = undecoded;
        undecoded = default;
        switch (element.ValueKind)
        {
            case JsonValueKind.Object:
                var members = new JsonMembers(element.GetPropertyCount());
                foreach (var member in element.EnumerateObject())
                    members.Set(JsonMembers.GetName(JsonMarshal.GetRawUtf8PropertyName(member)), new JsonValue(member.Value));
                return members;
            case JsonValueKind.Array:
                var items = new List<JsonValue>(element.GetArrayLength());
                foreach (var item in element.EnumerateArray()) items.Add(new JsonValue(item));
                return items;
            case JsonValueKind.String:
                return JsonText.Unescape(JsonMarshal.GetRawUtf8Value(element)[1..^1]);
            case JsonValueKind.Undefined or JsonValueKind.Null:
                return null;
            default:
                return element.GetRawText();
        }
    }
}
