namespace Vexillora.Server.Questions;

/// <summary>A quiz question. It is either a multiple-choice question with four answers, or an estimation question whose answer is a number.</summary>
/// <param name="Topic">
/// Number of the topic: 1 (history) to 10 (everyday life), as in the names of the question files, or 21 for questions that players write for their
/// own matches.
/// </param>
/// <param name="Answers">For a multiple-choice question: the right answer, then three wrong ones. Empty for an estimation question.</param>
/// <param name="Good">For an estimation question: the right number.</param>
/// <param name="Spread">For an estimation question: by how much people's guesses are typically wrong.</param>
public sealed record Question(int Topic, string Language, string Text, IReadOnlyList<string> Answers, int Good = 0, double Spread = 0)
{
    /// <summary>Id of the question; 0 as long as it isn't part of the game.</summary>
    public int Id { get; init; }

    /// <summary>Ids of the players who have written or improved the question. Their matches avoid it, because they know the answer.</summary>
    public IReadOnlyList<int> Authors { get; init; } = [];

    /// <summary>Question lists (each about one subject) to which the question belongs, such as "sea".</summary>
    public IReadOnlyList<string> Lists { get; init; } = [];

    /// <summary>Whether this is an estimation question, whose answer is a number.</summary>
    public bool IsGuess => Answers.Count == 0;

    /// <summary>The text's letters and digits in lower case, to find duplicates.</summary>
    public string Letters => string.Concat(Text.Where(char.IsLetterOrDigit)).ToLowerInvariant();

    /// <summary>Whether the question's content is identical to that of another version.</summary>
    public bool HasSameContent(Question other) => Text == other.Text && Topic == other.Topic && Good == other.Good && Answers.SequenceEqual(other.Answers);

    /// <summary>
    /// Estimates by how much people's guesses are typically wrong, given the right number. Numbers from 1000 to 2100 are usually calendar years,
    /// which people know better, so the error is smaller.
    /// </summary>
    public static double UsualSpread(int good) => good is >= 1000 and <= 2100 ? 40 : Math.Max(2, Math.Abs(good) / 4.0);
}
