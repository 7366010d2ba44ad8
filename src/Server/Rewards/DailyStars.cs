namespace Vexillora.Server.Rewards;

/// <summary>Gold for the first, third, fifth and seventh star of a day.</summary>
static class DailyStars
{
    private static readonly (int Stars, int Gold)[] Steps = [(1, 1000), (3, 2000), (5, 3000), (7, 4000)];

    public static IEnumerable<Reward> Earned(int before, int now) =>
        Steps.Where(step => before < step.Stars && now >= step.Stars).Select(step => new Reward("DAILYGOLD", $"gold:{step.Gold}", Info: step.Stars.ToString()));
}
