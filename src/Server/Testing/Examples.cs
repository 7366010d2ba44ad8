using Vexillora.Server.Players;

namespace Vexillora.Server.Testing;

/// <summary>Prepares players for tests, by changing their data.</summary>
static class Examples
{
    static readonly long Forever = new DateTimeOffset(2100, 1, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();

    [Example("developer")]
    public static void Developer(Player player) => player.Set(PlayerFlags.Developer, true);

    /// <summary>Lets the player host matches for an audience.</summary>
    [Example("streamer")]
    public static void Streamer(Player player) => player.Set(PlayerFlags.Streamer, true);

    [Example("vip")]
    public static void Vip(Player player) => player.VipUntil = Forever;

    /// <summary>Makes the player a VIP (paying player) who could exclude a topic from his questions, but hasn't chosen one.</summary>
    [Example("vip without a topic")]
    public static void VipWithoutTopic(Player player) => (player.VipUntil, player.ExcludedTheme, player.ExclusionUntil) = (Forever, 0, 0);

    /// <summary>Gives the player so many points that he needs one more good match to reach the league (the better players).</summary>
    [Example("at the gate")]
    public static void AtTheGate(Player player) => (player.Soldier, player.Season.Points, player.Season.Best) = (9, 53_900, 53_900);

    /// <summary>Makes the player one of the best, with plenty of gold and gems.</summary>
    [Example("legend")]
    public static void Legend(Player player)
    {
        player.Soldier = 14;
        player.Season.Points = 160_000;
        player.Season.Best = 170_000;
        player.Gold = 9_000_000;
        (player.Emerald, player.Sapphire, player.Ruby) = (9999, 9999, 9999);
    }

    /// <summary>
    /// Prepares a player who can let a later match count for the season instead of a weaker one. Normally, this is possible from the eighth match of
    /// a day on, because only seven count.
    /// </summary>
    [Example("eighth match")]
    public static void EighthMatch(Player player) =>
        (player.Today.Counted, player.Today.Offer) = ([new CountedMatch(300, 31, 1)], new CountedMatch(700, 41, 2));
}
