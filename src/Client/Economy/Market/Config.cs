namespace Vexillora.Client.Economy;

/// <summary>What cards cost in gold. The server asks the same.</summary>
public static class Config
{
    const int booster_cost = 2000;

    /// <summary>Of the save cards 1 to 5.</summary>
    public static readonly int[] save_booster_costs = [20000, 50000, 100000, 200000, 500000];

    /// <summary>The price of one card, 0 for a kind that isn't sold.</summary>
    public static int PriceOf(string kind) => kind switch
    {
        "half" or "answ" or "aver" or "rang" or "build" or "wings" => booster_cost,
        ['s', 'a', 'v', 'e', >= '1' and <= '5' and var step] => save_booster_costs[step - '1'],
        _ => 0,
    };
}
