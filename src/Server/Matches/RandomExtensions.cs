namespace Vexillora.Server.Matches;

/// <summary>Random numbers and choices that <see cref="Random"/> doesn't offer.</summary>
static class RandomExtensions
{
    /// <summary>Returns a random number with a standard normal distribution.</summary>
    public static double Normal(this Random random) =>
        Math.Sqrt(-2 * Math.Log(1 - random.NextDouble())) * Math.Cos(2 * Math.PI * random.NextDouble());

    /// <summary>Returns a random number with a log-normal distribution and the median 1, like people's reaction times.</summary>
    public static double LogNormal(this Random random, double spread) => Math.Exp(spread * random.Normal());

    public static double Between(this Random random, double minimum, double maximum) => minimum + (maximum - minimum) * random.NextDouble();

    public static T Pick<T>(this Random random, IReadOnlyList<T> items) => items[random.Next(items.Count)];

    public static T[] Shuffled<T>(this Random random, IEnumerable<T> items)
    {
        T[] all = [.. items];
        random.Shuffle(all);
        return all;
    }
}
