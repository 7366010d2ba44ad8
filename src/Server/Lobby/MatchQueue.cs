using System.Text.Json.Nodes;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Simulation;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Lobby;

/// <summary>
/// Starts matches. For a ranked match, players first wait for opponents; after a while, bots take the free seats if the player agrees or
/// doesn't answer.
/// </summary>
sealed class MatchQueue(Realm realm, MatchGateway gateway, ComputerPlayers computerPlayers) : ILogoutHandler, IDisposable
{
    /// <summary>Number of ranked matches that guests can try before they must register.</summary>
    const int RankedForGuests = 5;

    sealed record Waiting(Player Player, int GameType, ITimer Timer)
    {
        /// <summary>Whether the match starts with bots in the free seats when the player's waiting time is over.</summary>
        public bool MayFillUp { get; set; }
    }

    /// <summary>
    /// Maximum number of ranked matches that the same two players can have in one day, so that nobody collects points from a second account of
    /// his own.
    /// </summary>
    const int MaxMeetingsPerDay = 3;

    readonly List<Waiting> queue = [];

    /// <summary>By pair of player ids, the smaller one first: how many ranked matches the two have played together today.</summary>
    readonly Dictionary<(int, int), int> meetings = [];
    /// <summary>Day on which the matches in <see cref="meetings"/> were played (in days since 1970).</summary>
    long meetingDay;

    /// <summary>
    /// Puts the player into the queue for a ranked match, or starts a match of another type at once. Returns an error code, or "" on success.
    /// </summary>
    [Command("startgame")]
    public string Start(Call call)
    {
        var (player, gameType) = (call.Player, call.Request.Number("gametype"));
        var isDeveloper = call.Session.IsDeveloper;
        if (!GameTypes.Exists(gameType) || gameType == GameTypes.MassDuel) return "invalid_gametype";
        // Friendly matches start in rooms, and tournament matches in tournaments. Only developers can start them here, to try them alone.
        if (!isDeveloper && (GameTypes.IsFriendly(gameType) || GameTypes.IsTournament(gameType))) return "invalid_gametype";
        if (gateway.IsPlaying(player))
        {
            gateway.ShowMatch(player); // it has begun before this click arrived
            return "";
        }
        if (!GameTypes.IsRanked(gameType) || (isDeveloper && call.Request.Text("state") != ""))
        {
            Remove(player);
            var plan = new MatchPlan(gameType)
            {
                People = [player.Id],
                Map = MapFor(gameType, call.Request.Text("mapid"), [player]),
                Seat = call.Request.Number("index"),
                Script = isDeveloper ? call.Request.Text("state") : "",
            };
            gateway.Open(plan);
            return "";
        }
        if (Refusal(call) is not "" and var error) return error;
        var waitsOn = Has(player);
        Remove(player);
        Join(player, gameType, isAlone: !waitsOn && realm.Online.Count == 1);
        return "";
    }

    /// <summary>Returns the error code that tells why the player can't start a ranked match; "" if he can.</summary>
    static string Refusal(Call call)
    {
        var player = call.Player;
        if (player.Today.Offer is not null) return "daily_season_offer";
        var rankedMatches = player.Matches.Where(count => count.Key.StartsWith("ranked")).Sum(count => count.Value);
        if (call.Account.IsGuest && rankedMatches >= RankedForGuests) return "wolforder_required";
        return player.Today.Kinds.Values.Sum(day => day.Matches) >= DailyRules.MaxMatches ? "ranked_game_limit_reached" : "";
    }

    /// <summary>
    /// Lets a player wait for opponents. If "isAlone" is true, nobody else is online, so he is asked at once whether to play with bots.
    /// </summary>
    void Join(Player player, int gameType, bool isAlone)
    {
        Waiting waiting = null!;
        waiting = new Waiting(player, gameType, realm.CreateTimer(() => OnWaitingTimeOver(waiting)));
        waiting.Timer.Change(TimeSpan.FromSeconds(Rules.WaitForPeople), Timeout.InfiniteTimeSpan);
        queue.Add(waiting);
        var group = GroupOf(waiting);
        if (group.Count == PlayersNeeded(gameType)) Begin(group);
        else if (isAlone) OfferBots(waiting);
        else SendWaitingTime(waiting, Rules.WaitForPeople);
    }

    void OnWaitingTimeOver(Waiting waiting)
    {
        if (!queue.Contains(waiting)) return;
        // Players who have gone or cancelled are no longer in the queue, so this one still wants to play.
        if (waiting.MayFillUp) Begin(GroupOf(waiting));
        else OfferBots(waiting);
    }

    void OfferBots(Waiting waiting)
    {
        waiting.MayFillUp = true;
        waiting.Timer.Change(TimeSpan.FromSeconds(Rules.WaitForChoice), Timeout.InfiniteTimeSpan);
        SendWaitingTime(waiting, Rules.WaitForChoice);
    }

    /// <summary>Ends the player's wait for opponents, and starts his match with bots in the free seats.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("startrobot")]
    public string FillUp(Call call)
    {
        if (queue.Find(waiting => waiting.Player == call.Player) is not { } mine) return "not_waiting";
        Begin(GroupOf(mine));
        return "";
    }

    [Command("cancelwait")]
    public string Cancel(Call call)
    {
        Remove(call.Player);
        return "";
    }

    public bool Has(Player player) => queue.Exists(waiting => waiting.Player == player);

    public void OnLogout(Player player) => Remove(player);

    public void Remove(Player player)
    {
        foreach (var waiting in queue.Where(waiting => waiting.Player == player).ToArray())
        {
            waiting.Timer.Dispose();
            queue.Remove(waiting);
        }
    }

    void Begin(List<Waiting> group)
    {
        var gameType = group[0].GameType;
        Player[] people = [.. group.Select(waiting => waiting.Player)];
        foreach (var player in people) Remove(player);
        foreach (var (i, player) in people.Index())
        {
            foreach (var other in people.Skip(i + 1)) meetings[Pair(player, other)] = CountMeetings(player, other) + 1;
        }
        var computerPartners = computerPlayers.PartnersFor(people[0]).Take(PlayersNeeded(gameType) - people.Length);
        gateway.Open(new MatchPlan(gameType)
        {
            People = [.. people.Concat(computerPartners).Select(player => player.Id)],
            Map = MapFor(gameType, "", people),
        });
    }

    /// <summary>Returns the player himself, then suitable opponents from the queue, starting with those who have waited longest.</summary>
    List<Waiting> GroupOf(Waiting newcomer)
    {
        List<Waiting> group = [newcomer];
        foreach (var other in queue)
        {
            if (group.Count == PlayersNeeded(newcomer.GameType)) break;
            if (other.GameType == newcomer.GameType && group.TrueForAll(member => member != other && CanPlayTogether(member.Player, other.Player))) group.Add(other);
        }
        return group;
    }

    static (int, int) Pair(Player first, Player second) => (Math.Min(first.Id, second.Id), Math.Max(first.Id, second.Id));

    int CountMeetings(Player first, Player second)
    {
        if (meetingDay != realm.Calendar.Today) meetings.Clear();
        meetingDay = realm.Calendar.Today;
        return meetings.GetValueOrDefault(Pair(first, second));
    }

    bool CanPlayTogether(Player first, Player second)
    {
        if (CountMeetings(first, second) >= MaxMeetingsPerDay) return false;
        var needsOwnLanguage = first.Has(PlayerFlags.OwnLanguageOnly) || second.Has(PlayerFlags.OwnLanguageOnly);
        return first.Language == second.Language || !needsOwnLanguage;
    }

    /// <summary>Number of players who are needed for a match. In coop matches it is two, because a bot plays their opponent.</summary>
    static int PlayersNeeded(int gameType)
    {
        var kind = Rules.KindOf(gameType);
        return kind == Rules.Coop ? 2 : kind.Seats;
    }

    /// <summary>Returns the id of the map for a match, such as "WD" for the world, or "" for a random map.</summary>
    /// <param name="wantedMap">
    /// Id of the map that the player has chosen; empty if the map depends on the game type and the players' languages.
    /// </param>
    static string MapFor(int gameType, string wantedMap, IReadOnlyList<Player> people)
    {
        if (wantedMap != "") return wantedMap;
        var kind = Rules.KindOf(gameType);
        if (kind == Rules.Coop) return "FANTASY";
        if (kind == Rules.Duel && !people.Any(player => player.Has(PlayerFlags.OwnLanguageOnly))) return "";
        return people.All(player => player.Language == people[0].Language) ? Languages.Maps[people[0].Language] : "WD";
    }

    void SendWaitingTime(Waiting waiting, int seconds) => realm.Send(waiting.Player, new Message(new JsonObject
    {
        ["type"] = "info",
        ["info"] = "gamewait",
        ["gametype"] = waiting.GameType,
        ["seconds"] = seconds,
        ["robot"] = waiting.MayFillUp,
        ["fake"] = false,
        ["error"] = "",
    }));

    public void Dispose()
    {
        foreach (var waiting in queue) waiting.Timer.Dispose();
    }
}
