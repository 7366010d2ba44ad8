namespace Vexillora.Client.Economy;

/// <summary>Prices of cards in gold. The server has its own table with the same prices.</summary>
public static class Config
{
    /// <summary>Price in gold of a booster (a card for use in matches).</summary>
    const int booster_cost = 2000;

    /// <summary>
    /// Prices in gold of the cards "save1" to "save5", which replace a weak match of the day with a better one. The first replacement of a day costs
    /// a "save1", the second a "save2", and so on.
    /// </summary>
    public static readonly int[] save_booster_costs = [20000, 50000, 100000, 200000, 500000];

    /// <summary>Returns the price of a card in gold, or 0 if cards of this kind aren't for sale.</summary>
    public static int GetPrice(string kind) => kind switch
    {
        "half" or "answ" or "aver" or "rang" or "build" or "wings" => booster_cost,
        ['s', 'a', 'v', 'e', >= '1' and <= '5' and var step] => save_booster_costs[step - '1'],
        _ => 0,
    };
}
