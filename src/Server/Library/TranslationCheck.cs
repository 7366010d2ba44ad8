using Vexillora.Server.Questions;

namespace Vexillora.Server.Library;

/// <summary>Recognizes incomplete translations into English, which still contain words of the original language. Names may stay as they are.</summary>
sealed class TranslationCheck(QuestionPool pool)
{
    /// <summary>Number of times that a word must occur in the questions of a language to count as a normal word, not as a name.</summary>
    const int MinOccurrences = 5;

    /// <summary>
    /// A word counts as a foreign article, such as the Spanish "el", if it is this many times as frequent in the original language as in English.
    /// </summary>
    const int MinRatio = 10;

    /// <summary>Whether a translation still contains words of the original language.</summary>
    public bool IsHalfDone(Question old, Question translation)
    {
        var (own, english) = (Count(old.Language), Count(QuestionStore.English));
        string[] kept = [.. translation.Answers.Intersect(old.Answers)];
        if (LowerCaseWords(translation.Text).Any(word => IsForeign(word, MinOccurrences))) return true;
        if (kept.SelectMany(LowerCaseWords).Any(word => IsForeign(word, 1))) return true;
        // Two answers that begin with a foreign article are untranslated. A single one may be a name, such as "El Greco".
        return kept.Count(answer => IsArticle(answer.Split(' ')[0].ToLowerInvariant())) > 1;

        bool IsForeign(string word, int minCount) => own.Words.GetValueOrDefault(word) >= minCount && !english.Words.ContainsKey(word);

        bool IsArticle(string word)
        {
            var occurrences = own.Words.GetValueOrDefault(word);
            var inEnglish = english.Words.GetValueOrDefault(word);
            return occurrences >= MinOccurrences && (long)occurrences * english.Questions > (long)MinRatio * inEnglish * own.Questions;
        }
    }

    /// <summary>Counts how often each lower-case word occurs in the questions of a language, and the number of these questions.</summary>
    (Dictionary<string, int> Words, int Questions) Count(string language)
    {
        Question[] all = [.. pool.OfLanguage(language)];
        return (all.SelectMany(question => question.Answers.Append(question.Text)).SelectMany(LowerCaseWords).CountBy(word => word).ToDictionary(), all.Length);
    }

    static IEnumerable<string> LowerCaseWords(string text) => text.Split(QuestionForm.WordSeparators).Where(word => word != "" && char.IsLower(word[0]));
}
