namespace Vexillora.Client.Economy;

/// <summary>Prices of cards.</summary>
public static class Config
{
    /// <summary>
    /// Prices in gold of the cards "save1" to "save5", which replace a weak match of the day with a better one. The first replacement of a day costs
    /// a "save1", the second a "save2", and so on.
    /// </summary>
    public static readonly int[] save_booster_costs = Prices.SaveCards;
}
