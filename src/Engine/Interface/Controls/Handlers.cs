namespace Vexillora.Engine;

/// <summary>Implemented by controls that call methods named in the layout, such as click="Login".</summary>
interface ICallsHandlers
{
    /// <summary>Names of the methods that the layout tells the control to call.</summary>
    IEnumerable<string> Handlers { get; }
}

static class Handlers
{
    /// <summary>Calls the method with this name on the nearest component that has one, searching from the node upwards.</summary>
    /// <param name="possibleArguments">
    /// Values that the method can receive. If it has a parameter, the first value of a fitting type is passed.
    /// </param>
    public static void Call(Node from, string name, params object[] possibleArguments)
    {
        if (name == "") return;
        foreach (var component in FindComponents(from))
            if (CallTable.TryCall(component, name, possibleArguments)) return;
        World.Report(new MissingMethodException($"no component here or above has a method '{name}'"), $"'{from.Path}'");
    }

    public static bool Exists(Node from, string name) => FindComponents(from).Any(c => CallTable.HasMethod(c.GetType(), name));

    static IEnumerable<Component> FindComponents(Node from)
    {
        for (var node = from; node is not null; node = node.Parent)
            foreach (var component in node.Components)
                if (component is not ICallsHandlers) yield return component;
    }
}
