namespace Vexillora.Server.Matches;

/// <summary>Random numbers and choices that <see cref="Random"/> doesn't offer.</summary>
static class RandomExtensions
{
    public static double Normal(this Random luck) =>
        Math.Sqrt(-2 * Math.Log(1 - luck.NextDouble())) * Math.Cos(2 * Math.PI * luck.NextDouble());

    /// <summary>Returns a random number with a log-normal distribution and the median 1. People's reaction times are spread like this.</summary>
    public static double LogNormal(this Random luck, double spread) => Math.Exp(spread * luck.Normal());

    public static double Between(this Random luck, double least, double most) => least + (most - least) * luck.NextDouble();

    public static T Pick<T>(this Random luck, IReadOnlyList<T> items) => items[luck.Next(items.Count)];

    public static T[] Shuffled<T>(this Random luck, IEnumerable<T> items)
    {
        T[] all = [.. items];
        luck.Shuffle(all);
        return all;
    }
}
