using Vexillora.Server.Matches;

namespace Vexillora.Matches.Tests;

/// <summary>Plays many random matches to their end, in which players also disconnect, return and leave.</summary>
public class RandomMatchTests
{
    static readonly int[] Kinds = [31, 21, 11, 41, 12, 99, 34, 43];
    static readonly TimeSpan Longest = TimeSpan.FromMinutes(20);

    [Fact]
    public void Random_matches_end_with_consistent_results()
    {
        var broken = new List<string>();
        Parallel.For(0, 1000, new ParallelOptions { MaxDegreeOfParallelism = 4 }, seed =>
        {
            try
            {
                PlayOne(seed);
            }
            catch (Exception error)
            {
                lock (broken) broken.Add($"seed {seed}, game type {Kinds[seed % Kinds.Length]}: {error.Message}");
            }
        });
        Assert.True(broken.Count == 0, $"{broken.Count} broke, such as: {string.Join('\n', broken.Take(5))}");
    }

    static void PlayOne(int seed)
    {
        var simulator = new MatchSimulator(seed);
        var gameType = Kinds[seed % Kinds.Length];
        var people = Enumerable.Range(2001, 1 + seed / Kinds.Length % (gameType / 10 is 4 ? 2 : 3)).Select(id => new Guest(simulator, id)).ToList();
        var whims = new Random(seed);
        var referees = people.ToDictionary(guest => guest.Id, guest => new StateChecker(guest));
        simulator.OnSent = (id, message) =>
        {
            if (message["type"]!.ToString() != "game") return;
            referees[id].CheckState(isReturn: message.ContainsKey("mapurl"));
            var guest = people.Find(guest => guest.Id == id)!;
            // Most players answer. Some miss their move, lose their connection for a while, or leave.
            if (whims.Next(40) == 0) simulator.Host.Disconnect(id);
            else if (whims.Next(500) == 0) guest.SendAction("leave");
            else if (whims.Next(10) > 0) guest.MakeMove(whims.Next(10) < 6, whims.Next(2000), areas => areas[whims.Next(areas.Count)]);
        };
        simulator.Host.Open(new MatchPlan(gameType) { People = [.. people.Select(guest => guest.Id)], HasHumanLord = gameType / 10 == 1 && people.Count == 3 });
        var end = simulator.Clock.GetUtcNow() + Longest;
        while (simulator.Host.Due is { } due)
        {
            if (due > end) Assert.Fail($"It lasts too long; the last picture: {people[0].MatchState}");
            simulator.Step();
            foreach (var guest in people.Where(_ => whims.Next(10) == 0)) simulator.Host.Connect(guest.Id);
        }
        Assert.True(simulator.Faults.Count == 0, simulator.Faults.FirstOrDefault());
        Assert.Equal(people.Count, simulator.Results.Count);
        foreach (var guest in people) Assert.Equal(0, simulator.Host.MatchOf(guest.Id));
    }

    /// <summary>Checks after each message that a client's state of the match is consistent.</summary>
    sealed class StateChecker(Guest guest)
    {
        static readonly string[] States = ["START", "BASES", "AREAS", "REST", "WAR", "DRAW", "END"];
        (string State, string Phase, int[] Owners) last = ("START", "", []);

        public void CheckState(bool isReturn)
        {
            int[] seats = [.. Enumerable.Range(1, 3).Where(seat => (int)guest.Game["p" + seat]!["userid"]! != 0)];
            var lands = Enumerable.Range(1, guest.Areas).Select(guest.GetArea).ToList();
            var phase = guest.Phase;

            Check(Array.IndexOf(States, guest.State) >= Array.IndexOf(States, last.State), $"{last.State} comes before {guest.State}");
            Check((int)guest.Game["duration"]! > 0, "a phase has no duration");
            Check(isReturn || !(last.Phase.EndsWith("EVALUATE") && phase.EndsWith("ANSWER")), "two questions follow each other without a breath");
            Check(!last.Owners.Index().Any(old => old.Item > 0 && lands[old.Index].Owner == 0), "land became free again");
            foreach (var seat in seats)
            {
                var held = guest.Points(seat) - lands.Where(land => land.Owner == seat).Sum(land => land.Value);
                Check(guest.Points(seat) == 0 || (held >= 0 && held % Rules.AttackRepelled == 0), $"the points of seat {seat} don't add up");
                Check(lands.Count(land => land.IsCastle && land.Owner == seat) <= 1, $"seat {seat} has two castles");
            }
            var acting = seats.Count(seat => (bool)guest.Game["p" + seat]!["action"]!);
            Check(phase == "SELECTION" ? acting <= 1 && guest.Available.Count > 0 : guest.Available.Count == 0, "somebody may choose out of turn");
            Check(phase is "SELECTION" or "MCQANSWER" or "GQANSWER" || acting == 0, $"somebody acts in {phase}");
            Check(phase.EndsWith("ANSWER") ? (int)guest.Question["good"]! == 0 : !phase.EndsWith("EVALUATE") || (int)guest.Question["good"]! > 0, "the good answer shows at the wrong time");
            if (guest.State == "END")
            {
                var places = seats.Select(seat => (int)guest.Game["p" + seat]!["place"]!).Order();
                var isEarly = (bool)guest.Game["result"]!["early_leave"]!;
                Check(isEarly || places.SequenceEqual(seats.Length == 2 ? [1, 2] : guest.Game["gamerule"]!.ToString() != "coop" ? [1, 2, 3] : places.Sum() == 4 ? [1, 1, 2] : [1, 2, 2]), "the places don't add up");
            }
            last = (guest.State, phase, [.. lands.Select(land => land.Owner)]);
        }

        void Check(bool condition, string otherwise)
        {
            if (!condition) Assert.Fail($"{otherwise} in {guest.Game}");
        }
    }
}
