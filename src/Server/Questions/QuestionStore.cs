namespace Vexillora.Server.Questions;

/// <summary>All questions of the game, and the choice of the next one.</summary>
public sealed class QuestionStore
{
    public const int Topics = 10;
    public const int EveryTopic = (1 << Topics) - 1;

    /// <summary>The language that fills up what another one lacks.</summary>
    public const string English = "us";

    private static readonly string[] Files =
    [
        "01-history", "02-geography", "03-nature", "04-science", "05-literature",
        "06-art", "07-music", "08-film", "09-sport", "10-everyday",
    ];

    private readonly ILookup<(string Language, int Topic, bool IsGuess), Question> questions;
    private readonly Dictionary<Question, long> asked = new(ReferenceEqualityComparer.Instance);
    private long count;

    public QuestionStore(IEnumerable<Question> all) =>
        questions = all.ToLookup(question => (question.Language, question.Topic, question.IsGuess));

    /// <summary>Reads a folder that holds one folder a language with one file a topic.</summary>
    /// <exception cref="InvalidDataException">A file breaks the form; the message names file and line.</exception>
    public static QuestionStore Load(string folder) => new(
        from languageFolder in Directory.EnumerateDirectories(folder)
        from topic in Enumerable.Range(1, Topics)
        let path = Path.Combine(languageFolder, Files[topic - 1] + ".txt")
        where File.Exists(path)
        from question in QuestionFile.Read(path, topic, Path.GetFileName(languageFolder))
        select question);

    /// <summary>What a public list asks, in all languages.</summary>
    public IReadOnlyList<Question> In(string list) => [.. questions.SelectMany(group => group).Where(question => question.Lists.Contains(list))];

    public int Count => questions.Sum(group => group.Count());

    /// <summary>
    /// A question that this match hasn't had, in its language while there are some. Topics take turns by chance,
    /// and what was asked longest ago comes first, so that people who play a lot see everything once before anything twice.
    /// </summary>
    /// <param name="topics">Allowed topics as bits, topic 1 lowest; 0 allows all.</param>
    public Question Choose(bool guess, string language, int topics, IReadOnlySet<Question> had, Random luck)
    {
        if ((topics & EveryTopic) == 0) topics = EveryTopic;
        int[] order = [.. Enumerable.Range(1, Topics)];
        luck.Shuffle(order);
        // What can't be had is given up in this order: the own language, something new, the allowed topics.
        foreach (var (from, again, topic) in
                 from wanted in new[] { topics, EveryTopic }
                 from again in new[] { false, true }
                 from spoken in new[] { language, English }
                 from topic in order
                 where (wanted >> (topic - 1) & 1) == 1
                 select (spoken, again, topic))
        {
            Question[] left = [.. questions[(from, topic, guess)].Where(question => again || !had.Contains(question))];
            if (left.Length == 0) continue;
            luck.Shuffle(left);
            var oldest = left.OrderBy(question => asked.GetValueOrDefault(question)).Take((left.Length + 2) / 3).ToArray();
            var chosen = oldest[luck.Next(oldest.Length)];
            asked[chosen] = ++count;
            return chosen;
        }
        throw new InvalidOperationException($"There is no {(guess ? "guess" : "choice")} question at all.");
    }
}
