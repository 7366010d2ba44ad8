namespace Vexillora.Shared;

/// <summary>Rules for the ranked matches of one day.</summary>
public static class DailyRules
{
    /// <summary>Maximum number of ranked matches that a player can play.</summary>
    public const int MaxMatches = 30;

    /// <summary>Number of stars that a player must win in matches of one kind to get gems for his place in their ranking list.</summary>
    public const int StarsForGems = 7;
}
