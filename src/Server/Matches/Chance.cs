namespace Vexillora.Server.Matches;

/// <summary>Kinds of luck that <see cref="Random"/> doesn't have.</summary>
static class Chance
{
    public static double Normal(this Random luck) =>
        Math.Sqrt(-2 * Math.Log(1 - luck.NextDouble())) * Math.Cos(2 * Math.PI * luck.NextDouble());

    /// <summary>Times of people: median 1, rarely much more.</summary>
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
