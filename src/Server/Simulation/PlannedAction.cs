using System.Text.Json.Nodes;
using Vexillora.Server.Data;

namespace Vexillora.Server.Simulation;

/// <summary>
/// An action that a computer player will perform later, such as answering a person's message. It is stored, so that it survives a restart of the
/// game.
/// </summary>
sealed class PlannedAction : Document
{
    /// <summary>When the action is due (Unix time in seconds).</summary>
    public long At { get; set; }

    /// <summary>Full name of the class and method that perform the action.</summary>
    public string What { get; set; } = "";

    /// <summary>Id of the computer player who performs the action.</summary>
    public int Me { get; set; }

    /// <summary>Id of the person whom the action concerns, such as the one whose message is answered.</summary>
    public int For { get; set; }

    /// <summary>Parameters of the command to which the computer player responds, such as the text of a chat message.</summary>
    public JsonObject Asked { get; set; } = [];
}

/// <summary>
/// Marks a method with which a computer player responds to a person's successful command. It looks like <c>void Answer(Player actor, PlannedAction
/// action)</c>, where "actor" is the computer player.
/// </summary>
/// <param name="command">Name of the command, such as "room_invite".</param>
/// <param name="minDelay">Minimum delay of the response in seconds.</param>
/// <param name="maxDelay">Maximum delay of the response in seconds.</param>
sealed class RespondToAttribute(string command, int minDelay, int maxDelay) : RegisteredMethodAttribute(command)
{
    /// <summary>Minimum delay of the computer player's response in seconds.</summary>
    public int MinDelay => minDelay;

    /// <summary>Maximum delay of the computer player's response in seconds.</summary>
    public int MaxDelay => maxDelay;
}
