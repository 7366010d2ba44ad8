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
    public int Me { get; set; }
    public int For { get; set; }

    /// <summary>Parameters of the command that caused the action, as far as the action needs them.</summary>
    public JsonObject Asked { get; set; } = [];
}

/// <summary>
/// Registers an action with which a computer player responds to a person's successful command, after a random number of seconds:
/// <c>void Answer(Player me, PlannedAction action)</c>. "me" is the computer player whom the command names, or else one who suits the
/// person.
/// </summary>
sealed class RespondToAttribute(string command, int least, int most) : RegisteredMethodAttribute(command)
{
    public int Least => least;
    public int Most => most;
}
