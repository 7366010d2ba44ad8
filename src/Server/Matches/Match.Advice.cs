namespace Vexillora.Server.Matches;

/// <summary>The advisor, who stands between two phases of a newcomer's match and changes nothing in it.</summary>
public partial class Match
{
    private readonly HashSet<string> advised = [];

    /// <summary>What he says right now.</summary>
    public Advice? Advice { get; private set; }

    /// <summary>Says a step once, if the seat it concerns is that of a newcomer.</summary>
    private async Task Advise(string step, params IEnumerable<Seat> seats)
    {
        if (!Plan.IsPractice || !Advices.Steps.ContainsKey(step) || !seats.Any(seat => seat.Holder is { IsPerson: true, Result: null, LostAt: null } && IsNewcomer(seat.Holder)) || !advised.Add(step)) return;
        Advice = Advices.Steps[step];
        await Await("TUTORIAL", Rules.Lasts.Advice, People);
        Advice = null;
    }

    private bool IsNewcomer(Member member) => Plan.GameType == GameTypes.Onboarding || member.Player.IsNew;
}
