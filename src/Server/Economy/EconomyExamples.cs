using Vexillora.Server.Players;
using Player = Vexillora.Server.Players.Player;

namespace Vexillora.Server.Economy;

/// <summary>Prepares players for tests of purchases, such as one who can buy a castle.</summary>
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

    /// <summary>Prepares a player who can use his first save of the day. A save lets a good match count for the season instead of a weak one.</summary>
    [Example("first save")]
    public static void FirstSave(Player player) => SetEighthMatch(player, saves: 0);

    /// <summary>
    /// Prepares a player who has used two saves today, so that the third costs more. A save lets a good match count for the season instead of a weak
    /// one.
    /// </summary>
    [Example("third save")]
    public static void ThirdSave(Player player) => SetEighthMatch(player, saves: 2);

    /// <summary>Prepares a player who has used all five saves of the day. A save lets a good match count for the season instead of a weak one.</summary>
    [Example("no save left")]
    public static void NoSaveLeft(Player player) => SetEighthMatch(player, saves: 5);

    /// <summary>
    /// Prepares a player who has a friendly match among the seven that count for the season today. A better match can replace it for free.
    /// </summary>
    [Example("friendly among seven")]
    public static void FriendlyAmongSeven(Player player)
    {
        SetEighthMatch(player, saves: 0);
        player.Today.Counted[2] = new CountedMatch(410, ShortAmongFriends, 1);
    }

    /// <summary>Gives the player seven matches that count for the season today, and an eighth that can replace a weaker one.</summary>
    /// <param name="saves">Number of times that the player has already paid for such a replacement today. Each costs more than the last.</param>
    static void SetEighthMatch(Player player, int saves)
    {
        player.Today.Counted =
            [new(620, Short, 1), new(540, 21, 0), new(880, 11, 2), new(310, Short, -1), new(905, Duel, 2), new(700, 21, 1), new(655, Short, 1)];
        (player.Today.Offer, player.Today.Saves) = (new(840, Duel, 2), saves);
    }
}
