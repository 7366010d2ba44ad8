using System.Reflection;

namespace Vexillora.Client.Core;

/// <summary>Whose something is that stands in a static field, and so when it is forgotten.</summary>
public enum Of
{
    /// <summary>What the server has told: gone before each start and with a logout.</summary>
    Login,

    /// <summary>Outlasts a broken line and goes when another player comes.</summary>
    Player,

    /// <summary>Goes with the client; another one in the same program begins afresh.</summary>
    Run,
}

/// <summary>
/// Marks a static field that is put back when its owner goes: to nothing, an empty text or tree, or a fresh list. What has
/// another beginning marks a static method that puts it back.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Method)]
public sealed class BelongsAttribute(Of owner) : MarkAttribute
{
    public Of Owner => owner;
}

/// <summary>The one place where the client forgets.</summary>
public static class Belongings
{
    static readonly ILookup<Of, Action> all = Joining.With<BelongsAttribute>().ToLookup(one => one.Mark.Owner, one => PutBack(one.Member));

    static int player;

    public static void Forget(Of owner)
    {
        foreach (var putBack in all[owner]) putBack();
    }

    /// <summary>Somebody is in: what another player has left is nobody's business.</summary>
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
