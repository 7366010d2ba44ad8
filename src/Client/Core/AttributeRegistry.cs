using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vexillora.Client.Core;

/// <summary>
/// Marks a component that is created at the start and lives as long as the client. It receives broadcasts before the screens do, so that they
/// find its data updated: <c>[PersistentComponent] sealed class ClanNews : Component { void OnClanData(JsonValue clan) => … }</c>
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class PersistentComponentAttribute : Attribute;

/// <summary>
/// Marks a class that adds its own element types or drawings to the layouts' format. Its static method Register() is called before the first
/// layout is read.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LayoutExtensionAttribute : Attribute;

/// <summary>Finds all types, methods and fields that are registered by an attribute, such as <see cref="HandlesMessageAttribute"/>.</summary>
public static class AttributeRegistry
{
    const BindingFlags DeclaredStatic = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly Type[] types = [.. typeof(AttributeRegistry).Assembly.GetTypes()
        .Where(type => !type.IsDefined(typeof(CompilerGeneratedAttribute), false))
        .OrderBy(type => type.FullName, StringComparer.Ordinal)];

    static readonly (MemberInfo Member, RegisteredMemberAttribute Attribute)[] members = [.. Find(types)];

    public static IEnumerable<Type> TypesWith<T>() where T : Attribute => types.Where(type => type.IsDefined(typeof(T)));

    /// <summary>Returns all methods and fields that have the attribute T.</summary>
    public static IEnumerable<(MemberInfo Member, T Attribute)> MembersWith<T>() where T : RegisteredMemberAttribute =>
        members.Where(entry => entry.Attribute is T).Select(entry => (entry.Member, (T)entry.Attribute));

    /// <summary>
    /// Returns the methods that have the attribute TAttribute, by the name given in the attribute. "convert" turns each method into the
    /// dictionary's value.
    /// </summary>
    public static Dictionary<string, TValue> MethodsByName<TAttribute, TValue>(Func<MethodInfo, TValue> convert) where TAttribute : RegisteredMethodAttribute =>
        ToUniqueDictionary(MembersWith<TAttribute>().Select(entry => (entry.Attribute.Name, entry.Member, convert((MethodInfo)entry.Member))));

    /// <summary>
    /// Converts the entries to a dictionary. Throws if two of them have the same name; the error message says which members registered it.
    /// </summary>
    public static Dictionary<string, TValue> ToUniqueDictionary<TValue>(IEnumerable<(string Name, MemberInfo Owner, TValue Value)> entries)
    {
        var all = new Dictionary<string, (MemberInfo Owner, TValue Value)>();
        foreach (var (name, owner, value) in entries)
        {
            if (all.TryAdd(name, (owner, value))) continue;
            throw new InvalidOperationException($"The name \"{name}\" is registered twice: by {FullName(all[name].Owner)} and by {FullName(owner)}.");
        }
        return all.ToDictionary(entry => entry.Key, entry => entry.Value.Value);
    }

    /// <summary>
    /// Throws if two members are registered under the same name for the same purpose. Called at the start, so that such a mistake is noticed
    /// immediately.
    /// </summary>
    public static void CheckNames()
    {
        foreach (var table in (Type[])[typeof(Main), typeof(ReplyRules), typeof(AlertActions)]) RuntimeHelpers.RunClassConstructor(table.TypeHandle);
    }

    static string FullName(MemberInfo member) => member is Type ? member.Name : $"{member.DeclaringType!.Name}.{member.Name}";

    static IEnumerable<(MemberInfo, RegisteredMemberAttribute)> Find(IEnumerable<Type> types) =>
        from type in types
        let screens = typeof(Component).IsAssignableFrom(type) ? BindingFlags.Instance : 0 // only components have instance methods that are called by name
        from member in type.GetMethods(DeclaredStatic | screens).Concat<MemberInfo>(type.GetFields(DeclaredStatic))
        where member.IsDefined(typeof(RegisteredMemberAttribute), false)
        from mark in member.GetCustomAttributes(typeof(RegisteredMemberAttribute), false)
        select (member, (RegisteredMemberAttribute)mark);

    /// <summary>
    /// Calls Register() of all classes that add element types or drawings to the layouts' format (marked with
    /// <see cref="LayoutExtensionAttribute"/>).
    /// </summary>
    public static void RegisterLayoutExtensions()
    {
        foreach (var type in TypesWith<LayoutExtensionAttribute>())
            type.GetMethod("Register", DeclaredStatic)!.Invoke(null, null);
    }

    /// <summary>
    /// Creates all components that live as long as the client (marked with <see cref="PersistentComponentAttribute"/>) on the main node.
    /// </summary>
    public static void AddPersistentComponents(Node main)
    {
        foreach (var type in TypesWith<PersistentComponentAttribute>()) main.Attach((Component)Activator.CreateInstance(type)!);
    }
}
