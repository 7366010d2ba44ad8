using Vexillora.Server.Matches;

namespace Vexillora.Server.Questions;

/// <summary>Where a match takes its questions from: topics of the game, a player's own questions, public lists, or a mixture.</summary>
public sealed record QuestionSource
{
    /// <summary>Topic number of the questions that players write for their own matches.</summary>
    public const int OwnTopic = 21;

    /// <summary>Allowed topics as bits, topic 1 lowest; 0 allows all.</summary>
    public int Topics { get; init; }

    /// <summary>Groups of questions from other sources than the game's topics, and the percentage of the match's questions that each group provides.</summary>
    public IReadOnlyList<(IReadOnlyList<Question> Questions, int Share)> Shelves { get; init; } = [];

    /// <summary>Whether a player's own questions are asked. Such a match brings no season points, because he knows the answers.</summary>
    public bool IsOwn { get; init; }

    /// <summary>Chooses the next question at random from one of the sources. If this has no new one, a question of the game's topics is asked.</summary>
    public Question Choose(QuestionStore store, bool guess, string language, int topics, IReadOnlySet<Question> alreadyAsked, Random luck)
    {
        var lot = luck.Next(100);
        foreach (var (questions, share) in Shelves)
        {
            if (lot < share)
            {
                var left = questions.Where(question => question.IsGuess == guess && !alreadyAsked.Contains(question) && IsRead(question)).ToList();
                if (left.Count > 0) return luck.Pick(left);
            }
            lot -= share;
        }
        return store.Choose(guess, language, topics, alreadyAsked, luck);

        // A player's own questions are asked in any match, whatever its language.
        bool IsRead(Question question) => question.Topic == OwnTopic || question.Language == language;
    }
}
