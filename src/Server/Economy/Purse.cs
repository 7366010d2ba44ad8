using Vexillora.Server.Players;

namespace Vexillora.Server.Economy;

/// <summary>Prices, and payment with gold, gems or cards.</summary>
static class Purse
{
    const int CardPrice = 2000; // in gold

    /// <summary>
    /// Prices in gold of the cards "save1" to "save5", which players can pay instead if they lack the card. Each card restores a login streak,
    /// replaces one of the seven matches that count today, or cancels an optional quest.
    /// </summary>
    static readonly int[] SavePrices = [20_000, 50_000, 100_000, 200_000, 500_000];

    /// <summary>Returns the price of a booster card in gold; 0 for a kind that isn't sold. The server buys cards back for a quarter of the price.</summary>
    public static int PriceOf(string kind) => kind switch
    {
        "half" or "answ" or "aver" or "rang" or "build" or "wings" => CardPrice,
        ['s', 'a', 'v', 'e', >= '1' and <= '5' and var step] => SavePrices[step - '1'],
        _ => 0,
    };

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
    /// Takes a "save" card from the player, or its price in gold if he has none. "step" is the card's number, from 1 to 5. Returns whether he could
    /// pay.
    /// </summary>
    public static bool PaySave(Player player, int step) => PayCard(player, "save" + step) || Pay(player, SavePrices[step - 1]);
}
