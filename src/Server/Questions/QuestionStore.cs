namespace Vexillora.Server.Questions;

/// <summary>Questions that can be asked in matches. Chooses the next one so that they repeat as late as possible.</summary>
public sealed class QuestionStore
{
    public const int Topics = 10;
    public const int EveryTopic = (1 << Topics) - 1;

    /// <summary>Language code of English. Its questions are asked when there are none left in another language.</summary>
    public const string English = "us";

    static readonly string[] Files =
    [
        "01-history", "02-geography", "03-nature", "04-science", "05-literature",
        "06-art", "07-music", "08-film", "09-sport", "10-everyday",
    ];

    readonly Dictionary<(string Language, int Topic, bool IsGuess), List<Question>> questions;
    readonly Dictionary<Question, long> asked = new(ReferenceEqualityComparer.Instance);
    long count;

    /// <summary>Marks a newly added question, which hasn't been asked yet.</summary>
    const long Fresh = -1;

    public QuestionStore(IEnumerable<Question> all) => questions = all.GroupBy(PlaceOf).ToDictionary(group => group.Key, group => group.ToList());

    /// <summary>Reads the questions from a folder with a subfolder for each language, which has a file for each topic.</summary>
    /// <exception cref="InvalidDataException">A file has an error in its format; the message contains its name and the line.</exception>
    public static QuestionStore Load(string folder) => new(Read(folder));

    public static IEnumerable<Question> Read(string folder) =>
        from languageFolder in Directory.EnumerateDirectories(folder)
        from topic in Enumerable.Range(1, Topics)
        let path = Path.Combine(languageFolder, Files[topic - 1] + ".txt")
        where File.Exists(path)
        from question in QuestionFile.Read(path, topic, Path.GetFileName(languageFolder))
        select question;

    static (string, int, bool) PlaceOf(Question question) => (question.Language, question.Topic, question.IsGuess);

    IReadOnlyList<Question> At(string language, int topic, bool isGuess) => questions.TryGetValue((language, topic, isGuess), out var found) ? found : [];

    /// <summary>Adds a question. It is asked before all others of its topic and language.</summary>
    public void Add(Question question)
    {
        if (!questions.TryGetValue(PlaceOf(question), out var place))
        {
            place = [];
            questions[PlaceOf(question)] = place;
        }
        place.Add(question);
        asked[question] = Fresh;
    }

    public void Remove(Question question)
    {
        if (questions.TryGetValue(PlaceOf(question), out var place)) place.RemoveAll(one => ReferenceEquals(one, question));
        asked.Remove(question);
    }

    /// <summary>Returns the questions that any of these players has written or improved.</summary>
    public IEnumerable<Question> By(IReadOnlyCollection<int> players) =>
        questions.Values.SelectMany(group => group).Where(question => question.Authors.Any(players.Contains));

    /// <summary>Returns the questions of a public list, in all languages.</summary>
    public IReadOnlyList<Question> In(string list) => [.. questions.Values.SelectMany(group => group).Where(question => question.Lists.Contains(list))];

    /// <summary>Groups of questions with the same language, topic and kind (multiple-choice or estimation).</summary>
    public IEnumerable<IReadOnlyList<Question>> Shelves => questions.Values;

    public int Count => questions.Values.Sum(group => group.Count);

    /// <summary>Chooses a question that this match hasn't had, preferably one that wasn't asked in other matches for a long time.</summary>
    /// <param name="topics">Allowed topics as bits, topic 1 lowest; 0 allows all.</param>
    public Question Choose(bool guess, string language, int topics, IReadOnlySet<Question> alreadyAsked, Random luck)
    {
        if ((topics & EveryTopic) == 0) topics = EveryTopic;
        // If no question fits, these conditions are dropped one after the other: the language, that the question is new in this match, the topics.
        foreach (var (shelf, again, wanted) in
                 from wanted in new[] { topics, EveryTopic }
                 from again in new[] { false, true }
                 from spoken in new[] { language, English }
                 select (spoken, again, wanted))
        {
            Question[] left =
            [
                .. from topic in Enumerable.Range(1, Topics)
                   where (wanted >> (topic - 1) & 1) == 1
                   from question in At(shelf, topic, guess)
                   where again || !alreadyAsked.Contains(question)
                   select question,
            ];
            if (left.Length == 0) continue;
            luck.Shuffle(left);
            var oldest = left.OrderBy(question => asked.GetValueOrDefault(question)).Take((left.Length + 2) / 3).ToArray();
            var chosen = asked.GetValueOrDefault(oldest[0]) == Fresh ? oldest[0] : oldest[luck.Next(oldest.Length)];
            asked[chosen] = ++count;
            return chosen;
        }
        throw new InvalidOperationException($"There is no {(guess ? "guess" : "choice")} question at all.");
    }
}
