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

    public bool IsRevealed { get; set; }

    /// <summary>What stands for a seat that gave none.</summary>
    public int NoAnswer => Source.IsGuess ? -1 : 0;

    public double Distance(int guess) => Math.Abs((double)guess - Good);

    /// <summary>100 for the exact number, half of what is left for each spread that a guess is off.</summary>
    public int Accuracy(int guess) =>
        guess < 0 ? 0 : guess == Good ? 100 : (int)(99 * Math.Pow(0.5, Distance(guess) / Source.Spread));
}
