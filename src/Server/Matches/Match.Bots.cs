namespace Vexillora.Server.Matches;

/// <summary>Automatic moves: those of bots, and those for players who have left or lost the connection.</summary>
public partial class Match
{
    int phaseCount;

    static readonly TimeSpan LastSecond = TimeSpan.FromSeconds(1);

    /// <summary>Schedules an automatic move if the player is a bot, has left, or has lost the connection.</summary>
    void PlanMove(Member member)
    {
        var thinks = Bot.Thinks(Phase, Luck) * (IsPersonAwaited ? 1 : Rules.ThinkingTimes.Hurry);
        var thought = Earlier(Now.AddSeconds(thinks), ends - LastSecond);
        member.MovesAt = TimeOfMove(member, thought);
        PlanMoveAt(member);
    }

    /// <summary>Returns when an automatic move is due; null if the player moves himself. A bot would be ready at <paramref name="thought"/>.</summary>
    DateTimeOffset? TimeOfMove(Member member, DateTimeOffset thought)
    {
        if (!member.IsPerson || member.Result is not null) return thought;
        if (Kind == Rules.MassDuel || member.LostAt is not { } lost) return null;
        return Later(thought, lost + Rules.Absence);
    }

    void PlanMoveAt(Member member)
    {
        if (member.MovesAt is not { } time || time >= ends) return;
        var phase = phaseCount;
        Schedule(time, () =>
        {
            if (phase == phaseCount && member.Move is null && NeedsBot(member)) MoveFor(member);
        });
    }

    /// <summary>Makes the bots move sooner when no person has to move any more.</summary>
    void HurryBots()
    {
        if (IsPersonAwaited) return;
        foreach (var member in Acting.SelectMany(seat => seat.Members).Where(member => member is { Move: null, IsPerson: false } && member.MovesAt > Now))
        {
            member.MovesAt = Now + (member.MovesAt - Now) * Rules.ThinkingTimes.Hurry;
            PlanMoveAt(member);
        }
    }

    bool IsPersonAwaited => awaited.Any(member => member is { IsPerson: true, Move: null, LostAt: null, Result: null, HasLeft: false });

    bool NeedsBot(Member member) => !member.IsPerson || member.Result is not null || member.LostAt + Rules.Absence <= Now;

    /// <summary>Strength of the bot that moves for absent players. In ranked matches, it is as strong as the other bots.</summary>
    BotLevel StandInLevel => GameTypes.IsRanked(Plan.GameType)
        ? Rules.StrengthFor(Members.Where(member => member.IsPerson).Max(member => member.Player.Soldier))
        : Rules.StandIn;

    void MoveFor(Member member)
    {
        var level = member.Bot ?? StandInLevel;
        var (action, value) = Phase switch
        {
            "SELECTION" => ("select", Bot.Area(this, SeatOf(member)!, Available)),
            "MCQANSWER" => ("answer", Bot.Answer(Question!, Script.Bots ?? level, Luck)),
            _ => ("guess", Bot.Guess(Question!, Script.Bots ?? level, Luck)),
        };
        if (Accept(member, value)) Announce(member, action);
    }

    static DateTimeOffset Earlier(DateTimeOffset one, DateTimeOffset other) => one < other ? one : other;
    static DateTimeOffset Later(DateTimeOffset one, DateTimeOffset other) => one > other ? one : other;
}
