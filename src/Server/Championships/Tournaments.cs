using System.Text.Json.Nodes;
using Vexillora.Server.Chat;
using Vexillora.Server.Lobby;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Vexillora.Server.Rewards;
using Vexillora.Server.Simulation;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Championships;

/// <summary>
/// All tournaments: those of the timetable and those created by players. Their states are updated each second, but only while somebody is
/// online or takes part.
/// </summary>
sealed partial class Tournaments : IAtLogin, IAtLogout, IDisposable
{
    const string Prize = "TOURNAMENT";

    /// <summary>Reasons, as sent to clients, why a tournament ends early for a player: he was offline during a round, or it was cancelled.</summary>
    const string Away = "away", CalledOff = "called_off";

    /// <summary>
    /// In seconds: duration of the draw before the first round, time for which results stay visible, and additional time for players who
    /// haven't taken their prize yet.
    /// </summary>
    const int Draw = 15, LastLook = 120, LongestWait = 600;

    /// <summary>Minimum number of seconds between two messages about a tournament's running matches.</summary>
    const int NewsEvery = 5;

    /// <summary>
    /// Seconds from the opening of the registration to the first computer player who registers, and number of places that are kept free for
    /// people until the start.
    /// </summary>
    const int FirstComputerPlayer = 20, FreeForPeople = 6;

    const int MessagesKept = 100;

    static readonly TimeSpan Second = TimeSpan.FromSeconds(1);

    readonly Realm realm;
    readonly MatchHall hall;
    readonly MatchQueue matchQueue;
    readonly RewardDesk rewards;
    readonly ComputerPlayers computerPlayers;
    readonly FriendlyRooms rooms;
    readonly QuestionChoice questions;
    readonly QuestionLists questionLists;
    readonly QuestionDifficulty knowledge;
    readonly MessageNumbers numbers;
    readonly ITimer clock;
    readonly Random luck;

    readonly List<Tournament> all = [];

    /// <summary>By player id: message about a tournament that ended for him while he was offline. Sent at his next login.</summary>
    readonly Dictionary<int, JsonObject> missed = [];

    /// <summary>By player id: last message about his tournament, and when it was sent.</summary>
    readonly Dictionary<int, (string Text, long At)> lastSent = [];

    int own;

    public Tournaments(
        Realm realm, MatchHall hall, MatchQueue matchQueue, RewardDesk rewards, ComputerPlayers computerPlayers, FriendlyRooms rooms,
        QuestionChoice questions, QuestionLists questionLists, QuestionDifficulty knowledge, MessageNumbers numbers)
    {
        this.realm = realm;
        this.hall = hall;
        this.matchQueue = matchQueue;
        this.rewards = rewards;
        this.computerPlayers = computerPlayers;
        this.rooms = rooms;
        this.questions = questions;
        this.questionLists = questionLists;
        this.knowledge = knowledge;
        this.numbers = numbers;
        luck = realm.Options.Seed is { } seed ? new Random(seed) : new Random();
        clock = realm.Timer(Update);
    }

    long Now => realm.Calendar.Now;

    /// <summary>Gets the tournament in which a player takes part; null for none.</summary>
    public Tournament? TournamentOf(Player player) => all.Find(one => one.Find(player) is not null);

    /// <summary>Whether a player is in a tournament that isn't over. He can't join other matches then, because the next round may begin at any moment.</summary>
    public bool IsInTournament(Player player) => TournamentOf(player) is { State: not "end" } one && one.Find(player)!.IsPerson;

    public void OnLogin(Call call)
    {
        var player = call.Player;
        UpdateSchedule();
        call.SendAfterReply(player, List(player));
        if (TournamentOf(player) is { } mine)
        {
            mine.Find(player)!.WasHere = true;
            call.SendAfterReply(player, new Message(View(mine, player)));
        }
        else if (missed.Remove(player.Id, out var news)) call.SendAfterReply(player, new Message(news));
        else if (player.InTournament)
        {
            // The server was closed during his tournament, so he gets back what he paid for it.
            if (player.OwnsTournament) player.Set(Flags.OwnTournamentUsed, false);
            call.SendAfterReply(player, new Message(new JsonObject { ["type"] = "tournament", ["state"] = "close", ["reason"] = CalledOff }));
            call.Afterwards(() =>
            {
                ReleasePlayer(player, player.TournamentFee);
                realm.RollOverAndSendMyData(player);
            });
        }
        clock.Change(Second, Timeout.InfiniteTimeSpan);
    }

    public void OnLogout(Player player) => lastSent.Remove(player.Id);

    void Update()
    {
        if (realm.Online.Count == 0 && !all.Exists(one => one.People.Any())) return;
        clock.Change(Second, Timeout.InfiniteTimeSpan);
        var hasNews = UpdateSchedule();
        foreach (var one in all.ToArray())
        {
            var before = one.State;
            foreach (var entrant in one.People) entrant.WasHere |= IsHere(entrant.Player);
            Advance(one);
            if (one.State != before) SendState(one);
            else if (one.State == "game") SendState(one, NewsEvery);
            hasNews |= one.State != before || !all.Contains(one);
        }
        if (hasNews) SendListToAll();
    }

    /// <summary>Adds upcoming tournaments and removes those that should have begun but have no players. Returns whether the list has changed.</summary>
    bool UpdateSchedule()
    {
        var past = all.Where(one => one.State is "wait" or "open" && Now >= one.StartsAt && !one.People.Any()).ToArray();
        foreach (var one in past) TakeDown(one);
        var missing = Timetable.Coming(Now).Where(number => !all.Exists(one => one.Id == number)).ToArray();
        all.AddRange(missing.Select(Timetable.Make));
        // After the clock was set back, removes tournaments that are too far ahead. They are added again in time.
        var latestStart = Now + (Timetable.Shown + 1) * Timetable.Pace;
        var tooEarly = all.RemoveAll(one => one.Rules.IsListed && one.State == "wait" && one.StartsAt > latestStart);
        return tooEarly + missing.Length + past.Length > 0;
    }

    bool IsHere(Player player) => realm.SessionOf(player) is not null;

    void Advance(Tournament one)
    {
        switch (one.State)
        {
            case "wait" when Now >= one.OpensAt:
                one.State = "open";
                if (one.Rules.Kind == "mass") OpenMass(one);
                break;
            case "open" when Now >= one.StartsAt:
                Begin(one);
                break;
            case "open" when one.Rules.Kind != "mass" && one.People.Any():
                SignUp(one);
                break;
            case "start" when Now >= one.NextStateAt:
                Play(one);
                break;
            case "game":
                Watch(one);
                break;
            case "end":
                Finish(one);
                break;
        }
    }

    /// <summary>Registers computer players one after another while people can still join.</summary>
    void SignUp(Tournament one)
    {
        if (one.Owner is not null) return; // friends stay among themselves until the start
        var share = (Now - one.OpensAt - FirstComputerPlayer) / (double)Math.Max(1, one.StartsAt - one.OpensAt - 2 * FirstComputerPlayer);
        Invite(one, (int)((one.Rules.Most - FreeForPeople) * Math.Clamp(share, 0, 1)) + one.People.Count());
    }

    void Invite(Tournament one, int count)
    {
        if (!realm.Options.ComputerPlayersAct || one.Entrants.Count >= count) return;
        var before = one.Entrants.Count;
        var person = one.People.First().Player;
        var others = computerPlayers.All.Where(player => IsFree(player) && player.Id % 7 == one.Id % 7);
        var free = computerPlayers.PartnersFor(person).Concat(others).Where(player => TournamentOf(player) is null).Distinct();
        foreach (var player in free.Take(Math.Min(count, one.Rules.Most) - before).ToArray()) one.Entrants.Add(new Entrant(player, isPerson: false));
        if (one.Entrants.Count > before) SendState(one, NewsEvery);
    }

    bool IsFree(Player player) => IsHere(player) && hall.MatchOf(player) == 0 && rooms.RoomOf(player) is null;

    void Begin(Tournament one)
    {
        if (!one.People.Any())
        {
            TakeDown(one);
            return;
        }
        Invite(one, one.Owner is null ? one.Rules.Most : Math.Max(one.Rules.Most / 2, one.Entrants.Count));
        if (one.Owner is { } owner && !owner.Has(Flags.Streamer))
        {
            owner.Set(Flags.OwnTournamentUsed, true);
            SaveAndSend(owner);
        }
        (one.State, one.NextStateAt) = ("start", Now + Math.Min(Draw, one.Rules.Break));
    }

    void TakeDown(Tournament one)
    {
        EndLonelyMass(one);
        all.Remove(one);
    }

    /// <summary>Starts the next round, also for players who are offline.</summary>
    void Play(Tournament one)
    {
        if (!one.People.Any())
        {
            all.Remove(one);
            return;
        }
        (one.State, one.Steps) = ("game", one.Steps + 1);
        var usualSeconds = (one.Rules.GameType / 10) switch { 2 => 900, 1 => 600, _ => 480 };
        one.NextStateAt = Now + usualSeconds;
        foreach (var entrant in one.Entrants) entrant.WasHere = IsHere(entrant.Player);
        foreach (var entrant in one.People) matchQueue.Remove(entrant.Player);
        SendState(one); // clients must know the state before the match opens
        one.Games = one.Rules.IsMassDuel
            ? [PlayMass(one)]
            : [.. one.Pair().Select(table => new TournamentMatch(hall.Open(PlanFor(one, table)), table))];
        foreach (var entrant in one.People.Where(entrant => !IsHere(entrant.Player))) hall.OnLogout(entrant.Player); // a computer player takes his place
    }

    MatchPlan PlanFor(Tournament one, List<Entrant> table) => new(one.Rules.GameType)
    {
        People = [.. table.Select(entrant => entrant.Player.Id)],
        Map = MapFor(one.Rules.GameType, table),
        Source = one.Rules.List == 0 ? one.Rules.Source : new QuestionSource { Shelves = [(questionLists.Of(one.Rules.List), 100)] },
        Script = one.Rules.Script,
    };

    static string MapFor(int gameType, List<Entrant> table)
    {
        var guide = table.Find(entrant => entrant.IsPerson) ?? table[0];
        return (gameType / 10) switch
        {
            1 => "FANTASY",
            4 => "",
            _ => Languages.Maps[guide.Player.Language],
        };
    }

    void Watch(Tournament one)
    {
        foreach (var game in one.Games.Where(game => !game.IsBooked && game.IsOver))
        {
            Book(one, game);
            one.Sort(); // so that everybody sees the new order
        }
        if (one.Games.Exists(game => !game.IsBooked)) return;
        // Players who were offline during a whole round are out. After the last of several rounds they stay, with the points that they have.
        var isLast = one.Steps >= one.Rules.Rounds;
        if (!isLast || one.Steps == 1)
        {
            foreach (var away in one.People.Where(entrant => !entrant.WasHere).ToArray())
            {
                one.Entrants.Remove(away);
                ReleasePlayer(away.Player);
                missed[away.Player.Id] = View(one, away.Player, "close", isLast ? "" : Away);
            }
        }
        if (!one.People.Any()) all.Remove(one);
        else if (!isLast) (one.State, one.NextStateAt) = ("start", Now + one.Rules.Break);
        else End(one);
    }

    /// <summary>Ends a tournament and stores its prizes for the winners. Each winner is shown his prize when he has left his last match.</summary>
    void End(Tournament one)
    {
        (one.State, one.NextStateAt) = ("end", Now + LastLook);
        foreach (var (index, entrant) in one.Entrants.Index().Where(entry => entry.Item.IsPerson))
        {
            var (player, place) = (entrant.Player, index + 1);
            foreach (var best in (int[])[1, 2, 3, 10])
                if (place <= best) player.CountDeed("tournament" + best); // for quests that require such a place
            player.CountDeed("tournament");
            if (place <= one.Rules.Prizes.Length) rewards.Store(player, new Reward(Prize, one.Rules.Prizes[index], Info: place.ToString()));
            ReleasePlayer(player);
            realm.RollOverAndSendMyData(player);
        }
    }

    static void Book(Tournament one, TournamentMatch game)
    {
        game.IsBooked = true;
        if (one.Rules.IsMassDuel)
        {
            BookMass(game);
            return;
        }
        foreach (var entrant in game.Players)
        {
            var seat = game.Match.Seats.First(seat => seat.Holder.UserId == entrant.Player.Id);
            var standing = game.Match.StandingOf(seat);
            var hasLeftEarly = seat.Holder.HasLeft && seat.Holder.Result is { EarlyLeave: true };
            var hasPlace = seat.Place != 0 && !hasLeftEarly;
            entrant.Rounds.Add(hasPlace ? Rules.TournamentPoints(seat.Place, game.Match.Seats.Count) : 0);
            entrant.Marks += standing.DailyScore;
            entrant.Won += standing.Points;
        }
    }

    /// <summary>After a tournament's end, shows each player his prize when he has left his last match, and closes the results for him some time later.</summary>
    void Finish(Tournament one)
    {
        foreach (var entrant in one.People.ToArray())
        {
            var player = entrant.Player;
            if (hall.MatchOf(player) != 0) continue;
            Present(entrant);
            var isPrizeWaiting = IsHere(player) && player.Rewards.Exists(reward => reward.Kind == Prize);
            var closesAt = one.NextStateAt + (isPrizeWaiting ? LongestWait : 0);
            if (Now < closesAt) continue;
            if (IsHere(player)) realm.Send(player, new Message(View(one, player, "close")));
            else missed[player.Id] = View(one, player, "close");
            entrant.IsGone = true;
            lastSent.Remove(player.Id);
        }
        if (!one.People.Any()) all.Remove(one);
    }

    /// <summary>Shows a player his prize, unless he has already seen it.</summary>
    void Present(Entrant entrant)
    {
        if (!entrant.HasSeenPrize && entrant.Player.Rewards.Exists(reward => reward.Kind == Prize)) rewards.ShowStored(entrant.Player);
        entrant.HasSeenPrize = true;
    }

    void SaveAndSend(Player player)
    {
        realm.Players.Save(player);
        realm.RollOverAndSendMyData(player);
    }

    /// <summary>Marks a player as free for other tournaments. The refund is his fee if no match was played for it, otherwise 0.</summary>
    void ReleasePlayer(Player player, int refund = 0)
    {
        player.Gold += refund;
        player.TournamentFee = 0;
        player.InTournament = false;
        player.OwnsTournament = false;
        realm.Players.Save(player);
    }

    public void Dispose() => clock.Dispose();
}
