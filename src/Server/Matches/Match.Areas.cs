namespace Vexillora.Server.Matches;

/// <summary>
/// Part of Match: runs the first half of a match, in which castles are placed and the free land (areas that nobody owns yet) is distributed.
/// </summary>
public partial class Match
{
    async Task PlaceCastles()
    {
        var places = Random.Pick(Board.Map.Places.For(Seats.Count));
        if (Kind == Rules.Long && !Script.Skips("BASES"))
        {
            await ChooseCastles([.. places]);
            return;
        }
        var shuffled = Random.Shuffled(places);
        if (!Script.Skips("BASES")) await Enter("BASES");
        foreach (var seat in Seats) Board.Build(seat.Number, shuffled[seat.Number - 1]);
        if (!Script.Skips("BASES")) await Show("CHANGES", Rules.Durations.CastlesRise);
    }

    /// <summary>Lets the players choose the areas for their castles, one after the other. The last player gets the area that is left.</summary>
    async Task ChooseCastles(List<int> places)
    {
        var order = Random.Shuffled(Seats);
        await Enter("BASES", string.Concat(order.Select(seat => seat.Number)));
        foreach (var (turn, seat) in order.Index())
        {
            BeginTurn(turn + 1);
            await Show("TURNCHANGE", Rules.Durations.TurnChange);
            var place = places.Count > 1 ? await Choose(seat, places) : places[0];
            places.Remove(place);
            Board.Build(seat.Number, place);
            await Show("CHANGES", Rules.Durations.Changes);
        }
    }

    async Task DistributeLand()
    {
        if (Script.Skips("AREAS"))
        {
            for (var turn = 0; Board.Free.Count() > Script.FreeAreas; turn++)
            {
                var seat = Seats[turn % Seats.Count];
                Board.SetOwner(seat.Number, Bot.Land(this, seat, LandToPick(seat)), Rules.Taken);
            }
            return;
        }
        if (GameTypes.IsRanked(Plan.GameType) || Script.Gift is not null) Gift.Place(Script.Gift ?? Holidays.GiftOf(Began), Random);
        if (Kind == Rules.Coop) await DistributeInCoop();
        else if (Kind == Rules.Long) await DistributeByChoices();
        else await DistributeByGuesses();
    }

    /// <summary>Distributes the free land by estimation questions. The two players with the best guesses choose areas in turn, the best one first.</summary>
    async Task DistributeByGuesses()
    {
        await Enter("AREAS");
        var free = Board.Free.Count();
        IReadOnlyList<int> rounds = Seats.Count == 2 ? Rules.DuelPicks(free) : [.. Enumerable.Repeat(3, free / 3), .. Enumerable.Repeat(1, free % 3)];
        foreach (var (index, picks) in rounds.Index())
        {
            BeginRound(index + 1);
            await Show("ROUNDCHANGE", Rules.Durations.RoundChange);
            var best = await AskGuess(Seats);
            Seat[] pickers = [.. Enumerable.Range(0, picks).Select(pick => best[pick % 2])];
            Order += string.Concat(pickers.Select(seat => seat.Number));
            await ShowGuesses(best);
            foreach (var (turn, seat) in pickers.Index())
            {
                BeginTurn(turn + 1);
                await PickLand(seat, Rules.Taken);
            }
        }
    }

    /// <summary>
    /// Distributes the free land by multiple-choice questions. In each round, every player chooses an area, and gets it if he then answers correctly.
    /// </summary>
    async Task DistributeByChoices()
    {
        var first = Script.Skips("BASES") ? "123" : Order;
        var rounds = Board.Free.Count() / Seats.Count;
        await Enter("AREAS", string.Concat(Enumerable.Range(0, rounds).Select(round => Rotate(first, round))));
        for (var round = 0; round < rounds; round++)
        {
            BeginRound(round + 1);
            var chosen = new Dictionary<Seat, int>();
            foreach (var (turn, digit) in Order.Skip(round * Seats.Count).Take(Seats.Count).Index())
            {
                var seat = Seats[digit - '1'];
                Turn = turn + 1;
                await (turn == 0 ? Show("ROUNDCHANGE", Rules.Durations.RoundChange) : Show("TURNCHANGE", Rules.Durations.TurnChange));
                chosen[seat] = await Choose(seat, Board.PreferBordering(seat.Number, Board.Free.Except(chosen.Values)));
            }
            Turn = 0;
            await ShowMarker();
            foreach (var seat in await AskChoice(Seats)) Board.SetOwner(seat.Number, chosen[seat], Rules.Taken);
            await Show("CHANGES", Rules.Durations.Changes);
        }
    }

    /// <summary>
    /// Distributes the free land in coop, where two partners play against the dark lord. The partners win an area if one of them answers correctly;
    /// the dark lord gets the rest.
    /// </summary>
    async Task DistributeInCoop()
    {
        var rounds = Rules.CoopPicks(Board.Free.Count());
        await Enter("AREAS", string.Concat(Enumerable.Range(0, rounds).Select(round => round % 2 + 1)));
        for (var round = 0; round < rounds; round++)
        {
            BeginRound(round + 1);
            BeginTurn(1);
            await Show("ROUNDCHANGE", Rules.Durations.RoundChange);
            var seat = Seats[round % 2];
            var area = await Choose(seat, LandToPick(seat));
            await ShowMarker();
            var right = await AskChoice(Partners);
            Board.SetOwner(right.Count > 0 ? seat.Number : Lord.Number, area, Rules.Taken);
            await Show("CHANGES", Rules.Durations.Changes);
        }
        foreach (var area in Board.Free.ToList()) Board.SetOwner(Lord.Number, area, Rules.Taken);
    }

    /// <summary>Distributes the areas that are left in a long match, with one estimation question for each.</summary>
    async Task DistributeRest()
    {
        if (Kind != Rules.Long || Script.Skips("REST") || !Board.Free.Any()) return;
        await Enter("REST");
        for (var round = 1; Board.Free.Any(); round++)
        {
            BeginRound(round);
            var best = await AskGuess(Seats);
            Order += best[0].Number;
            await ShowGuesses(best);
            await PickLand(best[0], Rules.LastTaken);
        }
    }

    /// <summary>Lets a player choose a free area and gives it to him. The area is then worth the given points.</summary>
    async Task PickLand(Seat seat, int value)
    {
        var area = await Choose(seat, LandToPick(seat));
        await ShowVotes();
        // The discovery of the gift is shown longer.
        var duration = area == Gift.Area ? Rules.Durations.Changes : Rules.Durations.Picked;
        Board.SetOwner(seat.Number, area, value);
        await Show("CHANGES", duration);
    }

    IReadOnlyList<int> LandToPick(Seat seat) => Board.PreferBordering(seat.Number, Board.Free);

    /// <summary>Lets a player choose an area. If his time runs out, a bot chooses for him.</summary>
    async Task<int> Choose(Seat seat, IReadOnlyList<int> areas)
    {
        var chosen = await Select(seat, areas);
        if (chosen > 0) return chosen;
        seat.Selection = Bot.Area(this, seat, areas);
        return seat.Selection;
    }

    static string Rotate(string order, int offset) => order[(offset % order.Length)..] + order[..(offset % order.Length)];
}
