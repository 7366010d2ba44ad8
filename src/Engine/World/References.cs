using System.Collections.Concurrent;
using System.Reflection;

namespace Vexillora.Engine;

/// <summary>Redirects the fields of copied nodes and components: those that refer to a copied object then refer to its copy.</summary>
static class References
{
    static readonly ConcurrentDictionary<Type, FieldInfo[]> Fields = new();

    public static void Redirect(object copy, Dictionary<object, object> copies)
    {
        foreach (var field in Fields.GetOrAdd(copy.GetType(), Find))
            if (field.GetValue(copy) is { } old && copies.TryGetValue(old, out var replacement)) field.SetValue(copy, replacement);
    }

    static FieldInfo[] Find(Type type)
    {
        var found = new List<FieldInfo>();
        for (var t = type; t is not null && t != typeof(Node) && t != typeof(Component) && t != typeof(object); t = t.BaseType)
            found.AddRange(t.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                .Where(f => typeof(Node).IsAssignableFrom(f.FieldType) || typeof(Component).IsAssignableFrom(f.FieldType)));
        return [.. found];
    }
}
