namespace Vexillora.Client.DevTools;

/// <summary>
/// Marks the controller of a screen that nothing in the game leads to: the developer panel opens it. A window opens over the panel.
/// What it needs to show something is set up by its own <c>static void Sample()</c>, if it has one.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FromPanelAttribute : Attribute
{
    public bool IsWindow { get; init; }

    /// <summary>The layout, when it isn't called like its controller.</summary>
    public string Scene { get; init; } = "";
}

/// <summary>The developer panel: opens the screens without a route, by area.</summary>
public sealed class StartScene : Component
{
    static readonly Type[] screens = [.. Joining.Marked<FromPanelAttribute>()];

    Element Areas = null!;

    protected override void Created() => Areas.Fill<IGrouping<string, Type>>("area", [.. screens.GroupBy(screen => screen.Namespace!.Split('.')[^1])], (row, area) =>
    {
        row.Say("Name", area.Key);
        row.Need<Element>("Screens").Fill<Type>("opener", [.. area], (button, screen) =>
        {
            button.Name = screen.Name;
            button.Say("Text", screen.Name);
            button.GetOrAdd<Button>().OnClick(() => Open(screen));
        });
    });

    static void Open(Type screen)
    {
        screen.GetMethod("Sample", System.Reflection.BindingFlags.Static | System.Reflection.BindingFlags.Public | System.Reflection.BindingFlags.NonPublic, [])?.Invoke(null, null);
        var way = (FromPanelAttribute)Attribute.GetCustomAttribute(screen, typeof(FromPanelAttribute))!;
        var scene = way.Scene == "" ? screen.Name : way.Scene;
        if (way.IsWindow) Main.DrawEventWindow(scene);
        else Main.ChangeScene(scene);
    }
}
