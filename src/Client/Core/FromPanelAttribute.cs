namespace Vexillora.Client.Core;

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
