using System.Text.Json.Nodes;
using Vexillora.Server.Data;

namespace Vexillora.Server.Company;

/// <summary>What a resident means to do for a player. Stored, so that it also happens after the game was closed.</summary>
sealed class Deed : Document
{
    /// <summary>The moment, in seconds since 1970.</summary>
    public long At { get; set; }

    /// <summary>Class and method that do it.</summary>
    public string What { get; set; } = "";
    public int Me { get; set; }
    public int For { get; set; }

    /// <summary>The command that caused it.</summary>
    public JsonObject Asked { get; set; } = [];
}

/// <summary>
/// Follows a player's command that has succeeded, so many seconds later: <c>void Answer(Player me, Deed deed)</c>.
/// "me" is the resident whom the command names; where it names nobody, one who suits the player.
/// </summary>
sealed class AfterAttribute(string command, int least, int most) : JoinAttribute(command)
{
    public int Least => least;
    public int Most => most;
}
