using Vexillora.Server.Players;

namespace Vexillora.Server.Economy;

/// <summary>Payment with gold, gems or cards.</summary>
static class Purse
{
    /// <summary>Takes gold from a player. Returns false, and takes nothing, if he hasn't enough.</summary>
    public static bool Pay(Player player, long gold)
    {
        if (player.Gold < gold) return false;
        player.Gold -= gold;
        return true;
    }

    public static bool PayGems(Player player, int emerald, int sapphire, int ruby)
    {
        if (player.Emerald < emerald || player.Sapphire < sapphire || player.Ruby < ruby) return false;
        player.Emerald -= emerald;
        player.Sapphire -= sapphire;
        player.Ruby -= ruby;
        return true;
    }

    public static bool PayCard(Player player, string kind)
    {
        if (player.Boosters.GetValueOrDefault(kind) == 0) return false;
        player.Boosters[kind]--;
        return true;
    }

    /// <summary>
    /// Charges a player for saving something, such as his broken login streak: takes a save card, or its price in gold if he has none. Returns
    /// whether he could pay.
    /// </summary>
    /// <param name="step">Number of the save card, from 1 (the cheapest) to 5.</param>
    public static bool PaySave(Player player, int step) => PayCard(player, "save" + step) || Pay(player, Prices.SaveCards[step - 1]);

    /// <summary>Whether <see cref="PaySave"/> would succeed.</summary>
    public static bool CanPaySave(Player player, int step) => player.Boosters.GetValueOrDefault("save" + step) > 0 || player.Gold >= Prices.SaveCards[step - 1];
}
