using System.Reflection;

namespace Vexillora.Client.Core;

/// <summary>What the answer to a message box does, by its callback id. An id that no method has on it only closes the box.</summary>
static class AlertActions
{
    static readonly Dictionary<string, Action> oks = Find<OnOkAttribute>(), refusals = Find<OnNoAttribute>();

    public static void Run(string callbackId) => oks.GetValueOrDefault(callbackId)?.Invoke();
    public static void Refuse(string callbackId) => refusals.GetValueOrDefault(callbackId)?.Invoke();

    /// <summary>Several screens may have the method that is told; it stays one action.</summary>
    static Dictionary<string, Action> Find<T>() where T : JoinAttribute => Joining.Unique(
        from one in Joining.With<T>()
        group ((MethodInfo)one.Member, one.Mark.Name) by (one.Mark.Name, one.Member is MethodInfo { IsStatic: true } ? one.Member : (object)one.Member.Name) into same
        let method = same.First().Item1
        select (same.Key.Name, (MemberInfo)method, method.IsStatic ? method.CreateDelegate<Action>() : () => Main.BroadcastToAll(method.Name)));
}
