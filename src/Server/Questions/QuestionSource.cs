using Vexillora.Server.Matches;

namespace Vexillora.Server.Questions;

/// <summary>Where a match takes its questions from: topics of the game, a player's own questions, public lists, or a mixture.</summary>
public sealed record QuestionSource
{
    /// <summary>Topic number of the questions that players write for their own matches.</summary>
    public const int OwnTopic = 21;

    /// <summary>Allowed topics as a bit mask, whose lowest bit stands for topic 1; 0 allows all.</summary>
    public int Topics { get; init; }

    /// <summary>
    /// Other questions that are mixed with those of the game's topics, such as a list about the sea, and their percentage of the match's questions.
    /// </summary>
    public IReadOnlyList<(IReadOnlyList<Question> Questions, int Share)> Groups { get; init; } = [];

    /// <summary>Whether a player's own questions are asked. Such a match brings no season points, because he knows the answers.</summary>
    public bool IsOwn { get; init; }

    /// <summary>
    /// Chooses the next question at random, from the game's topics or from the other questions that are mixed with them (see <see cref="Groups"/>).
    /// </summary>
    /// <param name="guess">Whether to choose an estimation question, rather than a multiple-choice question.</param>
    /// <param name="topics">Allowed topics of the game as a bit mask, whose lowest bit stands for topic 1; 0 allows all.</param>
    public Question Choose(QuestionStore store, bool guess, string language, int topics, IReadOnlySet<Question> alreadyAsked, Random random)
    {
        var drawn = random.Next(100);
        foreach (var (questions, share) in Groups)
        {
            if (drawn < share)
            {
                var candidates = questions.Where(question => question.IsGuess == guess && !alreadyAsked.Contains(question) && IsUnderstood(question)).ToList();
                if (candidates.Count > 0) return random.Pick(candidates);
            }
            drawn -= share;
        }
        return store.Choose(guess, language, topics, alreadyAsked, random);

        // A player's own questions are asked in any match, whatever its language.
        bool IsUnderstood(Question question) => question.Topic == OwnTopic || question.Language == language;
    }
}
