using Vexillora.Server.Data;

namespace Vexillora.Server.Questions;

/// <summary>What players made of a question, or one that they have written; nothing when they have thrown it out.</summary>
sealed class KeptQuestion : Document
{
    public Question? Now { get; set; }
}

/// <summary>
/// All questions of the game by number. Those of the files have numbers made of their words, so files may grow and be sorted anew.
/// What players have changed is stored and wins over the files.
/// </summary>
sealed class QuestionPool
{
    const int FirstOfPlayers = 1_000_000_000;

    /// <summary>One in so many stays back for the residents, who pass it off as their own work.</summary>
    const int HeldBack = 10;

    static readonly Lazy<IReadOnlyList<Question>> Files = new(() => Number(QuestionStore.Read(Path.Combine(AppContext.BaseDirectory, "Questions", "Data"))));

    /// <summary>Guess questions that ask the same in English: they are found by topic and number.</summary>
    static readonly Lazy<ILookup<string, (int Topic, int Good)>> Translations = new(() => File.ReadLines(Path.Combine(AppContext.BaseDirectory, "Questions", "Translations.txt"))
        .Where(line => !line.StartsWith('#')).Select(line => line.Split(' '))
        .SelectMany(words => words.Skip(2), (words, language) => (language, (int.Parse(words[0]), int.Parse(words[1])))).ToLookup(one => one.language, one => one.Item2));

    readonly Dictionary<int, Question> all;
    readonly Dictionary<int, KeptQuestion> kept;
    readonly Documents<KeptQuestion> rows;
    readonly bool holdsBack;

    public QuestionPool(Realm realm)
    {
        holdsBack = realm.Options.Company;
        all = Files.Value.ToDictionary(question => question.Id);
        rows = realm.Database.Open<KeptQuestion>("questions", FirstOfPlayers);
        kept = rows.All("id > 0").ToDictionary(row => row.Id);
        foreach (var row in kept.Values)
        {
            if (row.Now is null) all.Remove(row.Id);
            else all[row.Id] = row.Now;
        }
        Store = new QuestionStore(all.Values.Where(question => !IsHeldBack(question)));
    }

    /// <summary>What matches ask.</summary>
    public QuestionStore Store { get; }

    /// <summary>The language in whose pool a player writes; the international players share the English one.</summary>
    public static string LanguageOf(Players.Player player) => Players.Languages.Ids[player.Language] is var id && id is "xe" or "" ? QuestionStore.English : id;

    public Question? Find(int id) => all.GetValueOrDefault(id);

    public IEnumerable<Question> In(string language) => all.Values.Where(question => question.Language == language);

    /// <summary>Questions of a language with what they are in English.</summary>
    public IEnumerable<(Question Own, Question English)> Translated(string language)
    {
        var (own, english) = (Guesses(language), Guesses(QuestionStore.English));
        foreach (var place in Translations.Value[language])
            if (own[place].ToArray() is [var question] && english[place].ToArray() is [var translation]) yield return (question, translation);

        ILookup<(int, int), Question> Guesses(string spoken) => In(spoken).Where(question => question.IsGuess).ToLookup(question => (question.Topic, question.Good));
    }

    /// <summary>No match has asked it yet, so it may pass for somebody's new work.</summary>
    public bool IsHeldBack(Question question) => holdsBack && question.Id % HeldBack == 0 && question.Id < FirstOfPlayers && !kept.ContainsKey(question.Id);

    public bool HasTwin(Question question) => question.Letters is var letters && In(question.Language).Any(other => other.Id != question.Id && other.Letters == letters);

    /// <summary>The question that shares most words with this one.</summary>
    public Question? Nearest(Question question)
    {
        var words = Words(question);
        return In(question.Language).Where(other => other.IsGuess == question.IsGuess && other.Id != question.Id).MaxBy(other => Words(other).Count(words.Contains));

        static HashSet<string> Words(Question question) => [.. question.Text.ToLowerInvariant().Split(' ').Where(word => word.Length > 3)];
    }

    /// <summary>Puts a version into the game: a new question, or a better one in the place of the old.</summary>
    public Question Publish(Question question)
    {
        if (question.Id == 0) question = question with { Id = rows.Add(new KeptQuestion()).Id };
        Keep(question.Id, question);
        Store.Add(question);
        return question;
    }

    public void Remove(int id) => Keep(id, null);

    void Keep(int id, Question? now)
    {
        if (all.Remove(id, out var old)) Store.Remove(old);
        if (now is not null) all[id] = now;
        if (!kept.TryGetValue(id, out var row))
        {
            row = rows.Find(id) ?? new KeptQuestion { Id = id };
            rows.Include([row]);
            kept[id] = row;
        }
        row.Now = now;
        rows.Save(row);
    }

    static List<Question> Number(IEnumerable<Question> questions)
    {
        var taken = new HashSet<int>();
        return [.. questions.Select(question =>
        {
            var number = 2166136261u;
            foreach (var letter in $"{question.Language}/{question.Topic}/{question.Text}") number = (number ^ letter) * 16777619;
            var id = (int)(number % (FirstOfPlayers - 1)) + 1;
            while (!taken.Add(id)) id = id % (FirstOfPlayers - 1) + 1;
            return question with { Id = id };
        })];
    }
}
