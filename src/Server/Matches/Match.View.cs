using System.Text.Json.Nodes;

namespace Vexillora.Server.Matches;

/// <summary>What goes out to the players.</summary>
public partial class Match
{
    /// <summary>The last picture that each connected person has; the next message tells what changed.</summary>
    readonly Dictionary<Member, JsonObject> told = [];

    /// <summary>The whole picture as this player may see it now.</summary>
    public virtual JsonObject View(Member reader) => MatchView.Of(this, reader);

    protected void Tell()
    {
        foreach (var person in Playing.ToList()) Tell(person);
    }

    protected void Tell(Member person)
    {
        if (person.LostAt is not null || person.HasLeft) return;
        var last = told.GetValueOrDefault(person);
        told[person] = View(person);
        House.Send(person.UserId, MatchView.Changes(last, told[person]));
    }

    /// <summary>
    /// True while the seat's move is awaited. In a draw it stays so after the guess, because clients tell by it who takes part.
    /// </summary>
    public bool IsAwaited(Seat seat) => Acting.Contains(seat) && (State == "DRAW" || seat.Members.Any(member => member.Move is null));
}
