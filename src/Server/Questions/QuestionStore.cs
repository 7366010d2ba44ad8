namespace Vexillora.Server.Questions;

/// <summary>Stores the questions that can be asked in matches, and chooses the next one among those that weren't asked for a long time.</summary>
public sealed class QuestionStore
{
    public const int Topics = 10;

    /// <summary>Bit mask of all topics.</summary>
    public const int EveryTopic = (1 << Topics) - 1;

    /// <summary>Language code of English. Its questions are asked when there are none left in another language.</summary>
    public const string English = "us";

    static readonly string[] Files =
    [
        "01-history", "02-geography", "03-nature", "04-science", "05-literature",
        "06-art", "07-music", "08-film", "09-sport", "10-everyday",
    ];

    readonly Dictionary<(string Language, int Topic, bool IsGuess), List<Question>> questions;

    /// <summary>By question: when it was last asked, as a number that increases with every question asked.</summary>
    readonly Dictionary<Question, long> lastAsked = new(ReferenceEqualityComparer.Instance);
    long askedCount;

    /// <summary>Value in <see cref="lastAsked"/> for a newly added question, which hasn't been asked yet.</summary>
    const long NeverAsked = -1;

    public QuestionStore(IEnumerable<Question> all) => questions = all.GroupBy(GroupOf).ToDictionary(group => group.Key, group => group.ToList());

    /// <summary>Reads the questions from a folder that has a subfolder for each language, with a file for each topic.</summary>
    /// <exception cref="InvalidDataException">A question file is malformed. The message names the file and the line.</exception>
    public static QuestionStore Load(string folder) => new(Read(folder));

    public static IEnumerable<Question> Read(string folder) =>
        from languageFolder in Directory.EnumerateDirectories(folder)
        from topic in Enumerable.Range(1, Topics)
        let path = Path.Combine(languageFolder, Files[topic - 1] + ".txt")
        where File.Exists(path)
        from question in QuestionFile.Read(path, topic, Path.GetFileName(languageFolder))
        select question;

    static (string, int, bool) GroupOf(Question question) => (question.Language, question.Topic, question.IsGuess);

    IReadOnlyList<Question> At(string language, int topic, bool isGuess) => questions.TryGetValue((language, topic, isGuess), out var found) ? found : [];

    /// <summary>Adds a question. It is asked before all others of its topic and language.</summary>
    public void Add(Question question)
    {
        if (!questions.TryGetValue(GroupOf(question), out var group))
        {
            group = [];
            questions[GroupOf(question)] = group;
        }
        group.Add(question);
        lastAsked[question] = NeverAsked;
    }

    public void Remove(Question question)
    {
        if (questions.TryGetValue(GroupOf(question), out var group)) group.RemoveAll(old => ReferenceEquals(old, question));
        lastAsked.Remove(question);
    }

    /// <summary>Returns the questions that any of these players has written or improved.</summary>
    public IEnumerable<Question> WrittenBy(IReadOnlyCollection<int> players) =>
        questions.Values.SelectMany(group => group).Where(question => question.Authors.Any(players.Contains));

    /// <summary>
    /// Returns the questions of a list about one subject, in all languages. "list" is its name, such as "sea" (see <see cref="QuestionLists"/>).
    /// </summary>
    public IReadOnlyList<Question> OfList(string list) => [.. questions.Values.SelectMany(group => group).Where(question => question.Lists.Contains(list))];

    /// <summary>Groups of questions with the same language, topic and kind (multiple-choice or estimation).</summary>
    public IEnumerable<IReadOnlyList<Question>> Groups => questions.Values;

    public int Count => questions.Values.Sum(group => group.Count);

    /// <summary>Chooses a question, preferably one that this match hasn't had, and that wasn't asked in other matches for a long time.</summary>
    /// <param name="guess">Whether to choose an estimation question, rather than a multiple-choice question.</param>
    /// <param name="topics">Allowed topics as a bit mask, whose lowest bit stands for topic 1; 0 allows all.</param>
    public Question Choose(bool guess, string language, int topics, IReadOnlySet<Question> alreadyAsked, Random random)
    {
        if ((topics & EveryTopic) == 0) topics = EveryTopic;
        // If no question fits, these conditions are dropped one after the other: the language, that the question is new in this match, the topics.
        foreach (var (groupLanguage, again, wanted) in
                 from wanted in new[] { topics, EveryTopic }
                 from again in new[] { false, true }
                 from spoken in new[] { language, English }
                 select (spoken, again, wanted))
        {
            Question[] candidates =
            [
                .. from topic in Enumerable.Range(1, Topics)
                   where (wanted >> (topic - 1) & 1) == 1
                   from question in At(groupLanguage, topic, guess)
                   where again || !alreadyAsked.Contains(question)
                   select question,
            ];
            if (candidates.Length == 0) continue;
            random.Shuffle(candidates);
            var oldest = candidates.OrderBy(question => lastAsked.GetValueOrDefault(question)).Take((candidates.Length + 2) / 3).ToArray();
            var chosen = lastAsked.GetValueOrDefault(oldest[0]) == NeverAsked ? oldest[0] : oldest[random.Next(oldest.Length)];
            lastAsked[chosen] = ++askedCount;
            return chosen;
        }
        throw new InvalidOperationException($"There is no {(guess ? "guess" : "choice")} question at all.");
    }
}
