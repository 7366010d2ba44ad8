namespace Vexillora.Server.Matches;

/// <summary>Moves that nobody makes himself: those of bots, and of stewards for people who don't play.</summary>
public partial class Match
{
    private int phaseCount;

    private static readonly TimeSpan LastSecond = TimeSpan.FromSeconds(1);

    /// <summary>Plans a move for a bot or a steward, if the seat needs one in this phase.</summary>
    private void PlanMove(Member member)
    {
        var latest = ends - LastSecond;
        var thought = Now.AddSeconds(Bot.Thinks(Phase, Luck));
        DateTimeOffset? at =
            !member.IsPerson || member.Result is not null ? Earlier(thought, latest)
            : Kind == Rules.MassDuel ? null
            : member.LostAt is { } lost ? Later(Earlier(thought, latest), lost + Rules.Absence)
            : member.Missed >= Rules.MissedMoves ? latest
            : null;
        if (at is not { } time || time >= ends) return;
        var phase = phaseCount;
        At(time, () =>
        {
            if (phase == phaseCount && member.Move is null && NeedsBot(member)) MoveFor(member);
        });
    }

    private bool NeedsBot(Member member) =>
        !member.IsPerson || member.Result is not null || member.LostAt + Rules.Absence <= Now || member.Missed >= Rules.MissedMoves;

    /// <summary>In a ranked match a steward plays as well as those who fill it up.</summary>
    private BotLevel Steward => GameTypes.IsRanked(Plan.GameType)
        ? Rules.StrengthFor(Members.Where(member => member.IsPerson).Max(member => member.Player.Soldier))
        : Rules.Steward;

    private void MoveFor(Member member)
    {
        var level = member.Bot ?? Steward;
        var (action, value) = Phase switch
        {
            "SELECTION" => ("select", Bot.Area(this, SeatOf(member)!, Available)),
            "MCQANSWER" => ("answer", Bot.Answer(Question!, Script.Bots ?? level, Luck)),
            _ => ("guess", Bot.Guess(Question!, Script.Bots ?? level, Luck)),
        };
        if (Accept(member, value)) Announce(member, action);
    }

    private static DateTimeOffset Earlier(DateTimeOffset one, DateTimeOffset other) => one < other ? one : other;
    private static DateTimeOffset Later(DateTimeOffset one, DateTimeOffset other) => one > other ? one : other;
}
