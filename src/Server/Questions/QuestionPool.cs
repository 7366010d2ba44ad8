using Vexillora.Server.Data;

namespace Vexillora.Server.Questions;

/// <summary>A question that players have written, changed or removed from the game.</summary>
sealed class KeptQuestion : Document
{
    /// <summary>Current version of the question; null if players have removed it from the game.</summary>
    public Question? Now { get; set; }
}

/// <summary>
/// All questions of the game, by id. They come from files, but the versions that players have changed are stored in the database and
/// replace them.
/// </summary>
sealed class QuestionPool
{
    /// <summary>Lowest id of the questions that players have written.</summary>
    const int FirstPlayerId = 1_000_000_000;

    /// <summary>One in this many questions is reserved for players' reviews. It isn't asked in matches, so that nobody knows it yet.</summary>
    const int HoldBackInterval = 10;

    static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "Questions");

    /// <summary>The questions that come with the game, in all languages. They are read from files when they are first needed.</summary>
    static readonly Lazy<IReadOnlyList<Question>> Files = new(() => AssignIds(QuestionStore.Read(Path.Combine(Folder, "Data"))));

    /// <summary>Estimation questions that also exist in English, by their own language. Each is identified by its topic and its answer.</summary>
    static readonly Lazy<ILookup<string, (int Topic, int Good)>> Translations = new(() => (
        from line in File.ReadLines(Path.Combine(Folder, "Translations.txt"))
        where !line.StartsWith('#')
        let words = line.Split(' ')
        from language in words.Skip(2)
        select (Language: language, Key: (int.Parse(words[0]), int.Parse(words[1])))).ToLookup(entry => entry.Language, entry => entry.Key));

    readonly Dictionary<int, Question> all;

    /// <summary>By question id: questions that players have written, changed or removed. They are stored in the database.</summary>
    readonly Dictionary<int, KeptQuestion> kept;

    readonly Documents<KeptQuestion> rows;
    /// <summary>Whether some questions are reserved for players' reviews, and aren't asked in matches.</summary>
    readonly bool holdsBack;

    public QuestionPool(Realm realm)
    {
        holdsBack = realm.Options.ComputerPlayersAct;
        all = Files.Value.ToDictionary(question => question.Id);
        rows = realm.Database.Open<KeptQuestion>("questions", FirstPlayerId);
        kept = rows.All("id > 0").ToDictionary(row => row.Id);
        foreach (var row in kept.Values)
        {
            if (row.Now is null) all.Remove(row.Id);
            else all[row.Id] = row.Now;
        }
        Store = new QuestionStore(all.Values.Where(question => !IsHeldBack(question)));
    }

    /// <summary>Questions that are asked in matches.</summary>
    public QuestionStore Store { get; }

    /// <summary>
    /// Returns the language of the questions that a player gets and writes. Players of the international English version share those of the American
    /// one.
    /// </summary>
    public static string LanguageOf(Players.Player player) => LanguageOf(player.Language);

    /// <summary>Returns the language of the questions for players with this language number (see <see cref="Languages"/>).</summary>
    public static string LanguageOf(int language)
    {
        var id = Languages.Ids[language];
        return id is "xe" or "" ? QuestionStore.English : id;
    }

    public Question? Find(int id) => all.GetValueOrDefault(id);

    public IEnumerable<Question> OfLanguage(string language) => all.Values.Where(question => question.Language == language);

    /// <summary>Returns the estimation questions of a language that also exist in English, each with its English version.</summary>
    public IEnumerable<(Question Own, Question English)> FindTranslated(string language)
    {
        var (own, english) = (Guesses(language), Guesses(QuestionStore.English));
        foreach (var key in Translations.Value[language])
            if (own[key].ToArray() is [var question] && english[key].ToArray() is [var translation]) yield return (question, translation);

        ILookup<(int, int), Question> Guesses(string spoken) =>
            OfLanguage(spoken).Where(question => question.IsGuess).ToLookup(question => (question.Topic, question.Good));
    }

    /// <summary>Whether the question is reserved for players' reviews, and isn't asked in matches.</summary>
    public bool IsHeldBack(Question question) => holdsBack && question.Id % HoldBackInterval == 0 && question.Id < FirstPlayerId && !kept.ContainsKey(question.Id);

    /// <summary>Whether the game has another question with the same text.</summary>
    public bool HasTwin(Question question)
    {
        var letters = question.Letters; // calculated only once
        return OfLanguage(question.Language).Any(other => other.Id != question.Id && other.Letters == letters);
    }

    /// <summary>Finds the question that has the most words in common with this one.</summary>
    public Question? FindMostSimilar(Question question)
    {
        var words = Words(question);
        var others = OfLanguage(question.Language).Where(other => other.IsGuess == question.IsGuess && other.Id != question.Id);
        return others.MaxBy(other => Words(other).Count(words.Contains));

        static HashSet<string> Words(Question question) => [.. question.Text.ToLowerInvariant().Split(' ').Where(word => word.Length > 3)];
    }

    /// <summary>Adds a new question to the game, or replaces the old version if the question has an id. Returns the question with its id.</summary>
    public Question Publish(Question question)
    {
        if (question.Id == 0) question = question with { Id = rows.Add(new KeptQuestion()).Id };
        SaveVersion(question.Id, question);
        Store.Add(question);
        return question;
    }

    public void Remove(int id) => SaveVersion(id, null);

    void SaveVersion(int id, Question? now)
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

    /// <summary>Gives each question from the files an id. The id is a hash of the text, so that it stays the same when other questions change.</summary>
    static List<Question> AssignIds(IEnumerable<Question> questions)
    {
        var taken = new HashSet<int>();
        return [.. questions.Select(question =>
        {
            var number = 2166136261u;
            foreach (var letter in $"{question.Language}/{question.Topic}/{question.Text}") number = (number ^ letter) * 16777619;
            var id = (int)(number % (FirstPlayerId - 1)) + 1;
            while (!taken.Add(id)) id = id % (FirstPlayerId - 1) + 1;
            return question with { Id = id };
        })];
    }
}
