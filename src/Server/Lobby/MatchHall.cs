using System.Text.Json.Nodes;
using Vexillora.Server.Clans;
using Vexillora.Server.Company;
using Vexillora.Server.Library;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Vexillora.Server.Rewards;
using Vexillora.Server.Season;

namespace Vexillora.Server.Lobby;

/// <summary>Runs the matches: passes on the players' actions, sends them the match's messages, and books the results.</summary>
sealed class MatchHall : IMatchHouse, IAtLogin, IAtLeaving, IDisposable
{
    // In practice matches, the advisor helps new players until they have played this many.
    const int MatchesAsNewcomer = 3;

    static readonly Lazy<IReadOnlyDictionary<string, GameMap>> Maps =
        new(() => GameMap.LoadAll(Path.Combine(AppContext.BaseDirectory, "data", "maps")));

    readonly Realm realm;
    readonly RewardDesk rewards;
    readonly MatchHost host;
    readonly ITimer clock;

    /// <summary>Ids of players whose match has just closed.</summary>
    readonly Queue<int> back = [];

    public MatchHall(Realm realm, RewardDesk rewards, QuestionPool pool)
    {
        (this.realm, this.rewards) = (realm, rewards);
        host = new MatchHost(this, pool.Store, Maps.Value, realm.Time) { Log = realm.Log };
        clock = realm.Timer(() => Go(host.Tick));
    }

    /// <summary>Address of the folder with the 2D images of the maps.</summary>
    public Uri Pictures
    {
        set => host.Pictures = value;
    }

    public int MatchOf(Player player) => (int)host.MatchOf(player.Id);

    public Match Open(MatchPlan plan)
    {
        Match match = null!;
        Go(() => match = host.Find(host.Open(plan))!);
        foreach (var userId in plan.People) Sit(userId);
        return match;
    }

    /// <summary>Opens a match between two teams. Returns the code with which others join.</summary>
    public int Open(MassPlan plan)
    {
        var code = 0;
        Go(() => code = host.Open(plan));
        Sit(plan.Owner);
        return code;
    }

    public Match? Find(Player player) => host.Find(host.MatchOf(player.Id));

    /// <summary>Adds a player to a match by its code. Returns an error code for the client, or an empty text on success.</summary>
    public string Join(Player player, string code)
    {
        var error = "";
        Go(() => error = host.Join(player.Id, code));
        if (error == "") Sit(player.Id);
        return error;
    }

    public void Greet(Call call) => call.Afterwards(() => Go(() => host.Connect(call.Player.Id)));

    public void Leave(Player player) => Go(() => host.Disconnect(player.Id));

    public void Act(Player player, string action, int value) => Go(() => host.Act(player.Id, action, value, ""));

    public void Act(Player player, Request ask) => Go(() => host.Act(player.Id, ask.Text("action"), ask.Number("value"), ask.Text("message")));

    public void UseBooster(Player player, Request ask) => Go(() => host.UseBooster(player.Id, ask.Text("booster"), ask.Number("value")));

    public void Say(Player player, Request ask) => Go(() => host.Say(player.Id, ask.Text("message"), ask.Number("value")));

    void Sit(int userId)
    {
        if (realm.Players.Find(userId) is not { } player) return;
        realm.Modules.At<IAroundMatch>(module => module.Sit(player));
    }

    /// <summary>Runs a step of a match and then sets the timer again, because any step can change when the next event is due.</summary>
    void Go(Action step)
    {
        try
        {
            step();
        }
        finally
        {
            clock.Change(host.Wait ?? Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        }
        while (back.TryDequeue(out var userId))
        {
            if (host.MatchOf(userId) != 0 || realm.Players.Find(userId) is not { } player) continue;
            realm.Modules.At<IAroundMatch>(module => module.Return(player));
        }
    }

    /// <summary>What a match knows about a player. It also refers to his stored data, which therefore stays in memory until the match ends.</summary>
    sealed record Seated(Player Whole) : Portrait(Whole.Id, Whole.Name);

    Portrait IMatchHouse.Player(int userId)
    {
        var player = realm.Players.Find(userId)!;
        var clan = realm.Modules.Get<ClanBook>().Of(player);
        return new Seated(player)
        {
            Sex = player.Sex,
            LangId = player.Language,
            Soldier = player.Level,
            VipSkin = player.SkinAt(realm.Calendar.Now),
            VipExpire = player.VipUntil,
            SeasonBest = player.Season.Best,
            SeasonPoints = player.Season.Points,
            SeasonBonus = player.Season.Bonus,
            ClanId = player.Clan,
            ClanName = clan?.Name ?? "",
            ClanShield = clan?.Shield.ToString() ?? "",
            ClanBest = clan?.GoldBest ?? 0,
            ExcludedTopic = Math.Max(player.ExclusionUntil, player.VipUntil) > realm.Calendar.Now ? player.ExcludedTheme : 0,
            IsDeveloper = realm.Where(player)?.IsDeveloper == true,
            IsNew = player.Matches.Values.Sum() < MatchesAsNewcomer,
            Heard = player.Heard,
            Plays = Residents.Is(player.Id) ? Rules.StrengthFor(player.Soldier) : null,
        };
    }

    void IMatchHouse.Send(int userId, JsonObject message)
    {
        if ((string?)message["info"] == "gameclosed") back.Enqueue(userId);
        realm.Tell(userId, new Message(message));
    }

    int IMatchHouse.Cards(int userId, string booster) => realm.Players.Find(userId)?.Boosters.GetValueOrDefault(booster) ?? 0;

    bool IMatchHouse.IsFree(int userId, string booster) =>
        realm.Players.Find(userId)?.FreeBoosters.GetValueOrDefault(booster) > realm.Calendar.Now;

    void IMatchHouse.UseCard(int userId, string booster)
    {
        var player = realm.Players.Find(userId)!;
        player.Boosters[booster] = player.Boosters.GetValueOrDefault(booster) - 1;
        player.Match?.Cards.Add(booster);
        player.Did(Goods.MapCards.Contains(booster) ? "mapcard" : "questioncard");
        realm.Players.Save(player);
    }

    void IMatchHouse.Finish(int userId, MatchResult result)
    {
        // Somebody may have deleted his account in the middle of a match.
        if (realm.Players.Find(userId) is not { } player) return;
        rewards.Gather(player);
        realm.Calendar.Turn(player);
        SeasonBook.Enter(player, result, realm.Calendar);
        PlayedMatch.Note(player, result);
        if (result.Gift) Goods.Credit(player, Random.Shared.GetItems((string[])[.. Goods.QuestionCards, .. Goods.MapCards], 1)[0] + ":1", realm.Calendar.Now);
        realm.Modules.At<IAtResult>(module => module.Book(player, result));
        if (DailyStars.Earned(player) is { } gold) rewards.Give(player, gold);
        if (Levels.Next(player) is { } promotion) rewards.Give(player, promotion);
        realm.Players.Save(player);
        realm.TellMyData(player);
    }

    void IMatchHouse.Note(Question question, bool isRight) => realm.Modules.Get<Knowledge>().Count(question, isRight);

    void IMatchHouse.Judge(int userId, string action, string word, Question question)
    {
        if (realm.Players.Find(userId) is { } player) realm.Modules.Get<ReviewDesk>().Hear(player, action, word, question);
    }

    public void Dispose() => clock.Dispose();
}
