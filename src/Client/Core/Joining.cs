using System.Reflection;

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

/// <summary>Finds what joins the game by a mark alone.</summary>
static class Joining
{
    static readonly Type[] types = [.. typeof(Joining).Assembly.GetTypes().OrderBy(type => type.FullName, StringComparer.Ordinal)];

    public static IEnumerable<Type> Marked<T>() where T : Attribute => types.Where(type => type.IsDefined(typeof(T)));

    public static void TeachLayouts()
    {
        foreach (var type in Marked<ForLayoutsAttribute>())
            type.GetMethod("Register", BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)!.Invoke(null, null);
    }

    public static void AddLasting(Node main)
    {
        foreach (var type in Marked<LastingAttribute>()) main.Attach((Component)Activator.CreateInstance(type)!);
    }
}
