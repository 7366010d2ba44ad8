namespace Vexillora.Server.Matches;

/// <summary>Part of Match: lets the advisor, a character in the game, explain the rules to new players in pauses of their practice matches.</summary>
public partial class Match
{
    /// <summary>Moments (see <see cref="Advice.Step"/>) for which the advisor has already given his explanation in this match.</summary>
    readonly HashSet<string> shownAdvice = [];

    /// <summary>Explanation of the rules that new players see now; null for none.</summary>
    public Advice? Advice { get; private set; }

    /// <summary>
    /// Pauses the match for the advisor's explanation of this moment (see <see cref="Advice.Step"/>), if one of these seats belongs to a new player
    /// who hasn't had it yet.
    /// </summary>
    async Task Advise(string step, params IEnumerable<Seat> seats)
    {
        if (!Plan.IsPractice || Advice.At(step) is not { } advice) return;
        var listeners = seats.Select(seat => seat.Holder).Where(holder => NeedsAdvice(holder, step)).ToArray();
        if (listeners.Length == 0 || !shownAdvice.Add(step)) return;
        foreach (var listener in listeners) listener.Player.Heard.Add(step);
        Advice = advice;
        await Await("TUTORIAL", Rules.Durations.Advice, People);
        Advice = null;
    }

    /// <summary>Whether to show the player an explanation of the rules. He must be new, connected and still playing, and not have seen it yet.</summary>
    /// <param name="step">Name of the explanation, such as "ATTACK"; see <see cref="Advice.Step"/>.</param>
    bool NeedsAdvice(Member member, string step)
    {
        var isWatching = member is { IsPerson: true, Result: null, LostAt: null };
        return isWatching && IsNewcomer(member) && !member.Player.Heard.Contains(step);
    }

    bool IsNewcomer(Member member) => Plan.GameType == GameTypes.Onboarding || member.Player.IsNew;
}
