using Vexillora.Server.Questions;

namespace Vexillora.Server.Matches;

/// <summary>A question as it is asked in a match, with its answers in random order.</summary>
public sealed class PosedQuestion
{
    public PosedQuestion(Question source, Random random)
    {
        Source = source;
        Answers = random.Shuffled(source.Answers);
        RightAnswer = source.IsGuess ? source.Good : Array.IndexOf(Answers, source.Answers[0]) + 1;
    }

    public Question Source { get; }
    public string[] Answers { get; }

    /// <summary>Number of the right answer, 1 to 4. For an estimation question, it is the right number itself.</summary>
    public int RightAnswer { get; }

    /// <summary>Returns the numbers of two wrong answers, for the booster that removes them.</summary>
    public IEnumerable<int> PickTwoWrong(Random random) => random.Shuffled(Enumerable.Range(1, 4).Where(answer => answer != RightAnswer)).Take(2).Order();

    /// <summary>
    /// Invents how other players have answered, for the booster that shows this: a percentage for each answer. In three of four cases, most have
    /// chosen the right one.
    /// </summary>
    public int[] InventOpinions(Random random)
    {
        double[] weights = [.. Enumerable.Range(0, 4).Select(_ => random.Between(0.2, 1)).OrderDescending()];
        var leader = random.NextDouble() < 0.75 ? RightAnswer : random.Shuffled(Enumerable.Range(1, 4).Where(answer => answer != RightAnswer))[0];
        int[] order = [leader, .. random.Shuffled(Enumerable.Range(1, 4).Where(answer => answer != leader))];
        weights[0] *= 1.5;
        var percentages = new int[4];
        foreach (var (index, answer) in order.Index()) percentages[answer - 1] = (int)(100 * weights[index] / weights.Sum());
        percentages[leader - 1] += 100 - percentages.Sum();
        return percentages;
    }

    /// <summary>Whether clients are shown the right answer.</summary>
    public bool IsRevealed { get; set; }

    /// <summary>Value that stands for a missing answer.</summary>
    public int NoAnswer => Source.IsGuess ? -1 : 0;

    public double Distance(int guess) => Math.Abs((double)guess - RightAnswer);

    /// <summary>Rates a guess from 0 (far off) to 100 (exact). A guess with the typical error of people gets about 50.</summary>
    public int Accuracy(int guess)
    {
        if (guess < 0) return 0;
        return guess == RightAnswer ? 100 : (int)(99 * Math.Pow(0.5, Distance(guess) / Source.Spread));
    }
}
