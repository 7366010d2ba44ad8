using System.Text.Json.Nodes;
using Vexillora.Server.Clans;
using Vexillora.Server.Library;
using Vexillora.Server.Matches;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Vexillora.Server.Ranklists;
using Vexillora.Server.Rewards;
using Vexillora.Server.Season;
using Vexillora.Server.Simulation;

namespace Vexillora.Server.Lobby;

/// <summary>
/// Connects the matches with the rest of the server: passes on the players' actions, sends them the match's messages, and adds the results to
/// their accounts.
/// </summary>
sealed class MatchGateway : IMatchServices, ILoginHandler, ILogoutHandler, IDisposable
{
    // In practice matches, the advisor helps new players until they have played this many.
    const int MatchesAsNewcomer = 3;

    static readonly Lazy<IReadOnlyDictionary<string, GameMap>> Maps =
        new(() => GameMap.LoadAll(Path.Combine(AppContext.BaseDirectory, "data", "maps")));

    readonly Realm realm;
    readonly RewardQueue rewards;
    readonly MatchHost host;
    readonly ITimer timer;

    /// <summary>Ids of players who have just left a match. <see cref="RunStep"/> informs other modules, such as the rooms.</summary>
    readonly Queue<int> matchLeft = [];

    public MatchGateway(Realm realm, RewardQueue rewards, QuestionPool pool)
    {
        (this.realm, this.rewards) = (realm, rewards);
        host = new MatchHost(this, pool.Store, Maps.Value, realm.Time) { Log = realm.Log };
        timer = realm.CreateTimer(() => RunStep(host.Tick));
    }

    /// <summary>Address of the folder with the 2D images of the maps.</summary>
    public Uri Pictures
    {
        set => host.Pictures = value;
    }

    /// <summary>Returns the id of the player's current match; 0 for none.</summary>
    public int MatchOf(Player player) => (int)host.MatchOf(player.Id);

    /// <summary>Whether the player is in a match that isn't over for him. Unlike <see cref="MatchOf"/>, this ignores an open results page.</summary>
    public bool IsPlaying(Player player) => Find(player)?.IsRunningFor(player.Id) == true;

    public Match Open(MatchPlan plan)
    {
        Match match = null!;
        RunStep(() => match = host.Find(host.Open(plan))!);
        foreach (var userId in plan.People) NotifyMatchStart(userId);
        return match;
    }

    /// <summary>Opens a match between two teams. Returns the code with which others join.</summary>
    public int Open(MassPlan plan)
    {
        var code = 0;
        RunStep(() => code = host.Open(plan));
        NotifyMatchStart(plan.Owner);
        return code;
    }

    public Match? Find(Player player) => host.Find(host.MatchOf(player.Id));

    /// <summary>
    /// Adds a player to a match between two teams by its three-digit code. Returns an error code for the client, or an empty text on success.
    /// </summary>
    public string Join(Player player, string code)
    {
        var error = "";
        RunStep(() => error = host.Join(player.Id, code));
        if (error == "") NotifyMatchStart(player.Id);
        return error;
    }

    public void OnLogin(Call call) => call.RunAfterwards(() => ShowMatch(call.Player));

    /// <summary>Sends a player the whole state of his match, so that his client opens its screen.</summary>
    public void ShowMatch(Player player) => RunStep(() => host.Connect(player.Id));

    public void OnLogout(Player player) => RunStep(() => host.Disconnect(player.Id));

    /// <summary>Performs a player's action in his match, such as "leave", or "massgame_join" with the number of a team as "value".</summary>
    public void Act(Player player, string action, int value) => RunStep(() => host.Act(player.Id, action, value, ""));

    public void Act(Player player, Request request) =>
        RunStep(() => host.Act(player.Id, request.Text("action"), request.Number("value"), request.Text("message")));

    /// <summary>
    /// Uses a booster in the player's match. "value" is the area where "build" adds a tower or "wings" attacks; other boosters ignore it.
    /// </summary>
    public void UseBooster(Player player, Request request) => RunStep(() => host.UseBooster(player.Id, request.Text("booster"), request.Number("value")));

    /// <summary>Sends a player's chat message or emote to everybody in his match.</summary>
    public void Say(Player player, Request request) => RunStep(() => host.Say(player.Id, request.Text("message"), request.Number("value")));

    void NotifyMatchStart(int userId)
    {
        if (realm.Players.Find(userId) is not { } player) return;
        realm.Modules.Notify<IMatchObserver>(module => module.OnMatchStart(player));
    }

    /// <summary>Runs a step of a match, such as a player's move, and then sets the timer for the next step.</summary>
    void RunStep(Action step)
    {
        try
        {
            step();
        }
        finally
        {
            timer.Change(host.Wait ?? Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
        }
        while (matchLeft.TryDequeue(out var userId))
        {
            if (host.MatchOf(userId) != 0 || realm.Players.Find(userId) is not { } player) continue;
            realm.Modules.Notify<IMatchObserver>(module => module.OnMatchLeft(player));
        }
    }

    /// <summary>What a match knows about a player. The reference to the stored player keeps his data in memory until the match ends.</summary>
    sealed record StoredPlayerInfo(Player Player) : PlayerInfo(Player.Id, Player.Name);

    PlayerInfo IMatchServices.GetPlayerInfo(int userId)
    {
        var player = realm.Players.Find(userId)!;
        var clan = realm.Modules.Get<ClanRegistry>().ClanOf(player);
        return new StoredPlayerInfo(player)
        {
            Sex = player.Sex,
            LangId = player.Language,
            Soldier = player.Level,
            VipSkin = player.SkinAt(realm.Calendar.Now),
            VipExpire = player.VipUntil,
            AlltimeGlobalPos = realm.Modules.Get<HallOfFame>().PlacesOf(player).Global,
            SeasonBest = player.Season.Best,
            SeasonPoints = player.Season.Points,
            SeasonBonus = player.Season.Bonus,
            ClanId = player.Clan,
            ClanName = clan?.Name ?? "",
            ClanShield = clan?.Shield.ToString() ?? "",
            ClanBest = clan?.GoldBest ?? 0,
            ExcludedTopic = Math.Max(player.ExclusionUntil, player.VipUntil) > realm.Calendar.Now ? player.ExcludedTheme : 0,
            IsDeveloper = realm.SessionOf(player)?.IsDeveloper == true,
            IsNew = player.Matches.Values.Sum() < MatchesAsNewcomer,
            Heard = player.Heard,
            BotLevel = ComputerPlayers.Is(player.Id) ? Rules.StrengthFor(player.Soldier) : null,
        };
    }

    void IMatchServices.Send(int userId, JsonObject message)
    {
        if ((string?)message["info"] == "gameclosed") matchLeft.Enqueue(userId);
        realm.Send(userId, new Message(message));
    }

    int IMatchServices.CardCount(int userId, string booster) => realm.Players.Find(userId)?.Boosters.GetValueOrDefault(booster) ?? 0;

    bool IMatchServices.CostsNoCard(int userId, string booster) =>
        realm.Players.Find(userId)?.FreeBoosters.GetValueOrDefault(booster) > realm.Calendar.Now;

    void IMatchServices.UseCard(int userId, string booster)
    {
        var player = realm.Players.Find(userId)!;
        player.Boosters[booster] = player.Boosters.GetValueOrDefault(booster) - 1;
        player.Match?.Cards.Add(booster);
        player.CountDeed(CardKinds.MapBoosters.Contains(booster) ? "mapcard" : "questioncard");
        realm.Players.Save(player);
    }

    void IMatchServices.Finish(int userId, MatchResult result)
    {
        // Somebody may have deleted his account in the middle of a match.
        if (realm.Players.Find(userId) is not { } player) return;
        rewards.HoldBack(player);
        realm.Calendar.RollOver(player);
        SeasonResults.AddMatch(player, result, realm.Calendar);
        PlayedMatch.AddToHistory(player, result);
        if (result.Gift) Goods.Credit(player, Random.Shared.GetItems(CardKinds.Boosters, 1)[0] + ":1", realm.Calendar.Now);
        realm.Modules.Notify<IMatchResultHandler>(module => module.OnMatchResult(player, result));
        if (DailyStars.Earned(player) is { } gold) rewards.Give(player, gold);
        if (Promotions.Next(player) is { } promotion) rewards.Give(player, promotion);
        realm.Players.Save(player);
        realm.RollOverAndSendMyData(player);
    }

    void IMatchServices.CountAnswer(Question question, bool isRight) => realm.Modules.Get<QuestionDifficulty>().Count(question, isRight);

    void IMatchServices.ReportOrRate(int userId, string action, string rating, Question question)
    {
        if (realm.Players.Find(userId) is { } player) realm.Modules.Get<ReviewManager>().ReportOrRate(player, action, rating, question);
    }

    public void Dispose() => timer.Dispose();
}
