using System.Reflection;

namespace Vexillora.Tour;

/// <summary>
/// Area of the game that the tour visits. Each static class whose name ends with "Stops" defines one. Its public methods take the
/// screenshots and are called in their written order; a property "Looks" may list more.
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

    /// <summary>
    /// Returns the areas of the game whose name contains this text. Other areas are returned with only those of their methods whose name contains it,
    /// and left out if there are none.
    /// </summary>
    public static IEnumerable<Stop> Find(string name)
    {
        foreach (var stop in All)
            if (Fits(stop.Name)) yield return stop;
            else if (stop.Looks.Where(look => Fits(look.Name)).ToList() is { Count: > 0 } looks) yield return stop with { Looks = looks };

        bool Fits(string text) => text.Contains(name, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// Calls the methods that take the screenshots of this area of the game. Each starts without a player who is logged in, and an exception in one
    /// doesn't end the others.
    /// </summary>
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
