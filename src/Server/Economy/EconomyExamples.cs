using Vexillora.Server.Players;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Economy;

/// <summary>Prepares players for tests, so that they can buy a castle or replace a weak match of the day with a better one.</summary>
static class EconomyExamples
{
    const int Duel = 41, Short = 31, ShortAmongFriends = 32; // game types

    /// <summary>Gives the player the soldier level and the gems that he needs to buy a castle.</summary>
    [Example("castle builder")]
    public static void CastleBuilder(Player player)
    {
        player.Soldier = 22;
        player.Season.Points = 168_000;
        player.Season.Best = 168_000;
        player.Gold = 900_000;
        (player.Emerald, player.Sapphire, player.Ruby) = (40_000, 20_000, 10_000);
    }

    /// <summary>Prepares a player who can replace a weak match in today's score, and hasn't yet done so today.</summary>
    [Example("first save")]
    public static void FirstSave(Player player) => SetEighthMatch(player, saves: 0);

    /// <summary>Prepares a player who has already replaced weak matches in today's score twice, so that the next time costs more.</summary>
    [Example("third save")]
    public static void ThirdSave(Player player) => SetEighthMatch(player, saves: 2);

    /// <summary>Prepares a player who has already replaced weak matches in today's score five times, as often as is possible in a day.</summary>
    [Example("no save left")]
    public static void NoSaveLeft(Player player) => SetEighthMatch(player, saves: 5);

    /// <summary>
    /// Prepares a player whose seven matches that count for the season today include a friendly one. He can replace that one with a better match for
    /// free.
    /// </summary>
    [Example("friendly among seven")]
    public static void FriendlyAmongSeven(Player player)
    {
        SetEighthMatch(player, saves: 0);
        player.Today.Counted[2] = new CountedMatch(410, ShortAmongFriends, 1);
    }

    /// <summary>Gives the player seven matches that count for the season today, and an eighth with which he can replace a weaker one.</summary>
    /// <param name="saves">Number of matches that he has already paid to replace today. Each further replacement costs more.</param>
    static void SetEighthMatch(Player player, int saves)
    {
        player.Today.Counted =
            [new(620, Short, 1), new(540, 21, 0), new(880, 11, 2), new(310, Short, -1), new(905, Duel, 2), new(700, 21, 1), new(655, Short, 1)];
        (player.Today.Offer, player.Today.Saves) = (new(840, Duel, 2), saves);
    }
}
