namespace Vexillora.Client.Economy;

/// <summary>Where goods change hands.</summary>
public static class MarketScene
{
    /// <summary>It opens with the card of the day.</summary>
    public static bool autoOpenDailyCardRerwardWindow;
}
