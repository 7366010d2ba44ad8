namespace Vexillora.Client.Core;

/// <summary>
/// Marks the controller of a screen that can be opened from the developer panel. A screen that needs sample data provides them in a method
/// <c>static void Sample()</c>.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class DeveloperScreenAttribute : Attribute
{
    /// <summary>Whether the screen opens as a window over the developer panel.</summary>
    public bool IsWindow { get; init; }

    /// <summary>Name of the screen's layout, if it differs from the controller's name.</summary>
    public string Scene { get; init; } = "";
}
