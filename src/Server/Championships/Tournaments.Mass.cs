using Vexillora.Server.Matches;
using Vexillora.Server.Simulation;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Championships;

/// <summary>
/// Part of Tournaments: runs tournaments that are mass duels (matches of two teams). Some are open to anybody who has the code, others have teams
/// chosen at random.
/// </summary>
sealed partial class Tournaments
{
    const int TeamCount = 2, BotCount = 30;

    /// <summary>Opens a mass duel (a match of two teams) with a computer player as host, so that people can join it.</summary>
    void OpenMassDuel(Tournament tournament)
    {
        if (realm.Online.Count == 0) return;
        if (computerPlayers.All.FirstOrDefault(IsFree) is not { } host) return;
        (tournament.MassCode, tournament.Host) = (gateway.Open(new MassPlan(host.Id) { Robots = BotCount }).ToString(), host);
    }

    /// <summary>Ends an open mass duel (a match of two teams) if no person has joined it.</summary>
    void EndEmptyMass(Tournament tournament)
    {
        if (tournament.Host is not { } host || gateway.Find(host) is not { } match) return;
        if (match.People.All(member => ComputerPlayers.Is(member.UserId))) gateway.Act(host, "massgame_kill", 0);
    }

    /// <summary>Starts a mass duel (a match of two teams). People in the tournament are assigned to the teams at random, and bots fill them up.</summary>
    TournamentMatch StartMassDuel(Tournament tournament)
    {
        Player[] people = [.. tournament.People.Select(participant => participant.Player)];
        var robots = Math.Max(0, BotCount - people.Length);
        var code = gateway.Open(new MassPlan(people[0].Id) { Robots = robots, Source = tournament.Rules.Source, Script = tournament.Rules.Script });
        foreach (var player in people.Skip(1)) gateway.Join(player, code.ToString());
        foreach (var (index, player) in people.OrderBy(_ => random.Next()).Index()) gateway.Act(player, "massgame_join", 1 + index % TeamCount);
        gateway.Act(people[0], "massgame_start", 0);
        return new TournamentMatch(gateway.Find(people[0])!, [.. tournament.Participants]);
    }

    /// <summary>
    /// Records the points of all participants after a mass duel (a match of two teams). Computer players don't play in it; each of them gets the
    /// points of one of the teams.
    /// </summary>
    static void RecordMassResult(TournamentMatch game)
    {
        foreach (var (number, participant) in game.Players.Index())
        {
            var seat = game.Match.Seats.FirstOrDefault(seat => seat.Members.Exists(member => member.UserId == participant.Player.Id));
            if (!participant.IsPerson) seat ??= game.Match.Seats[number % TeamCount];
            participant.Rounds.Add(seat is null ? 0 : Rules.TournamentPoints(seat.Place, TeamCount));
            var self = seat?.Members.Find(member => member.UserId == participant.Player.Id);
            participant.MatchPoints += self is null ? 0 : self.Teamplayer + self.Mastermind + self.Sharpshooter;
        }
    }
}
