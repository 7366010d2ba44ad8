using System.Reflection;

namespace Vexillora.Tour;

/// <summary>
/// Part of the game, such as "Clan", of which this test program takes screenshots. Each static class whose name ends with "Stops" defines one: its
/// public methods take the screenshots, in the order in which they are written, followed by the methods in its property "Looks", if it has one.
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
    /// Returns the parts of the game whose name contains this text, with all methods that take their screenshots. Other parts are returned with only
    /// the methods whose name contains the text, or left out if there are none.
    /// </summary>
    public static IEnumerable<Stop> Find(string name)
    {
        foreach (var stop in All)
            if (Fits(stop.Name)) yield return stop;
            else if (stop.Looks.Where(look => Fits(look.Name)).ToList() is { Count: > 0 } looks) yield return stop with { Looks = looks };

        bool Fits(string text) => text.Contains(name, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// Calls all methods that take screenshots of this part of the game. No player is logged in when a method starts, and an exception in one method
    /// doesn't stop the others.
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
