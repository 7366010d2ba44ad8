namespace Vexillora.Client.Core;

// Interfaces for components whose state affects how Main changes and covers screens.

/// <summary>
/// A component that needs time before its screen can be shown, such as for loading. The transition effect covers the screen until then.
/// </summary>
public interface IDelaysScreen
{
    /// <summary>
    /// How long the transition effect may wait for this component, in seconds after the screen has loaded; 0 once the component is ready.
    /// </summary>
    double MaxDelay { get; }
}

/// <summary>A component that can block the player's input until the server has answered.</summary>
public interface IAwaitsAnswer
{
    bool IsWaiting { get; }
}

/// <summary>
/// A component in which a character, such as the advisor, speaks to the player. While he speaks, no timeout message appears on the waiting
/// screen.
/// </summary>
public interface ISpeaks
{
    bool IsSpeaking { get; }
}

/// <summary>
/// A component that can cover the whole window, for example with an advertisement. The client stays connected meanwhile, even if the window is
/// minimised.
/// </summary>
public interface IFillsScreen
{
    bool IsCoveringScreen { get; }
}

/// <summary>Marks components, such as reward cards, whose buttons don't shrink when they are pressed.</summary>
public interface INoPressAnimation;

/// <summary>Marks the controller of a screen that opens over the current one instead of replacing it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OnTopAttribute : Attribute;
