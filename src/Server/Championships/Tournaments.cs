using System.Text.Json.Nodes;
using Vexillora.Server.Chat;
using Vexillora.Server.Lobby;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Questions;
using Vexillora.Server.Rewards;
using Vexillora.Server.Simulation;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Championships;

/// <summary>
/// All tournaments: scheduled ones and those created by players. Their states are updated each second, but only while somebody is online or takes
/// part.
/// </summary>
sealed partial class Tournaments : ILoginHandler, ILogoutHandler, IDisposable
{
    /// <summary><see cref="Reward.Kind"/> of tournament prizes.</summary>
    const string PrizeKind = "TOURNAMENT";

    /// <summary>Reason, as sent to clients, why a tournament has ended for a player: he was offline during a round.</summary>
    const string Away = "away";

    /// <summary>Reason, as sent to clients, why a tournament has ended for a player: it was cancelled.</summary>
    const string CalledOff = "called_off";

    /// <summary>Seconds between the end of the registration and the first round.</summary>
    const int DrawSeconds = 15;

    /// <summary>Seconds for which a tournament's results stay visible.</summary>
    const int ResultSeconds = 120;

    /// <summary>Additional seconds for which the results stay visible to players who haven't taken their prize yet.</summary>
    const int ExtraPrizeSeconds = 600;

    /// <summary>Minimum number of seconds between two messages to a player about his tournament's running matches or new computer players.</summary>
    const int MessageInterval = 5;

    /// <summary>Seconds at the beginning and end of the registration without new computer players. In between, they register one after another.</summary>
    const int ComputerPlayersAfter = 20;

    /// <summary>Number of places that are kept free for people until the start.</summary>
    const int PlacesForPeople = 6;

    const int MaxMessages = 100;

    static readonly TimeSpan Second = TimeSpan.FromSeconds(1);

    readonly Realm realm;
    readonly MatchGateway gateway;
    readonly MatchQueue matchQueue;
    readonly RewardQueue rewards;
    readonly ComputerPlayers computerPlayers;
    readonly FriendlyRooms rooms;
    readonly QuestionChoice questions;
    readonly QuestionLists questionLists;
    readonly QuestionDifficulty questionDifficulty;

    /// <summary>Numbers the messages in the tournaments' chats.</summary>
    readonly MessageNumbers numbers;

    readonly ITimer timer;
    readonly Random random;

    readonly List<Tournament> all = [];

    /// <summary>By player id: message about a tournament that ended for him while he was offline. Sent at his next login.</summary>
    readonly Dictionary<int, JsonObject> missed = [];

    /// <summary>By player id: text of the latest message that he got about his tournament, and when it was sent.</summary>
    readonly Dictionary<int, (string Text, long At)> lastSent = [];

    /// <summary>Id of the latest tournament that a player or a test has created. Scheduled tournaments have much higher ids.</summary>
    int lastCreatedId;

    public Tournaments(
        Realm realm, MatchGateway gateway, MatchQueue matchQueue, RewardQueue rewards, ComputerPlayers computerPlayers, FriendlyRooms rooms,
        QuestionChoice questions, QuestionLists questionLists, QuestionDifficulty questionDifficulty, MessageNumbers numbers)
    {
        this.realm = realm;
        this.gateway = gateway;
        this.matchQueue = matchQueue;
        this.rewards = rewards;
        this.computerPlayers = computerPlayers;
        this.rooms = rooms;
        this.questions = questions;
        this.questionLists = questionLists;
        this.questionDifficulty = questionDifficulty;
        this.numbers = numbers;
        random = realm.Options.Seed is { } seed ? new Random(seed) : new Random();
        timer = realm.CreateTimer(Update);
    }

    /// <summary>Current date of the server's clock (Unix time in seconds).</summary>
    long Now => realm.Calendar.Now;

    /// <summary>Returns the tournament in which a player takes part; null for none.</summary>
    public Tournament? TournamentOf(Player player) => all.Find(tournament => tournament.Find(player) is not null);

    /// <summary>
    /// Whether a player is in a tournament that isn't over. He can't join other matches then, because the next round may begin at any moment.
    /// </summary>
    public bool IsInTournament(Player player) => TournamentOf(player) is { State: not "end" };

    public void OnLogin(Call call)
    {
        var player = call.Player;
        UpdateSchedule();
        call.SendAfterReply(player, List(player));
        if (TournamentOf(player) is { } mine)
        {
            mine.Find(player)!.WasOnline = true;
            call.SendAfterReply(player, new Message(View(mine, player)));
        }
        else if (missed.Remove(player.Id, out var news)) call.SendAfterReply(player, new Message(news));
        else if (player.InTournament)
        {
            // The server was closed during his tournament, so he gets back what he paid for it.
            if (player.OwnsTournament) player.Set(PlayerFlags.OwnTournamentUsed, false);
            call.SendAfterReply(player, new Message(new JsonObject { ["type"] = "tournament", ["state"] = "close", ["reason"] = CalledOff }));
            call.RunAfterwards(() =>
            {
                ReleasePlayer(player, player.TournamentFee);
                realm.RollOverAndSendMyData(player);
            });
        }
        timer.Change(Second, Timeout.InfiniteTimeSpan);
    }

    public void OnLogout(Player player) => lastSent.Remove(player.Id);

    void Update()
    {
        if (realm.Online.Count == 0 && !all.Exists(tournament => tournament.People.Any())) return;
        timer.Change(Second, Timeout.InfiniteTimeSpan);
        var hasNews = UpdateSchedule();
        foreach (var tournament in all.ToArray())
        {
            var before = tournament.State;
            foreach (var participant in tournament.People) participant.WasOnline |= IsOnline(participant.Player);
            Advance(tournament);
            if (tournament.State != before) SendState(tournament);
            else if (tournament.State == "game") SendState(tournament, MessageInterval);
            hasNews |= tournament.State != before || !all.Contains(tournament);
        }
        if (hasNews) SendListToAll();
    }

    /// <summary>Adds upcoming tournaments and removes those that should have begun but have no players. Returns whether the list has changed.</summary>
    bool UpdateSchedule()
    {
        var past = all.Where(tournament => tournament.State is "wait" or "open" && Now >= tournament.StartsAt && !tournament.People.Any()).ToArray();
        foreach (var tournament in past) Discard(tournament);
        var missing = Timetable.NextNumbers(Now).Where(number => !all.Exists(tournament => tournament.Id == number)).ToArray();
        all.AddRange(missing.Select(Timetable.Create));
        // After the clock was set back, removes tournaments that are too far ahead. They are added again in time.
        var latestStart = Now + (Timetable.ShownAtOnce + 1) * Timetable.Interval;
        var tooEarly = all.RemoveAll(tournament => tournament.Rules.IsListed && tournament.State == "wait" && tournament.StartsAt > latestStart);
        return tooEarly + missing.Length + past.Length > 0;
    }

    bool IsOnline(Player player) => realm.SessionOf(player) is not null;

    /// <summary>Does what is due in a tournament's current state, such as starting the next round.</summary>
    void Advance(Tournament tournament)
    {
        switch (tournament.State)
        {
            case "wait" when Now >= tournament.OpensAt:
                tournament.State = "open";
                if (tournament.Rules.Kind == "mass") OpenMassDuel(tournament);
                break;
            case "open" when Now >= tournament.StartsAt:
                Begin(tournament);
                break;
            case "open" when tournament.Rules.Kind != "mass" && tournament.People.Any():
                RegisterComputerPlayers(tournament);
                break;
            case "start" when Now >= tournament.NextStateAt:
                StartRound(tournament);
                break;
            case "game":
                UpdateRound(tournament);
                break;
            case "end":
                ShowPrizes(tournament);
                break;
        }
    }

    /// <summary>Registers computer players one after another while people can still join.</summary>
    void RegisterComputerPlayers(Tournament tournament)
    {
        if (tournament.Owner is not null) return; // friends stay among themselves until the start
        var duration = Math.Max(1, tournament.StartsAt - tournament.OpensAt - 2 * ComputerPlayersAfter);
        var fraction = Math.Clamp((Now - tournament.OpensAt - ComputerPlayersAfter) / (double)duration, 0, 1);
        var wanted = (int)((tournament.Rules.MaxPlayers - PlacesForPeople) * fraction);
        FillUp(tournament, wanted + tournament.People.Count());
    }

    /// <summary>Adds computer players who aren't busy to a tournament, until it has the given number of participants.</summary>
    void FillUp(Tournament tournament, int count)
    {
        if (!realm.Options.ComputerPlayersAct || tournament.Participants.Count >= count) return;
        var before = tournament.Participants.Count;
        var person = tournament.People.First().Player;
        var others = computerPlayers.All.Where(player => IsFree(player) && player.Id % 7 == tournament.Id % 7);
        var free = computerPlayers.PartnersFor(person).Concat(others).Where(player => TournamentOf(player) is null).Distinct();
        var missing = Math.Min(count, tournament.Rules.MaxPlayers) - before;
        foreach (var player in free.Take(missing).ToArray()) tournament.Participants.Add(new Participant(player, isPerson: false));
        if (tournament.Participants.Count > before) SendState(tournament, MessageInterval);
    }

    bool IsFree(Player player) => IsOnline(player) && gateway.MatchOf(player) == 0 && rooms.RoomOf(player) is null && !IsInTournament(player);

    /// <summary>Ends the registration and fills the tournament up with computer players, or removes the tournament if no person has joined.</summary>
    void Begin(Tournament tournament)
    {
        if (!tournament.People.Any())
        {
            Discard(tournament);
            return;
        }
        var minPlayers = tournament.Owner is null ? tournament.Rules.MaxPlayers : tournament.Rules.MaxPlayers / 2;
        FillUp(tournament, minPlayers);
        if (tournament.Owner is { } owner && !owner.Has(PlayerFlags.Streamer))
        {
            owner.Set(PlayerFlags.OwnTournamentUsed, true);
            SaveAndSend(owner);
        }
        (tournament.State, tournament.NextStateAt) = ("start", Now + Math.Min(DrawSeconds, tournament.Rules.Break));
    }

    /// <summary>Removes a tournament without human players.</summary>
    void Discard(Tournament tournament)
    {
        // An open mass duel can be joined without registration. If people have joined it, it continues.
        EndEmptyMass(tournament);
        all.Remove(tournament);
    }

    /// <summary>Starts the next round. Players who are offline take part, too; computer players stand in for them.</summary>
    void StartRound(Tournament tournament)
    {
        if (!tournament.People.Any())
        {
            all.Remove(tournament);
            return;
        }
        (tournament.State, tournament.RoundsBegun) = ("game", tournament.RoundsBegun + 1);
        var usualSeconds = (tournament.Rules.GameType / 10) switch { 2 => 900, 1 => 600, _ => 480 };
        tournament.NextStateAt = Now + usualSeconds;
        foreach (var participant in tournament.Participants) participant.WasOnline = IsOnline(participant.Player);
        foreach (var participant in tournament.People) matchQueue.Remove(participant.Player);
        SendState(tournament); // clients must know the state before the match opens
        tournament.Matches = tournament.Rules.IsMassDuel
            ? [StartMassDuel(tournament)]
            : [.. tournament.CreateGroups().Select(group => new TournamentMatch(gateway.Open(PlanFor(tournament, group)), group))];
        // Computer players take the places of those who are offline.
        foreach (var participant in tournament.People.Where(participant => !IsOnline(participant.Player))) gateway.OnLogout(participant.Player);
    }

    MatchPlan PlanFor(Tournament tournament, List<Participant> group) => new(tournament.Rules.GameType)
    {
        People = [.. group.Select(participant => participant.Player.Id)],
        Map = MapFor(tournament.Rules.GameType, group),
        Source = tournament.Rules.List == 0 ? tournament.Rules.Source : new QuestionSource { Groups = [(questionLists.Of(tournament.Rules.List), 100)] },
        Script = tournament.Rules.Script,
    };

    static string MapFor(int gameType, List<Participant> group)
    {
        var person = group.Find(participant => participant.IsPerson) ?? group[0];
        return (gameType / 10) switch
        {
            1 => "FANTASY",
            4 => "",
            _ => Languages.Maps[person.Player.Language],
        };
    }

    /// <summary>Records the matches that are over. After the last one, ends the round, or the tournament.</summary>
    void UpdateRound(Tournament tournament)
    {
        foreach (var game in tournament.Matches.Where(game => !game.IsRecorded && game.IsOver))
        {
            RecordResult(tournament, game);
            tournament.Sort(); // so that everybody sees the new order
        }
        if (tournament.Matches.Exists(game => !game.IsRecorded)) return;
        // Players who were offline during a whole round are out. After the last of several rounds they stay, with the points that they have.
        var isLast = tournament.RoundsBegun >= tournament.Rules.Rounds;
        if (!isLast || tournament.RoundsBegun == 1)
        {
            foreach (var away in tournament.People.Where(participant => !participant.WasOnline).ToArray())
            {
                tournament.Participants.Remove(away);
                ReleasePlayer(away.Player);
                missed[away.Player.Id] = View(tournament, away.Player, "close", isLast ? "" : Away);
            }
        }
        if (!tournament.People.Any()) all.Remove(tournament);
        else if (!isLast) (tournament.State, tournament.NextStateAt) = ("start", Now + tournament.Rules.Break);
        else End(tournament);
    }

    /// <summary>Ends a tournament and stores its prizes for the winners. Each winner is shown his prize when he has left his last match.</summary>
    void End(Tournament tournament)
    {
        (tournament.State, tournament.NextStateAt) = ("end", Now + ResultSeconds);
        foreach (var (index, participant) in tournament.Participants.Index().Where(entry => entry.Item.IsPerson))
        {
            var (player, place) = (participant.Player, index + 1);
            foreach (var best in (int[])[1, 2, 3, 10])
                if (place <= best) player.CountDeed("tournament" + best); // for quests that require such a place
            player.CountDeed("tournament");
            if (place <= tournament.Rules.Prizes.Length) rewards.Store(player, new Reward(PrizeKind, tournament.Rules.Prizes[index], Info: place.ToString()));
            ReleasePlayer(player);
            realm.RollOverAndSendMyData(player);
        }
    }

    static void RecordResult(Tournament tournament, TournamentMatch game)
    {
        game.IsRecorded = true;
        if (tournament.Rules.IsMassDuel)
        {
            RecordMassResult(game);
            return;
        }
        foreach (var participant in game.Players)
        {
            var seat = game.Match.Seats.First(seat => seat.Holder.UserId == participant.Player.Id);
            var standing = game.Match.StandingOf(seat);
            var hasLeftEarly = seat.Holder.HasLeft && seat.Holder.Result is { EarlyLeave: true };
            var hasPlace = seat.Place != 0 && !hasLeftEarly;
            participant.Rounds.Add(hasPlace ? Rules.TournamentPoints(seat.Place, game.Match.Seats.Count) : 0);
            participant.Stars += standing.DailyScore;
            participant.MatchPoints += standing.Points;
        }
    }

    /// <summary>After a tournament's end, shows each player his prize when he has left his last match, and closes the results for him some time later.</summary>
    void ShowPrizes(Tournament tournament)
    {
        foreach (var participant in tournament.People.ToArray())
        {
            var player = participant.Player;
            if (gateway.MatchOf(player) != 0) continue;
            ShowPrize(participant);
            var isPrizeWaiting = IsOnline(player) && player.Rewards.Exists(reward => reward.Kind == PrizeKind);
            var closesAt = tournament.NextStateAt + (isPrizeWaiting ? ExtraPrizeSeconds : 0);
            if (Now < closesAt) continue;
            if (IsOnline(player)) realm.Send(player, new Message(View(tournament, player, "close")));
            else missed[player.Id] = View(tournament, player, "close");
            participant.HasLeft = true;
            lastSent.Remove(player.Id);
        }
        if (!tournament.People.Any()) all.Remove(tournament);
    }

    /// <summary>Shows a player his prize, unless he has already seen it.</summary>
    void ShowPrize(Participant participant)
    {
        if (!participant.HasSeenPrize && participant.Player.Rewards.Exists(reward => reward.Kind == PrizeKind)) rewards.ShowStored(participant.Player);
        participant.HasSeenPrize = true;
    }

    void SaveAndSend(Player player)
    {
        realm.Players.Save(player);
        realm.RollOverAndSendMyData(player);
    }

    /// <summary>Marks a player as free for other tournaments.</summary>
    /// <param name="refund">Gold that he gets back: his fee if he left during the registration or the server was closed, otherwise 0.</param>
    void ReleasePlayer(Player player, int refund = 0)
    {
        player.Gold += refund;
        player.TournamentFee = 0;
        player.InTournament = false;
        player.OwnsTournament = false;
        realm.Players.Save(player);
        rooms.UpdatePresence(player);
    }

    public void Dispose() => timer.Dispose();
}
