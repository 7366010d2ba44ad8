namespace Vexillora.Server.Matches;

/// <summary>The advisor, who stands between two phases of a newcomer's match and changes nothing in it.</summary>
public partial class Match
{
    readonly HashSet<string> advised = [];

    /// <summary>What he says right now.</summary>
    public Advice? Advice { get; private set; }

    /// <summary>Says a step once, if a seat it concerns is that of a newcomer who hasn't heard it in an earlier match.</summary>
    async Task Advise(string step, params IEnumerable<Seat> seats)
    {
        if (!Plan.IsPractice || Advice.At(step) is not { } advice) return;
        var listeners = seats.Select(seat => seat.Holder).Where(holder => holder is { IsPerson: true, Result: null, LostAt: null } && IsNewcomer(holder) && !holder.Player.Heard.Contains(step)).ToArray();
        if (listeners.Length == 0 || !advised.Add(step)) return;
        foreach (var listener in listeners) listener!.Player.Heard.Add(step);
        Advice = advice;
        await Await("TUTORIAL", Rules.Lasts.Advice, People);
        Advice = null;
    }

    bool IsNewcomer(Member member) => Plan.GameType == GameTypes.Onboarding || member.Player.IsNew;
}
