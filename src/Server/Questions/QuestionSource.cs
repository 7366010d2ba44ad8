using Vexillora.Server.Matches;

namespace Vexillora.Server.Questions;

/// <summary>Where a match takes its questions from: the game's own of some topics, a player's own ones, a collection, or a mixture.</summary>
public sealed record QuestionSource
{
    /// <summary>The topic under which players' own questions stand.</summary>
    public const int OwnTopic = 21;

    /// <summary>Allowed topics of the game's questions as bits; 0 allows all.</summary>
    public int Topics { get; init; }

    /// <summary>Other questions, and how many of a hundred shall come from them.</summary>
    public IReadOnlyList<(IReadOnlyList<Question> Questions, int Share)> Shelves { get; init; } = [];

    /// <summary>Who plays on his own questions knows the answers: it brings no season points.</summary>
    public bool IsOwn { get; init; }

    /// <summary>The next question. Where a shelf has nothing new to offer, the game's own questions go on.</summary>
    public Question Choose(QuestionStore store, bool guess, string language, int topics, IReadOnlySet<Question> had, Random luck)
    {
        var lot = luck.Next(100);
        foreach (var (questions, share) in Shelves)
        {
            if (lot < share && questions.Where(question => question.IsGuess == guess && !had.Contains(question) && IsRead(question)).ToList() is { Count: > 0 } left) return luck.Pick(left);
            lot -= share;
        }
        return store.Choose(guess, language, topics, had, luck);

        // What somebody has written himself is asked in his words, whoever plays.
        bool IsRead(Question question) => question.Topic == OwnTopic || question.Language == language;
    }
}
