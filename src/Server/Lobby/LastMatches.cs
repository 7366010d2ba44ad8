using Vexillora.Server.Matches;
using Vexillora.Server.Players;
using Vexillora.Server.Rewards;
using Vexillora.Server.Simulation;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Lobby;

/// <summary>
/// Tells players their place in their latest ranked match if they missed its end, or that the match was cut short because of an error or because
/// the server stopped.
/// </summary>
sealed class LastMatches(Realm realm, MatchGateway gateway, RewardQueue rewards) : ILoginHandler, IMatchResultHandler, IMatchObserver
{
    public void OnMatchStart(Player player)
    {
        if (ComputerPlayers.Is(player.Id)) return;
        player.Match = gateway.Find(player) is { } match && GameTypes.IsRanked(match.Plan.GameType) ? new RankedMatch() : null;
        realm.Players.Save(player);
    }

    /// <summary>Stores the player's place if he is offline when his match ends. Online players see the result themselves.</summary>
    public void OnMatchResult(Player player, MatchResult result)
    {
        if (player.Match is not { } match) return;
        match.Place = result.Place;
        if (realm.SessionOf(player) is not null) player.Match = null;
    }

    /// <summary>Tells a player after the login how his latest match ended, unless he returns to the match or its results.</summary>
    public void OnLogin(Call call)
    {
        var player = call.Player;
        if (gateway.MatchOf(player) == 0) call.RunAfterwards(() => SendResult(player));
        else if (player.Match?.Place > 0) player.Match = null;
    }

    /// <summary>
    /// Sends a message to a player whose match has failed because of an error, when he leaves it. Such a match has no page with results that
    /// would tell him.
    /// </summary>
    public void OnMatchLeft(Player player)
    {
        if (realm.SessionOf(player) is not null) SendResult(player);
    }

    void SendResult(Player player)
    {
        if (player.Match is not { } match) return;
        player.Match = null;
        var isOver = match.Place > 0;
        var news = isOver ? Sentences.In(player, "match ended", match.Place) : Sentences.In(player, "match broke off");
        var cards = isOver ? "" : string.Join(',', match.Cards.Select(card => card + ":1"));
        if (cards != "") news += " " + Sentences.In(player, "match broke off, cards");
        rewards.Give(player, new Reward("MESSAGE", cards, Message: news));
    }
}
