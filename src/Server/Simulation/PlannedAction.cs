using System.Text.Json.Nodes;
using Vexillora.Server.Data;

namespace Vexillora.Server.Simulation;

/// <summary>An action that a computer player has planned for a person. It is stored, so that it still happens if the game is closed meanwhile.</summary>
sealed class PlannedAction : Document
{
    /// <summary>When the action is due (Unix time in seconds).</summary>
    public long At { get; set; }

    /// <summary>Full name of the class and method that perform the action.</summary>
    public string What { get; set; } = "";

    /// <summary>Id of the computer player who performs the action.</summary>
    public int Me { get; set; }

    /// <summary>Id of the person for whom the action is performed.</summary>
    public int For { get; set; }

    /// <summary>Parameters of the command to which the computer player responds, such as the text of a chat message.</summary>
    public JsonObject Asked { get; set; } = [];
}

/// <summary>
/// Registers an action with which a computer player responds to a person's successful command. The method looks like <c>void Answer(Player actor,
/// PlannedAction action)</c>; "actor" is the computer player whom the command names, or else one who suits the person.
/// </summary>
/// <param name="minDelay">Minimum delay in seconds.</param>
/// <param name="maxDelay">Maximum delay in seconds.</param>
sealed class RespondToAttribute(string command, int minDelay, int maxDelay) : RegisteredMethodAttribute(command)
{
    public int MinDelay => minDelay;
    public int MaxDelay => maxDelay;
}
