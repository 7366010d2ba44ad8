/*
 * Brings together people who seek the same type of match. Seek opens a match at once if enough
 * suitable guests are waiting; otherwise Tell lists the newcomer with a deadline and informs his
 * client. Tick acts on passed deadlines: the first leads to the question about bots, the second
 * ends the wait. A player is listed at most once, because his old entry is removed before Tell
 * adds a new one.
 */
using System.Text.Json.Nodes;

namespace Vexillora.Server.Matches;

/// <summary>
/// People who wait for others. When nobody comes, they choose: wait on, play against bots, or leave.
/// Where nobody else is there to come, they are asked at once.
/// </summary>
sealed class Waiting(IMatchHouse house, Action<MatchPlan> open)
{
    private readonly List<Guest> guests = [];

    private sealed record Guest(Player Player, int GameType, DateTimeOffset Until, bool IsAsked);

    public DateTimeOffset? Due => guests.Count == 0 ? null : guests.Min(guest => guest.Until);

    /// <summary>Sits down to wait, or waits on.</summary>
    public void Seek(int userId, int gameType, bool isAlone, DateTimeOffset now)
    {
        guests.RemoveAll(guest => guest.Player.UserId == userId);
        var newcomer = new Guest(house.Player(userId), gameType, default, false);
        var others = Others(newcomer).ToList();
        if (others.Count + 1 >= SeatsFor(gameType)) Open(newcomer, others);
        else Tell(newcomer, isAsked: isAlone && others.Count == 0, now);
    }

    /// <summary>Plays with whoever waits for the same, and bots.</summary>
    public void StartWithBots(int userId)
    {
        // Does nothing if the player isn't waiting. The plan may name fewer people than seats;
        // Seating gives the rest to bots.
        if (guests.Find(guest => guest.Player.UserId == userId) is { } guest) Open(guest, [.. Others(guest)]);
    }

    public void Leave(int userId) => guests.RemoveAll(guest => guest.Player.UserId == userId);

    public void Tick(DateTimeOffset now)
    {
        // Iterates over a copy, because the loop changes the list. Someone who never answers waits
        // about 20 + 15 seconds.
        foreach (var guest in guests.Where(guest => guest.Until <= now).ToList())
        {
            guests.Remove(guest);
            if (!guest.IsAsked) Tell(guest, isAsked: true, now);
            else house.Send(guest.Player.UserId, new JsonObject { ["type"] = "command", ["command"] = "cancelwait", ["error"] = "" });
        }
    }

    /// <summary>
    /// A coop match needs only two people for its three seats, as a bot plays their opponent.
    /// </summary>
    private static int SeatsFor(int gameType) => Rules.KindOf(gameType) == Rules.Coop ? 2 : Rules.KindOf(gameType).Seats;

    /// <summary>
    /// Different languages are accepted only if neither player insists on his own. Earlier entries
    /// come first: up to two for a short match, one for a duel.
    /// </summary>
    private IEnumerable<Guest> Others(Guest guest) => guests
        .Where(other => other != guest && other.GameType == guest.GameType && (other.Player.LangId == guest.Player.LangId || !(other.Player.OwnLanguageOnly || guest.Player.OwnLanguageOnly)))
        .Take(SeatsFor(guest.GameType) - 1);

    private void Open(Guest guest, List<Guest> others)
    {
        Guest[] all = [guest, .. others];
        guests.RemoveAll(all.Contains);
        open(new MatchPlan(guest.GameType) { People = [.. all.Select(one => one.Player.UserId)] });
    }

    private void Tell(Guest guest, bool isAsked, DateTimeOffset now)
    {
        var seconds = isAsked ? Rules.WaitForChoice : Rules.WaitForPeople;
        guests.Add(guest with { IsAsked = isAsked, Until = now.AddSeconds(seconds) });
        house.Send(guest.Player.UserId, new JsonObject
        {
            ["type"] = "info",
            ["info"] = "gamewait",
            ["gametype"] = guest.GameType,
            ["langid"] = guest.Player.LangId,
            ["seconds"] = seconds,
            ["robot"] = isAsked,
            ["fake"] = false,
            ["error"] = "",
        });
    }
}
