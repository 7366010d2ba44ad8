using Vexillora.Server.Players;

namespace Vexillora.Server.Economy;

/// <summary>Prices, and payment with gold, gems or cards.</summary>
static class Purse
{
    const int CardPrice = 2000; // in gold

    /// <summary>
    /// Prices in gold of the cards "save1" to "save5". They restore a broken login streak, for example: the first time needs "save1", the second
    /// "save2", and so on.
    /// </summary>
    static readonly int[] SavePrices = [20_000, 50_000, 100_000, 200_000, 500_000];

    /// <summary>Returns the price of a booster card in gold; 0 for a kind that isn't sold. The server buys cards back for a quarter of the price.</summary>
    public static int PriceOf(string kind) => kind switch
    {
        "half" or "answ" or "aver" or "rang" or "build" or "wings" => CardPrice,
        ['s', 'a', 'v', 'e', >= '1' and <= '5' and var step] => SavePrices[step - '1'],
        _ => 0,
    };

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
    public static bool PaySave(Player player, int step) => PayCard(player, "save" + step) || Pay(player, SavePrices[step - 1]);
}
