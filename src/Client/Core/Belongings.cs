using System.Reflection;

namespace Vexillora.Client.Core;

/// <summary>Determines when a static field marked with <see cref="BelongsAttribute"/> is reset.</summary>
public enum Of
{
    /// <summary>Reset at every start of the client and at logout. For data that the server sends after each login.</summary>
    Login,

    /// <summary>Reset when another player logs in. For data that must survive a reconnect.</summary>
    Player,

    /// <summary>Reset when the client ends, so that another client can start in the same process.</summary>
    Run,
}

/// <summary>
/// Marks a static field that is reset to an empty value: null, an empty string or a new collection. For any other value, mark a
/// static method that sets it.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Method)]
public sealed class BelongsAttribute(Of owner) : MarkAttribute
{
    public Of Owner => owner;
}

/// <summary>Sets the player who is logged in; 0 stands for nobody. Resets the fields marked with <see cref="Of.Player"/> if it was another player before.</summary>
public static class Belongings
{
    static readonly ILookup<Of, Action> all = Joining.With<BelongsAttribute>().ToLookup(one => one.Mark.Owner, one => PutBack(one.Member));

    static int player;

    public static void Forget(Of owner)
    {
        foreach (var putBack in all[owner]) putBack();
    }

    /// <summary>Sets the current player, 0 for nobody. Resets the previous player's fields if it was another one.</summary>
    public static void BelongTo(int userid)
    {
        if (player != userid && player != 0) Forget(Of.Player);
        player = userid;
    }

    static Action PutBack(MemberInfo member) =>
        member is FieldInfo field ? () => field.SetValue(null, Nothing(field.FieldType)) : ((MethodInfo)member).CreateDelegate<Action>();

    static object? Nothing(Type type) =>
        type == typeof(JsonValue) ? JsonValue.Missing
        : type == typeof(string) ? ""
        : type.IsValueType || type.GetConstructor([]) is not null ? Activator.CreateInstance(type)
        : null;
}
