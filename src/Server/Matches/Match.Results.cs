namespace Vexillora.Server.Matches;

/// <summary>Part of Match: determines the places and results at the end of a match.</summary>
public partial class Match
{
    /// <summary>Result of a player who leaves the match early. It brings him no points, and -2 instead of stars.</summary>
    MatchResult EarlyLeave => new(Plan.GameType, Id, Place: 0, SeasonPoints: 0, DailyScore: -2, EarlyLeave: true, [0, 0, 0, 0, 0], Gift: false);

    async Task ShowResults()
    {
        foreach (var (seat, place) in Places()) seat.Place = place;
        if (Kind != Rules.MassDuel)
        {
            foreach (var person in People.Where(person => person.Result is null).ToList()) Finish(person, ResultOf(SeatOf(person)!));
        }
        State = "END";
        (Order, Turn) = ("", 0);
        await Await("RESULTS", Rules.Durations.Results, People);
        Close();
    }

    /// <summary>Completes a player's result and adds it to his account. This must happen before the results page opens, which reads the account.</summary>
    void Finish(Member member, MatchResult result)
    {
        member.Result = result; // needed for the table, which marks players who left early
        var seat = SeatOf(member);
        member.Result = result with
        {
            CastlesTaken = seat?.CastlesTaken ?? 0,
            AttacksRepelled = seat?.AttacksRepelled ?? 0,
            Towers = seat is null ? 0 : Board.CastleOf(seat.Number)?.Towers ?? 0,
            IsLastRound = State != "AREAS" && Round >= Kind.WarRounds,
            Answers = member.Answers,
            Began = Began,
            Map = Board.Map.Id,
            Table = [.. Seats.Select(StandingOf)],
        };
        Services.Finish(member.UserId, member.Result);
    }

    /// <summary>Returns everybody's current place. Players whose castle has fallen come last; a tie-break question settles equal points.</summary>
    public IReadOnlyDictionary<Seat, int> Places()
    {
        if (Kind == Rules.Coop) return Seats.ToDictionary(seat => seat, seat => HasLostCoop(seat) ? 2 : 1);
        return Seats
            .OrderBy(IsOut).ThenByDescending(seat => seat.FallPosition)
            .ThenByDescending(Points).ThenBy(seat => tieOrder.Contains(seat) ? tieOrder.ToList().IndexOf(seat) : 0)
            .Index().ToDictionary(entry => entry.Item, entry => entry.Index + 1);
    }

    /// <summary>
    /// Whether the partners in a coop match win: the dark lord's castle has fallen, or no castle has and they have at least as many points as he.
    /// </summary>
    bool PartnersWin => castlesFallen > 0 ? Lord.FallPosition > 0 : Partners.Sum(Points) >= Points(Lord);

    /// <summary>Whether the player has lost a coop match, in which two partners fight against the dark lord.</summary>
    bool HasLostCoop(Seat seat) => IsLord(seat) == PartnersWin;

    MatchResult ResultOf(Seat seat)
    {
        var place = Places()[seat];
        double[] gauges =
        [
            PlaceGauge(place),
            Math.Min(100, 4 * seat.Holder.Player.Soldier),
            Percent(seat.ChoicesRight, seat.ChoicesAsked),
            ShareGauge(seat),
            AccuracyGauge(seat),
        ];
        var points = SeasonPoints(seat, place, gauges);
        return new MatchResult(Plan.GameType, Id, place, points, DailyScore(seat, place), EarlyLeave: false, gauges, Gift: Gift.Finder == seat.Number);
    }

    public Standing StandingOf(Seat seat)
    {
        var player = seat.Holder.Player;
        var hasLeftEarly = seat.Holder.Result is { EarlyLeave: true };
        var score = hasLeftEarly ? -1 : DailyScore(seat, Places()[seat]);
        return new Standing(player.UserId, player.Name, player.Soldier, player.LangId, Points(seat), score);
    }

    /// <summary>
    /// Returns the percentage for a player's place that is used to calculate his season points: 100 for the winner, 50 for the second of three,
    /// otherwise 0.
    /// </summary>
    double PlaceGauge(int place) => place switch
    {
        1 => 100,
        2 when Seats.Count == 3 && Kind != Rules.Coop => 50,
        _ => 0,
    };

    /// <summary>Returns the percentage of all points in the match that the player has, in coop together with his partner.</summary>
    double ShareGauge(Seat seat)
    {
        var all = Seats.Sum(Points);
        return Percent(Kind == Rules.Coop && !IsLord(seat) ? Partners.Sum(Points) : Points(seat), all);
    }

    /// <summary>
    /// Average accuracy of the player's guesses, in percent. In coop matches, which have no estimation questions, it is the percentage of attacks
    /// that the partners have repelled.
    /// </summary>
    double AccuracyGauge(Seat seat)
    {
        if (Kind == Rules.Coop) return Percent(LordAttacks - LordWins, LordAttacks);
        return seat.GuessesAsked == 0 ? 0 : Math.Round((double)seat.AccuracySum / seat.GuessesAsked, 1);
    }

    static double Percent(int part, int whole) => whole == 0 ? 0 : Math.Round(100.0 * part / whole, 1);

    /// <summary>
    /// Returns the player's stars for the match (0 to 2), or -1 if he has lost because his own castle fell, or his partner's in a coop match.
    /// </summary>
    int DailyScore(Seat seat, int place)
    {
        if (Kind == Rules.Coop)
        {
            var hasCastleFallen = castlesFallen > 0;
            if (HasLostCoop(seat)) return hasCastleFallen ? -1 : 0;
            return hasCastleFallen ? 2 : 1;
        }
        if (seat.FallPosition > 0) return -1;
        return place switch
        {
            1 => 2,
            2 when Seats.Count == 3 => 1,
            _ => 0,
        };
    }

    /// <summary>Calculates the season points that the match brings a player.</summary>
    /// <param name="gauges">Five values from 0 to 100, such as the percentage of right answers; see <see cref="Rules.GaugeWeights"/>.</param>
    int SeasonPoints(Seat seat, int place, double[] gauges)
    {
        if (GameTypes.IsTournament(Plan.GameType)) return Rules.TournamentPoints(place, Kind.Seats);
        var isFriendly = GameTypes.IsFriendly(Plan.GameType);
        var counts = isFriendly || GameTypes.IsRanked(Plan.GameType);
        if (!counts || Plan.Source.IsOwn) return 0;
        var points = gauges.Zip(Rules.GaugeWeights).Sum(pair => pair.First * pair.Second);
        if (isFriendly) points /= 2;
        return (int)Math.Round(points) + seat.Holder.Player.SeasonBonus;
    }
}
