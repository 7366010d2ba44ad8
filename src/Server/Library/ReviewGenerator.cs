using Vexillora.Server.Matches;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Vexillora.Server.Simulation;

namespace Vexillora.Server.Library;

/// <summary>Generates exercises for players when no real question waits for a review. Many contain a mistake that players should find.</summary>
sealed class ReviewGenerator(Realm realm, QuestionPool pool)
{
    /// <summary>On average, players should reject the question in one of this many exercises (reviews that the server has generated).</summary>
    const int FaultInterval = 3;

    /// <summary>
    /// Mistakes that a question can contain: swapped answers, a misspelt word, the wrong topic, a wrong number, or a copy of an existing
    /// question.
    /// </summary>
    public static readonly string[] Faults = ["swap", "letter", "topic", "number", "twin"];

    readonly Random random = realm.Options.Seed is { } seed ? new Random(seed) : new Random();

    /// <summary>
    /// Generates an exercise in which the player reviews a question; null if no question is suitable. Only tests set the optional parameters.
    /// </summary>
    /// <param name="kind">Kind of review, such as "testing" (of a new question); see <see cref="QuestionReview.Kind"/>.</param>
    /// <param name="questionKind">1 for a multiple-choice question, 2 for an estimation question, 0 for any.</param>
    /// <param name="fault">Mistake in the question; see <see cref="Faults"/>. If empty, chance decides whether there is one.</param>
    /// <param name="reason">Reason for the review, "global" or "unfit"; see <see cref="QuestionReview.Reason"/>. If empty, chance decides.</param>
    public QuestionReview? Create(string kind, Player reader, int questionKind = 0, string fault = "", string reason = "")
    {
        if (!realm.Options.ComputerPlayersAct) return null;
        var language = QuestionPool.LanguageOf(reader);
        if (kind == "reading") return reader.Has(PlayerFlags.Translator) ? CreateTranslation(reader, language, fault) : null;
        if (Pick(language, questionKind) is not { } truth) return null;
        var author = ComputerPlayers.First + random.Next(ComputerPlayers.Count);
        var isFaulty = fault != "" || random.Next(FaultInterval) == 0;
        if (fault == "") fault = random.Pick<string>(truth.IsGuess ? ["number", "letter", "topic"] : ["swap", "letter", "topic"]);
        var spoilt = Spoil(truth, fault);
        var review = new QuestionReview { Kind = kind, Language = language, Old = truth, Truth = truth, IsLent = !pool.IsHeldBack(truth) };
        switch (kind)
        {
            case "dupling":
                review.Writer = author;
                review.Old = pool.FindMostSimilar(truth) ?? truth;
                review.New = isFaulty ? review.Old with { Id = 0 } : truth;
                review.Right = isFaulty ? "unfit" : "oldgood";
                return review;
            case "testing":
                review.Writer = author;
                (review.Old, review.Right) = isFaulty ? (spoilt, "notgood") : (truth, "oldgood");
                return review;
            case "marking" when IsTranslationNeeded():
                (review.Reason, review.Truth) = ("global", null);
                return review;
            case "marking":
                (review.Old, review.Writer) = (spoilt, author);
                return review;
            case "voting" when reason == "unfit" || reason == "" && random.Next(4) == 0:
                review.Reason = "unfit";
                review.Marker = author;
                review.New = truth;
                review.Comment = Sentences.In(reader, "library unfit");
                review.Right = "oldgood";
                review.IsLent = true;
                return review;
            case "voting":
                review.Reason = "newgood";
                review.Marker = author;
                review.Comment = Sentences.In(reader, "library " + fault);
                review.IsLent = true;
                SetVersions();
                return review;
            case "rating":
                review.Marker = author;
                review.IsLent = true;
                SetVersions();
                return review;
            default: return null;
        }

        bool IsTranslationNeeded()
        {
            if (reason != "") return reason == "global";
            return reader.Has(PlayerFlags.Translator) && language != QuestionStore.English && random.Next(2) == 0;
        }

        void SetVersions()
        {
            review.Old = isFaulty ? truth : spoilt;
            review.New = isFaulty ? spoilt : truth;
            review.Right = isFaulty ? "oldgood" : "newgood";
        }
    }

    /// <summary>Generates an exercise in which the player checks the English translation of a question; null if no question is suitable.</summary>
    /// <param name="fault">
    /// Mistake in the translation: "letter" (a misspelt word) or "number" (a wrong answer). If empty, chance decides whether there is one.
    /// </param>
    public QuestionReview? CreateTranslation(Player reader, string language, string fault = "")
    {
        var unread = pool.FindTranslated(language).Where(pair => !reader.Library.Read.Contains(pair.Own.Id)).ToList();
        if (!realm.Options.ComputerPlayersAct || unread.Count == 0) return null;
        var (own, english) = random.Pick(unread);
        reader.Library.Read.Add(own.Id);
        var isFaulty = fault != "" || random.Next(FaultInterval) == 0;
        if (fault == "") fault = random.Pick<string>(["number", "letter"]);
        return new QuestionReview
        {
            Kind = "reading", Language = language, Reason = "global", Marker = ComputerPlayers.First + random.Next(ComputerPlayers.Count), IsLent = true,
            Old = own, New = isFaulty ? Spoil(english, fault) : english, Right = isFaulty ? "unfit" : "oldgood",
        };
    }

    /// <summary>Returns a random question; null if there is none.</summary>
    /// <param name="kind">1 for a multiple-choice question, 2 for an estimation question, 0 for any.</param>
    Question? Pick(string language, int kind)
    {
        var all = pool.OfLanguage(language).Where(question => kind == 0 || QuestionForm.KindOf(question) == kind).ToList();
        if (all.Count == 0) return null;
        var fresh = all.Where(pool.IsHeldBack).ToList(); // players don't know these from matches
        return random.Pick(fresh.Count > 0 ? fresh : all);
    }

    /// <summary>Returns a copy of a question with the given mistake (see Faults), such as two swapped letters.</summary>
    Question Spoil(Question question, string fault)
    {
        switch (fault)
        {
            case "swap" when !question.IsGuess: return question with { Answers = [question.Answers[1], question.Answers[0], .. question.Answers.Skip(2)] };
            case "number" when question.IsGuess: return question with { Good = question.Good + Math.Max(1, question.Good / 10) };
            case "topic": return question with { Topic = question.Topic % QuestionStore.Topics + 1 };
        }
        // Swaps two letters in the middle of the longest word.
        var word = question.Text.Split(' ').MaxBy(word => word.Length)!;
        bool CanSwap(int i) => i + 1 < word.Length && word[i] != word[i + 1] && char.IsLetter(word[i]) && char.IsLetter(word[i + 1]);
        var index = Enumerable.Range(1, Math.Max(1, word.Length - 2)).Where(CanSwap).DefaultIfEmpty(-1).Last();
        if (index < 0) return question with { Text = question.Text.TrimEnd('?') };
        var misspelt = $"{word[..index]}{word[index + 1]}{word[index]}{word[(index + 2)..]}";
        return question with { Text = question.Text.Replace(word, misspelt) };
    }
}
