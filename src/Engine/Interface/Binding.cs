using System.Collections.Concurrent;
using System.Reflection;

namespace Vexillora.Engine;

/// <summary>
/// Connects the fields of a screen's controller class to its layout. Each field gets the element with the same name, or the component of the field's
/// type on that element.
/// </summary>
public static class Binding
{
    sealed record Field(FieldInfo Info, bool IsRequired);

    static readonly ConcurrentDictionary<Type, Field[]> Fields = new();

    /// <summary>
    /// Sets the component's fields to the elements with the same names below <paramref name="root"/>, or to components on these elements. Throws an
    /// exception if a field that isn't nullable stays empty.
    /// </summary>
    public static void Fill(Component component, Node root)
    {
        foreach (var (field, isRequired) in Fields.GetOrAdd(component.GetType(), FindFields))
        {
            if (field.GetValue(component) is not null) continue;
            var node = root.Find(field.Name);
            object? value = node;
            if (!field.FieldType.IsInstanceOfType(node)) value = node?.Components.FirstOrDefault(field.FieldType.IsInstanceOfType);
            if (value is not null) field.SetValue(component, value);
            else if (isRequired) throw new LayoutException(root.Name + ".xml", 1, $"{component.GetType().Name} needs a {field.FieldType.Name} '{field.Name}'");
        }
    }

    static Field[] FindFields(Type type)
    {
        var found = new List<Field>();
        var nullable = new NullabilityInfoContext();
        for (var t = type; t is not null && t != typeof(Component); t = t.BaseType)
            foreach (var field in t.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
                if (MayBeFilled(field)) found.Add(new(field, nullable.Create(field).WriteState == NullabilityState.NotNull));
        return [.. found];
    }

    static bool MayBeFilled(FieldInfo field)
    {
        if (field.IsInitOnly || field.Name.Contains('<')) return false; // read-only, or created by the compiler
        return typeof(Node).IsAssignableFrom(field.FieldType) || typeof(Component).IsAssignableFrom(field.FieldType);
    }
}
