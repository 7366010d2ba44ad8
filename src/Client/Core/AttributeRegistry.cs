using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vexillora.Client.Core;

/// <summary>
/// Marks a component that lives as long as the client. It receives broadcasts before the screens do, so that they find its data
/// updated: <c>[PersistentComponent] sealed class ClanNews : Component { void OnClanData(JsonValue clan) => … }</c>
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class PersistentComponentAttribute : Attribute;

/// <summary>Marks a class whose static method Register() adds element types or drawings for layouts, before the first layout is read.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LayoutExtensionAttribute : Attribute;

/// <summary>Finds the types, methods and fields that register themselves by an attribute, such as <see cref="HandlesMessageAttribute"/>.</summary>
public static class AttributeRegistry
{
    const BindingFlags Own = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly Type[] types = [.. typeof(AttributeRegistry).Assembly.GetTypes()
        .Where(type => !type.IsDefined(typeof(CompilerGeneratedAttribute), false))
        .OrderBy(type => type.FullName, StringComparer.Ordinal)];

    static readonly (MemberInfo Member, RegisteredMemberAttribute Mark)[] members = [.. Find(types)];

    public static IEnumerable<Type> TypesWith<T>() where T : Attribute => types.Where(type => type.IsDefined(typeof(T)));

    /// <summary>Returns all methods and fields that have this attribute.</summary>
    public static IEnumerable<(MemberInfo Member, T Mark)> MembersWith<T>() where T : RegisteredMemberAttribute =>
        members.Where(one => one.Mark is T).Select(one => (one.Member, (T)one.Mark));

    /// <summary>
    /// Returns a dictionary of the methods that have this attribute, by the name that the attribute gives. "read" converts each method to a
    /// value.
    /// </summary>
    public static Dictionary<string, TDoes> MethodsByName<TMark, TDoes>(Func<MethodInfo, TDoes> read) where TMark : RegisteredMethodAttribute =>
        ToUniqueDictionary(MembersWith<TMark>().Select(one => (one.Mark.Name, one.Member, read((MethodInfo)one.Member))));

    /// <summary>Builds a dictionary, and throws if two members use the same name.</summary>
    public static Dictionary<string, TDoes> ToUniqueDictionary<TDoes>(IEnumerable<(string Name, MemberInfo Owner, TDoes Does)> joined)
    {
        var all = new Dictionary<string, (MemberInfo Owner, TDoes Does)>();
        foreach (var (name, owner, does) in joined)
        {
            if (all.TryAdd(name, (owner, does))) continue;
            throw new InvalidOperationException($"\"{name}\" belongs to {FullName(all[name].Owner)} already: {FullName(owner)} can't have it, too.");
        }
        return all.ToDictionary(one => one.Key, one => one.Value.Does);
    }

    /// <summary>Builds all dictionaries of registered names at the start, so that a duplicate name is noticed immediately.</summary>
    public static void CheckNames()
    {
        foreach (var table in (Type[])[typeof(Main), typeof(ReplyRules), typeof(AlertActions)]) RuntimeHelpers.RunClassConstructor(table.TypeHandle);
    }

    static string FullName(MemberInfo member) => member is Type ? member.Name : $"{member.DeclaringType!.Name}.{member.Name}";

    static IEnumerable<(MemberInfo, RegisteredMemberAttribute)> Find(IEnumerable<Type> types) =>
        from type in types
        let screens = typeof(Component).IsAssignableFrom(type) ? BindingFlags.Instance : 0 // only components have instance methods that are called by name
        from member in type.GetMethods(Own | screens).Concat<MemberInfo>(type.GetFields(Own))
        where member.IsDefined(typeof(RegisteredMemberAttribute), false)
        from mark in member.GetCustomAttributes(typeof(RegisteredMemberAttribute), false)
        select (member, (RegisteredMemberAttribute)mark);

    public static void RegisterLayoutExtensions()
    {
        foreach (var type in TypesWith<LayoutExtensionAttribute>())
            type.GetMethod("Register", Own)!.Invoke(null, null);
    }

    public static void AddPersistentComponents(Node main)
    {
        foreach (var type in TypesWith<PersistentComponentAttribute>()) main.Attach((Component)Activator.CreateInstance(type)!);
    }
}
