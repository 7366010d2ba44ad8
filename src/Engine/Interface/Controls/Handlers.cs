namespace Vexillora.Engine;

/// <summary>Implemented by controls that call methods named in the layout, such as click="Login".</summary>
interface ICallsHandlers
{
    IEnumerable<string> Handlers { get; }
}

static class Handlers
{
    /// <summary>Calls the method with this name on the nearest component that has one, searching from the node upwards.</summary>
    /// <param name="offers">Possible arguments. If the method has a parameter, it gets the first one of a fitting type.</param>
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
