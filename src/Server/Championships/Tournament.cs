using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Vexillora.Server.Questions;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Championships;

/// <summary>Settings of a tournament, which are fixed before it begins.</summary>
sealed record TournamentRules(int GameType)
{
    /// <summary>
    /// Kind of tournament, as clients know it: "public", "code" (created by a player) or "mass" (a match of two teams that players join
    /// with a code).
    /// </summary>
    public string Kind { get; init; } = "public";

    /// <summary>Name that players see. If it begins with "lang:", the rest is the key of a text that clients translate.</summary>
    public string Name { get; init; } = "";
    public int Rounds { get; init; } = 3;
    public int MinPlayers { get; init; } = 12;
    public int MaxPlayers { get; init; } = 24;

    /// <summary>Topics of the questions, as bits.</summary>
    public int Topics { get; init; } = QuestionStore.EveryTopic;

    /// <summary>Id of the question list (about one subject, such as the sea) from which questions are taken; 0 for none.</summary>
    public int List { get; init; }
    public QuestionSource Source { get; init; } = new();

    /// <summary>Gold that players pay to take part. VIPs (paying players) take part for free.</summary>
    public int Fee { get; init; }

    /// <summary>Season points that a player must once have reached to take part.</summary>
    public int MinPoints { get; init; }

    /// <summary>Whether only registered players can take part, not guests.</summary>
    public bool NeedsAccount { get; init; }

    /// <summary>Whether only members of the Dragon Order (paying players) can take part.</summary>
    public bool NeedsVip { get; init; }

    /// <summary>Rewards for the first four places, such as "gold:5000".</summary>
    public string[] Prizes { get; init; } = [];

    /// <summary>Seconds between two rounds.</summary>
    public int Break { get; init; } = 45;

    /// <summary>
    /// Words that force rare events in the tournament's matches for tests, such as "WAR/TOWERS". All are listed in Matches/RULES.md.
    /// </summary>
    public string Script { get; init; } = "";

    /// <summary>Whether the tournament is in the list of upcoming tournaments that all players see.</summary>
    public bool IsListed { get; init; }

    public bool IsMassDuel => GameType == GameTypes.MassDuel;
}

/// <summary>A tournament with its players, its state and the matches of its current round.</summary>
/// <param name="open">When the registration begins (Unix time in seconds).</param>
/// <param name="start">When the registration ends (Unix time in seconds).</param>
sealed class Tournament(int id, TournamentRules rules, long open, long start)
{
    public int Id => id;
    public TournamentRules Rules => rules;

    /// <summary>
    /// Current state: "wait" (not open yet), "open" (for registration), "start" (before a round), "game" (during a round) or "end" (results are
    /// shown).
    /// </summary>
    public string State { get; set; } = "wait";

    /// <summary>When the registration begins (Unix time in seconds).</summary>
    public long OpensAt => open;

    /// <summary>When the registration ends (Unix time in seconds). The first round begins a few seconds later.</summary>
    public long StartsAt { get; set; } = start;

    /// <summary>When <see cref="State"/> is expected to change next (Unix time in seconds).</summary>
    public long NextStateAt { get; set; } = start;

    /// <summary>Number of rounds that have begun.</summary>
    public int RoundsBegun { get; set; }

    /// <summary>Code with which friends join a tournament that a player has created; empty for others.</summary>
    public string Code { get; init; } = "";

    /// <summary>Player who has created the tournament; null for a scheduled tournament.</summary>
    public Player? Owner { get; init; }

    /// <summary>
    /// Three-digit code with which players join the tournament if it is an open mass duel (a single match of two teams); otherwise empty.
    /// </summary>
    public string MassCode { get; set; } = "";

    /// <summary>Computer player who hosts the tournament if it is an open mass duel (a single match of two teams); otherwise null.</summary>
    public Player? Host { get; set; }
    public List<Participant> Participants { get; } = [];
    public List<TournamentMatch> Matches { get; set; } = [];

    /// <summary>Chat messages of the players.</summary>
    public List<JsonObject> Messages { get; } = [];

    public IEnumerable<Participant> People => Participants.Where(participant => participant is { IsPerson: true, HasLeft: false });
    public Participant? Find(Player player) => Participants.Find(participant => participant.Player == player && !participant.HasLeft);

    /// <summary>Sorts the players by tournament points, then by the points that they won in their matches.</summary>
    public void Sort()
    {
        var order = Participants.OrderByDescending(participant => participant.Points).ThenByDescending(participant => participant.MatchPoints).ToList();
        Participants.Clear();
        Participants.AddRange(order);
    }

    /// <summary>
    /// Groups the players into matches for the next round. Players with similar results meet, preferably those who haven't met in this
    /// tournament yet.
    /// </summary>
    public IEnumerable<List<Participant>> CreateGroups()
    {
        var matchSize = rules.GameType / 10 is 2 or 3 ? 3 : 2; // a coop match has two players, because the dark lord takes the third seat
        var unassigned = Participants.ToList();
        while (unassigned.Count > 0)
        {
            List<Participant> group = [unassigned[0]];
            unassigned.RemoveAt(0);
            while (group.Count < matchSize && unassigned.Count > 0)
            {
                var next = unassigned.Find(participant => group.TrueForAll(other => !other.Met.Contains(participant.Player.Id))) ?? unassigned[0];
                unassigned.Remove(next);
                group.Add(next);
            }
            foreach (var participant in group) participant.Met.UnionWith(group.Where(other => other != participant).Select(other => other.Player.Id));
            yield return group;
        }
    }
}

/// <summary>A player in a tournament.</summary>
sealed class Participant(Player player, bool isPerson)
{
    public Player Player => player;
    public bool IsPerson => isPerson;

    /// <summary>For each round: tournament points that the player got for his place in the match.</summary>
    public List<int> Rounds { get; } = [];
    public int Points => Rounds.Sum();

    /// <summary>Sum of the player's stars from all matches of the tournament. Each match brings from -1 (he lost his castle or left early) to 2.</summary>
    public int Stars { get; set; }

    /// <summary>Sum of the points that the player reached in his matches of the tournament.</summary>
    public int MatchPoints { get; set; }

    /// <summary>Ids of the players whom this one has already met in the tournament.</summary>
    public HashSet<int> Met { get; } = [];

    /// <summary>Whether the player was online at any time in the current round.</summary>
    public bool WasOnline { get; set; } = true;
    public bool HasSeenPrize { get; set; }

    /// <summary>Whether the player has left after the tournament's end. His place is kept, so that nobody moves up, but he can join another tournament.</summary>
    public bool HasLeft { get; set; }
}

/// <summary>A match of a tournament's current round.</summary>
sealed class TournamentMatch(Match match, IReadOnlyList<Participant> players)
{
    public Match Match => match;
    public IReadOnlyList<Participant> Players => players;

    /// <summary>Whether the match's result has been added to the players' tournament points.</summary>
    public bool IsRecorded { get; set; }

    public bool IsOver => match.IsOver || match.State == "END";
}
