namespace Vexillora.Client.Core;

// What components tell of themselves, wherever it matters to all screens: nobody here knows them by name.

/// <summary>The curtain waits for it.</summary>
public interface ITakesTime
{
    /// <summary>So many seconds after its screen has loaded; 0 when it can be seen.</summary>
    double Patience { get; }
}

/// <summary>The player can do nothing here before the server has answered.</summary>
public interface IAwaitsAnswer
{
    bool IsWaiting { get; }
}

/// <summary>Somebody speaks to the player, and everything else has time.</summary>
public interface ISpeaks
{
    bool IsSpeaking { get; }
}

/// <summary>It takes the game's place for a while, and the game isn't left because of it.</summary>
public interface IFillsScreen
{
    bool IsOn { get; }
}

/// <summary>For reward cards, coats of arms and the like: a button that carries one doesn't shrink under the finger.</summary>
public interface IKeepsStill;

/// <summary>A screen that always lies over the one from which it was opened.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OnTopAttribute : Attribute;
