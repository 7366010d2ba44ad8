using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;

namespace Vexillora.Engine;

/// <summary>
/// Converts plain classes to and from JSON objects, with one member for each public field. A class must not contain itself, because nested objects
/// are always created.
/// </summary>
public static class JsonRecord
{
    static readonly ConcurrentDictionary<Type, FieldInfo[]> Fields = new();

    /// <summary>Creates an object and fills it. Fields without a JSON member keep their default values.</summary>
    public static T Read<T>(JsonValue json) where T : class, new()
    {
        var record = new T();
        Fill(record, json);
        return record;
    }

    /// <summary>Fills an existing object. Fields without a JSON member keep their values; nested objects are created if they are null.</summary>
    public static void Fill(object record, JsonValue json)
    {
        foreach (var field in FieldsOf(record.GetType()))
        {
            var member = json[field.Name];
            if (IsRecord(field.FieldType))
            {
                var nested = field.GetValue(record);
                if (nested is null)
                {
                    nested = Activator.CreateInstance(field.FieldType)!;
                    field.SetValue(record, nested);
                }
                Fill(nested, member);
            }
            else if (member.Exists && ToObject(field.FieldType, member) is { } value) field.SetValue(record, value);
        }
    }

    public static JsonValue Write(object record)
    {
        var json = new JsonValue();
        foreach (var field in FieldsOf(record.GetType())) json[field.Name] = Write(field.FieldType, field.GetValue(record));
        return json;
    }

    /// <summary>Converts a value to a type. Returns null if that isn't possible, such as from an object to a number.</summary>
    static object? ToObject(Type type, JsonValue json)
    {
        if (type == typeof(JsonValue)) return json;
        if (ItemType(type) is { } itemType)
        {
            if (json.Kind != JsonKind.Array) return null;
            var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(itemType))!;
            foreach (var item in json) list.Add(ToObject(itemType, item) ?? GetDefault(itemType));
            if (!type.IsArray) return list;
            var array = Array.CreateInstance(itemType, list.Count);
            list.CopyTo(array, 0);
            return array;
        }
        if (IsRecord(type))
        {
            var record = Activator.CreateInstance(type)!;
            Fill(record, json);
            return record;
        }
        if (json.Kind is JsonKind.Array or JsonKind.Object) return null;
        if (type == typeof(string)) return json.Text;
        if (type == typeof(int)) return json.Int;
        if (type == typeof(long)) return json.Long;
        if (type == typeof(bool)) return json.Bool;
        if (type == typeof(float)) return json.Float;
        if (type == typeof(double)) return json.Double;
        throw new NotSupportedException($"A record can't have a field of type {type}");
    }

    static object GetDefault(Type type) => type == typeof(string) ? "" : Activator.CreateInstance(type)!;

    static JsonValue Write(Type type, object? value) => value switch
    {
        string text => text,
        int number => number,
        long number => number,
        bool on => on,
        float number => number,
        double number => number,
        JsonValue json => json,
        IList list => JsonValue.Array([.. list.Cast<object?>().Select(item => Write(ItemType(type)!, item))]),
        null when type == typeof(string) => "",
        null when ItemType(type) is not null => JsonValue.Array(),
        null => (string?)null,
        _ => Write(value),
    };

    static bool IsRecord(Type type) => type.IsClass && type != typeof(string) && type != typeof(JsonValue) && ItemType(type) is null;

    static Type? ItemType(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0]
        : null;

    // The fields of a base class come first.
    static FieldInfo[] FieldsOf(Type type) => Fields.GetOrAdd(type, static type =>
        [.. type.GetFields(BindingFlags.Instance | BindingFlags.Public)
            .OrderBy(field => GetInheritanceDepth(field.DeclaringType!)).ThenBy(field => field.MetadataToken)]);

    static int GetInheritanceDepth(Type type) => type.BaseType is { } parent ? GetInheritanceDepth(parent) + 1 : 0;
}
