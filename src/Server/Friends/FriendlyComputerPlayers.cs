using System.Text.Json.Nodes;
using Vexillora.Server.Lobby;
using Vexillora.Server.Matches;
using Vexillora.Server.Players;
using Vexillora.Server.Simulation;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Friends;

/// <summary>
/// Lets computer players act as friends: they accept invitations, answer messages, and offer friendship after a second match. They are
/// shown as online while they are awake.
/// </summary>
sealed class FriendlyComputerPlayers : IMatchResultHandler, ILoginHandler, ILogoutHandler, IDisposable
{
    /// <summary>
    /// Number of matches with a player after which a computer player offers him friendship, seconds until the offer, and seconds until the next
    /// attempt if the player is in a match.
    /// </summary>
    const int MatchesTogether = 2, OfferDelay = 20, RetryDelay = 60;
    static readonly TimeSpan checkInterval = TimeSpan.FromMinutes(1);

    readonly Realm realm;
    readonly ComputerPlayers computerPlayers;
    readonly FriendLists friendLists;
    readonly FriendMessages messages;
    readonly MatchGateway gateway;
    readonly ITimer timer;

    /// <summary>
    /// For each online player: ids of his friends that are computer players and were awake at the last check. They sleep for a part of each day.
    /// </summary>
    readonly Dictionary<Player, HashSet<int>> awakeFriendsByPlayer = [];

    public FriendlyComputerPlayers(Realm realm, ComputerPlayers computerPlayers, FriendLists friendLists, FriendMessages messages, MatchGateway gateway)
    {
        this.realm = realm;
        this.computerPlayers = computerPlayers;
        this.friendLists = friendLists;
        this.messages = messages;
        this.gateway = gateway;
        timer = realm.CreateTimer(NotifyAboutAwakeFriends);
    }

    /// <summary>Lets a computer player accept a person's invitation to become friends.</summary>
    [RespondTo("friend_invite", 5, 30)]
    public void Accept(Player actor, PlannedAction action)
    {
        if (friendLists.FindInvitation(action.For, actor.Id) is { } invitation) computerPlayers.Send(actor, "friend_accept", new JsonObject { ["code"] = invitation.Code });
    }

    /// <summary>
    /// Lets a computer player answer a friend's message. His first answer says that he is a computer player; if he doesn't understand a message,
    /// he lists the words that he knows, but only once.
    /// </summary>
    [RespondTo("friend_message", 4, 15)]
    public void Answer(Player actor, PlannedAction action)
    {
        var person = realm.Players.Find(action.For)!;
        var said = messages.Between(actor.Id, person.Id).Where(letter => letter.Sender == actor.Id).Select(letter => letter.Text).ToArray();
        var answer = ComputerPlayers.Answer((string?)action.Asked["message"] ?? "", actor, person);
        if (answer == "") answer = Sentences.In(person, "words");
        if (answer == Sentences.In(person, "words") && Array.Exists(said, text => text.EndsWith(answer))) return;
        if (said.Length == 0 && answer != Sentences.In(person, "tin")) answer = $"{Sentences.In(person, "tin")} {answer}";
        computerPlayers.Send(actor, "friend_message", new JsonObject { ["friendid"] = person.Id, ["message"] = answer });
    }

    /// <summary>Plans an offer of friendship from a computer player whom the player has met in at least two of his latest matches.</summary>
    public void OnMatchResult(Player player, MatchResult result)
    {
        if (!realm.Options.ComputerPlayersAct || player.Today.Addressed) return;
        var met = result.Table.Select(seat => seat.UserId).Where(ComputerPlayers.Is).FirstOrDefault(IsWorthAsking);
        if (realm.Players.Find(met) is { } actor) computerPlayers.Plan(OfferFriendship, actor, player.Id, OfferDelay);

        bool IsWorthAsking(int id)
        {
            if (player.Friends.ContainsKey(id) || player.Foes.Contains(id)) return false;
            return player.History.Count(match => match.Table.Any(seat => seat.UserId == id)) >= MatchesTogether;
        }
    }

    /// <summary>
    /// Lets a computer player offer friendship to a player, but not during a match. All computer players together make him only one offer a day.
    /// </summary>
    public void OfferFriendship(Player actor, PlannedAction action)
    {
        var person = realm.Players.Find(action.For)!;
        if (person.Today.Addressed || person.Friends.ContainsKey(actor.Id)) return;
        if (gateway.MatchOf(person) != 0)
        {
            computerPlayers.Plan(OfferFriendship, actor, person.Id, RetryDelay);
            return;
        }
        if (computerPlayers.Send(actor, "friend_invite", new JsonObject { ["friendid"] = person.Id }) != "") return;
        person.Today.Addressed = true;
        realm.Players.Save(person);
    }

    public void OnLogin(Call call)
    {
        awakeFriendsByPlayer[call.Player] = AwakeFriendsOf(call.Player);
        timer.Change(checkInterval, Timeout.InfiniteTimeSpan);
    }

    public void OnLogout(Player player) => awakeFriendsByPlayer.Remove(player);

    HashSet<int> AwakeFriendsOf(Player player)
    {
        if (!realm.Options.ComputerPlayersAct) return [];
        return [.. player.Friends.Keys.Where(id => ComputerPlayers.Is(id) && SimulatedLife.IsAwake(id, realm.Calendar.Now))];
    }

    /// <summary>Notifies players when computer players among their friends have woken up or gone to sleep.</summary>
    void NotifyAboutAwakeFriends()
    {
        foreach (var (player, before) in awakeFriendsByPlayer.ToArray())
        {
            var now = AwakeFriendsOf(player);
            if (now.SetEquals(before)) continue;
            awakeFriendsByPlayer[player] = now;
            realm.Send(player, FriendLists.CreateNotification("friend_online_changed"));
        }
        if (awakeFriendsByPlayer.Count > 0) timer.Change(checkInterval, Timeout.InfiniteTimeSpan);
    }

    public void Dispose() => timer.Dispose();
}
