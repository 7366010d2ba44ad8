using System.Reflection;

namespace Vexillora.Tour;

/// <summary>
/// An area of the game on the tour: a static class whose name ends with "Stops". Its public methods are its looks, visited in
/// the order in which they are written, all in one game; where their number isn't fixed, a property "Looks" lists them.
/// </summary>
public sealed record Stop(string Name, IReadOnlyList<(string Name, Action<Guide> Visit)> Looks)
{
    public static readonly IReadOnlyList<Stop> All =
    [
        .. from type in typeof(Stop).Assembly.GetTypes()
           where type.Name.EndsWith("Stops")
           let written = from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.DeclaredOnly)
                         where method.GetParameters() is [{ ParameterType: var first }] && first == typeof(Guide)
                         orderby method.MetadataToken
                         select (method.Name, method.CreateDelegate<Action<Guide>>())
           let listed = (IEnumerable<(string, Action<Guide>)>?)type.GetProperty("Looks")?.GetValue(null) ?? []
           orderby type.Name
           select new Stop(type.Name[..^"Stops".Length], [.. written, .. listed]),
    ];

    /// <summary>What somebody wants to see: an area by its name, or only some of its looks.</summary>
    public static IEnumerable<Stop> Find(string name)
    {
        foreach (var stop in All)
            if (Fits(stop.Name)) yield return stop;
            else if (stop.Looks.Where(look => Fits(look.Name)).ToList() is { Count: > 0 } looks) yield return stop with { Looks = looks };

        bool Fits(string text) => text.Contains(name, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>Each look begins with somebody new, and one that goes wrong doesn't end the others.</summary>
    public void Visit(Guide guide)
    {
        foreach (var (name, visit) in Looks)
        {
            try
            {
                guide.ForgetPlayer();
                visit(guide);
            }
            catch (Exception e)
            {
                guide.Fault($"{name}: {e}");
            }
        }
    }
}
