namespace Vexillora.Server.Matches;

/// <summary>Part of Match: makes the automatic moves: those of bots, and those for players who have left or lost the connection.</summary>
public partial class Match
{
    /// <summary>Number of phases that have begun. It tells whether a planned move is still for the current phase.</summary>
    int phaseCount;

    /// <summary>Minimum time between a bot's move and the end of the phase.</summary>
    static readonly TimeSpan LastSecond = TimeSpan.FromSeconds(1);

    /// <summary>Schedules an automatic move if the player is a bot, has left, or has lost the connection.</summary>
    void PlanMove(Member member)
    {
        var seconds = Bot.ThinkingTime(Phase, Random) * (IsPersonAwaited ? 1 : Rules.ThinkingTimes.Hurry);
        var readyAt = Earlier(Now.AddSeconds(seconds), phaseEnd - LastSecond);
        member.MovesAt = TimeOfMove(member, readyAt);
        PlanMoveAt(member);
    }

    /// <summary>Returns when an automatic move is due; null if no bot moves for this player.</summary>
    /// <param name="readyAt">Time at which a bot would have finished thinking.</param>
    DateTimeOffset? TimeOfMove(Member member, DateTimeOffset readyAt)
    {
        if (!member.IsPerson || member.Result is not null) return readyAt;
        if (member.LostAt is not { } lost || HasTeammate(member)) return null;
        return Later(readyAt, lost + Rules.ReconnectTime);
    }

    /// <summary>Whether the player has been without a connection for so long that the match goes on without him.</summary>
    bool IsAbsent(Member member) => member.LostAt + Rules.ReconnectTime <= Now;

    /// <summary>Whether somebody else can vote for the player's team. Only mass duels have teams.</summary>
    bool HasTeammate(Member member) => SeatOf(member)!.Members.Exists(mate => mate != member && !IsAbsent(mate));

    /// <summary>Schedules the next move of a bot, or of a bot that replaces an absent player, for the time in <see cref="Member.MovesAt"/>.</summary>
    void PlanMoveAt(Member member)
    {
        if (member.MovesAt is not { } time || time >= phaseEnd) return;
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

    bool NeedsBot(Member member) => !member.IsPerson || member.Result is not null || IsAbsent(member);

    /// <summary>
    /// Strength of the bot that moves for absent players. In ranked matches, it depends on the highest soldier level among the players.
    /// </summary>
    BotLevel StandInLevel => GameTypes.IsRanked(Plan.GameType)
        ? Rules.StrengthFor(Members.Where(member => member.IsPerson).Max(member => member.Player.Soldier))
        : Rules.StandIn;

    void MoveFor(Member member)
    {
        var level = member.Bot ?? StandInLevel;
        var value = Phase switch
        {
            "SELECTION" => Bot.Area(this, SeatOf(member)!, Available),
            "MCQANSWER" => Bot.Answer(Question!, Script.Bots ?? level, Random),
            _ => Bot.Guess(Question!, Script.Bots ?? level, Random),
        };
        if (Accept(member, value)) Announce(member);
    }

    static DateTimeOffset Earlier(DateTimeOffset first, DateTimeOffset second) => first < second ? first : second;
    static DateTimeOffset Later(DateTimeOffset first, DateTimeOffset second) => first > second ? first : second;
}
