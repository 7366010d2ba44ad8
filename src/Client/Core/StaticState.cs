using System.Reflection;

namespace Vexillora.Client.Core;

/// <summary>Determines when a static field marked with <see cref="ResetOnAttribute"/> is reset.</summary>
public enum ResetEvent
{
    /// <summary>The field is reset when the client starts or restarts, and at logout. For data that the server sends after each login.</summary>
    Login,

    /// <summary>The field is reset when another player logs in. For data that must survive a reconnect.</summary>
    PlayerChange,

    /// <summary>The field is reset when the client ends, so that another client can start in the same process.</summary>
    ClientEnd,
}

/// <summary>
/// Marks a static field that is reset to an empty value at this event, such as null, 0, an empty string or a new collection. For any other value,
/// mark a static method that sets it.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Method)]
public sealed class ResetOnAttribute(ResetEvent resetEvent) : RegisteredMemberAttribute
{
    public ResetEvent Event => resetEvent;
}

/// <summary>Resets the static fields that are marked with <see cref="ResetOnAttribute"/>.</summary>
public static class StaticState
{
    static readonly ILookup<ResetEvent, Action> resetActions =
        AttributeRegistry.MembersWith<ResetOnAttribute>().ToLookup(entry => entry.Attribute.Event, entry => ResetActionFor(entry.Member));

    /// <summary>Id of the logged-in player; 0 for nobody.</summary>
    static int player;

    /// <summary>Resets the static fields that are marked for this event.</summary>
    public static void Reset(ResetEvent resetEvent)
    {
        foreach (var reset in resetActions[resetEvent]) reset();
    }

    /// <summary>
    /// Sets the id of the logged-in player; 0 for nobody. If another player was logged in before, resets the fields marked with
    /// <see cref="ResetEvent.PlayerChange"/>.
    /// </summary>
    public static void SetPlayer(int userid)
    {
        if (player != userid && player != 0) Reset(ResetEvent.PlayerChange);
        player = userid;
    }

    static Action ResetActionFor(MemberInfo member) =>
        member is FieldInfo field ? () => field.SetValue(null, EmptyValue(field.FieldType)) : ((MethodInfo)member).CreateDelegate<Action>();

    static object? EmptyValue(Type type)
    {
        if (type == typeof(JsonValue)) return JsonValue.Missing;
        if (type == typeof(string)) return "";
        var canBeCreated = type.IsValueType || type.GetConstructor([]) is not null;
        return canBeCreated ? Activator.CreateInstance(type) : null;
    }
}
