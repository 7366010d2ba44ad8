namespace Vexillora.Server.Questions;

/// <summary>A question as its author wrote it.</summary>
/// <param name="Topic">1 to 10, the same everywhere: texts, icons, files.</param>
/// <param name="Answers">Of a choice question: the right answer, then three wrong ones. Empty for a guess.</param>
/// <param name="Good">Of a guess question: the number asked for.</param>
/// <param name="Spread">Of a guess question: by how much people are typically off.</param>
public sealed record Question(int Topic, string Language, string Text, IReadOnlyList<string> Answers, int Good = 0, double Spread = 0)
{
    /// <summary>Its number among all questions of the game; 0 for one that isn't there.</summary>
    public int Id { get; init; }

    /// <summary>The players who wrote and improved it: they know the answer.</summary>
    public IReadOnlyList<int> Authors { get; init; } = [];

    /// <summary>The public lists that it belongs to, by their words.</summary>
    public IReadOnlyList<string> Lists { get; init; } = [];

    public bool IsGuess => Answers.Count == 0;

    /// <summary>Letters and digits only: twins have the same.</summary>
    public string Letters => string.Concat(Text.Where(char.IsLetterOrDigit)).ToLowerInvariant();

    /// <summary>Says the same as another version, letter by letter.</summary>
    public bool Says(Question other) => Text == other.Text && Topic == other.Topic && Good == other.Good && Answers.SequenceEqual(other.Answers);

    /// <summary>Years are known more closely than other numbers.</summary>
    public static double UsualSpread(int good) => good is >= 1000 and <= 2100 ? 40 : Math.Max(2, Math.Abs(good) / 4.0);
}
