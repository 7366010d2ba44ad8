namespace Vexillora.Engine;

/// <summary>Implemented by controls whose layout can name methods to call, such as for a click.</summary>
interface ICallsHandlers
{
    IEnumerable<string> Handlers { get; }
}

static class Handlers
{
    /// <summary>
    /// Calls a method by its name, on the nearest component at or above the control that has it. The method's parameter, if any, gets the first
    /// value in <paramref name="offers"/> of a fitting type.
    /// </summary>
    public static void Call(Node from, string name, params object[] offers)
    {
        if (name == "") return;
        foreach (var component in Candidates(from))
            if (CallTable.TryCall(component, name, offers)) return;
        World.Report(new MissingMethodException($"nobody above has a method '{name}'"), $"'{from.Path}'");
    }

    public static bool Exists(Node from, string name) => Candidates(from).Any(c => CallTable.Has(c.GetType(), name));

    static IEnumerable<Component> Candidates(Node from)
    {
        for (var node = from; node is not null; node = node.Parent)
            foreach (var component in node.Components)
                if (component is not ICallsHandlers) yield return component;
    }
}
