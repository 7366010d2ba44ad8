using Vexillora.Server.Questions;

namespace Vexillora.Server.Matches;

/// <summary>A question as it stands on the screens: answers in a new order, the right one unknown until the evaluation.</summary>
public sealed class PosedQuestion
{
    public PosedQuestion(Question source, Random luck)
    {
        Source = source;
        Answers = luck.Shuffled(source.Answers);
        Good = source.IsGuess ? source.Good : Array.IndexOf(Answers, source.Answers[0]) + 1;
    }

    public Question Source { get; }
    public string[] Answers { get; }

    /// <summary>The right answer, 1 to 4, or the number asked for.</summary>
    public int Good { get; }

    /// <summary>Two answers that can be struck out.</summary>
    public IEnumerable<int> TwoWrong(Random luck) => luck.Shuffled(Enumerable.Range(1, 4).Where(answer => answer != Good)).Take(2).Order();

    /// <summary>What others answered: four shares that make 100. The right answer leads in three of four cases.</summary>
    public int[] Opinions(Random luck)
    {
        double[] weights = [.. Enumerable.Range(0, 4).Select(_ => luck.Between(0.2, 1)).OrderDescending()];
        var leader = luck.NextDouble() < 0.75 ? Good : luck.Shuffled(Enumerable.Range(1, 4).Where(answer => answer != Good))[0];
        int[] order = [leader, .. luck.Shuffled(Enumerable.Range(1, 4).Where(answer => answer != leader))];
        weights[0] *= 1.5;
        var shares = new int[4];
        foreach (var (index, answer) in order.Index()) shares[answer - 1] = (int)(100 * weights[index] / weights.Sum());
        shares[leader - 1] += 100 - shares.Sum();
        return shares;
    }

    public bool IsRevealed { get; set; }

    /// <summary>What stands for a seat that gave none.</summary>
    public int NoAnswer => Source.IsGuess ? -1 : 0;

    public double Distance(int guess) => Math.Abs((double)guess - Good);

    /// <summary>100 for the exact number, half of what is left for each spread that a guess is off.</summary>
    public int Accuracy(int guess) =>
        guess < 0 ? 0 : guess == Good ? 100 : (int)(99 * Math.Pow(0.5, Distance(guess) / Source.Spread));
}
