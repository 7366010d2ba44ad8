using System.Text.Json.Nodes;

namespace Vexillora.Server.Matches;

/// <summary>Part of Match: sends each player the state of the match, without what he mustn't know yet.</summary>
public partial class Match
{
    /// <summary>State that was most recently sent to each player who is connected. The next message contains only the changes.</summary>
    readonly Dictionary<Member, JsonObject> lastSent = [];

    /// <summary>Returns the whole state of the match as a message for one player, without what he mustn't know yet.</summary>
    public virtual JsonObject View(Member reader) => MatchView.Of(this, reader);

    protected void SendState()
    {
        foreach (var person in Playing.ToList()) SendState(person);
    }

    protected void SendState(Member person)
    {
        if (person.LostAt is not null || person.HasLeft) return;
        var last = lastSent.GetValueOrDefault(person);
        lastSent[person] = View(person);
        Services.Send(person.UserId, MatchView.Changes(last, lastSent[person]));
    }

    /// <summary>
    /// Whether it is this seat's turn. In a tie-break, this stays true until everybody has guessed, so that clients see who takes part.
    /// </summary>
    public bool IsAwaited(Seat seat) => Acting.Contains(seat) && (State == "DRAW" || seat.Members.Any(member => member.Move is null));
}
