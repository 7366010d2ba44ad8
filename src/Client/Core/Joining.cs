using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vexillora.Client.Core;

/// <summary>
/// A component that lives as long as the game. Its methods hear every broadcast before those of the screens, so they find fresh
/// data there: <c>[Lasting] sealed class ClanNews : Component { void OnClanData(JsonValue clan) => … }</c>
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LastingAttribute : Attribute;

/// <summary>Its static Register() teaches layouts something, such as a painting or a tag, before the first one is read.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ForLayoutsAttribute : Attribute;

/// <summary>Finds what joins the game by a mark alone. It looks through the game once, at the start.</summary>
public static class Joining
{
    const BindingFlags Own = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly Type[] types = [.. typeof(Joining).Assembly.GetTypes()
        .Where(type => !type.IsDefined(typeof(CompilerGeneratedAttribute), false))
        .OrderBy(type => type.FullName, StringComparer.Ordinal)];

    static readonly (MemberInfo Member, MarkAttribute Mark)[] members = [.. Find(types)];

    public static IEnumerable<Type> Marked<T>() where T : Attribute => types.Where(type => type.IsDefined(typeof(T)));

    /// <summary>All methods and fields with a mark of this kind.</summary>
    public static IEnumerable<(MemberInfo Member, T Mark)> With<T>() where T : MarkAttribute =>
        members.Where(one => one.Mark is T).Select(one => (one.Member, (T)one.Mark));

    /// <summary>What the names of one kind lead to.</summary>
    public static Dictionary<string, TDoes> ByName<TMark, TDoes>(Func<MethodInfo, TDoes> read) where TMark : JoinAttribute =>
        Unique(With<TMark>().Select(one => (one.Mark.Name, one.Member, read((MethodInfo)one.Member))));

    /// <summary>Two that want the same name are a mistake, and the game doesn't start with it.</summary>
    public static Dictionary<string, TDoes> Unique<TDoes>(IEnumerable<(string Name, MemberInfo Owner, TDoes Does)> joined)
    {
        var all = new Dictionary<string, (MemberInfo Owner, TDoes Does)>();
        foreach (var (name, owner, does) in joined)
        {
            if (!all.TryAdd(name, (owner, does))) throw new InvalidOperationException($"\"{name}\" belongs to {Called(all[name].Owner)} already: {Called(owner)} can't have it, too.");
        }
        return all.ToDictionary(one => one.Key, one => one.Value.Does);
    }

    /// <summary>Fills all tables of names at the start: a mistake in one mustn't wait for the first answer of the server.</summary>
    public static void CheckNames()
    {
        foreach (var table in (Type[])[typeof(Main), typeof(ReplyRules), typeof(AlertActions)]) RuntimeHelpers.RunClassConstructor(table.TypeHandle);
    }

    static string Called(MemberInfo member) => member is Type ? member.Name : $"{member.DeclaringType!.Name}.{member.Name}";

    static IEnumerable<(MemberInfo, MarkAttribute)> Find(IEnumerable<Type> types) =>
        from type in types
        let screens = typeof(Component).IsAssignableFrom(type) ? BindingFlags.Instance : 0 // only theirs are called by name
        from member in type.GetMethods(Own | screens).Concat<MemberInfo>(type.GetFields(Own))
        where member.IsDefined(typeof(MarkAttribute), false)
        from mark in member.GetCustomAttributes(typeof(MarkAttribute), false)
        select (member, (MarkAttribute)mark);

    public static void TeachLayouts()
    {
        foreach (var type in Marked<ForLayoutsAttribute>())
            type.GetMethod("Register", Own)!.Invoke(null, null);
    }

    public static void AddLasting(Node main)
    {
        foreach (var type in Marked<LastingAttribute>()) main.Attach((Component)Activator.CreateInstance(type)!);
    }
}
