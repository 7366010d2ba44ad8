namespace Vexillora.Engine;

/// <summary>A control whose layout names methods of the screen's controller.</summary>
interface ICallsHandlers
{
    IEnumerable<string> Handlers { get; }
}

static class Handlers
{
    /// <summary>
    /// Calls the method on the nearest component at or above the control that has it. It may take nothing, or whichever of
    /// the offers it likes: the new value, the element's argument, the control.
    /// </summary>
    public static void Call(Node from, string name, params object[] offers)
    {
        if (name == "") return;
        foreach (var component in Candidates(from))
            if (CallTable.Offer(component, name, offers)) return;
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
