using Vexillora.Server.Questions;

namespace Vexillora.Server.Library;

/// <summary>Recognizes incomplete translations into English, which still contain words of the original language. Names may stay as they are.</summary>
sealed class TranslationCheck(QuestionPool pool)
{
    /// <summary>
    /// How often a word must occur in the original language so that it isn't taken for a name, and by what factor it must be rarer in
    /// English questions to count as untranslated.
    /// </summary>
    const int Common = 5, Rarer = 10;

    public bool IsHalfDone(Question old, Question translation)
    {
        var (own, english) = (Count(old.Language), Count(QuestionStore.English));
        string[] kept = [.. translation.Answers.Intersect(old.Answers)];
        if (Small(translation.Text).Any(word => IsForeign(word, Common))) return true;
        if (kept.SelectMany(Small).Any(word => IsForeign(word, 1))) return true;
        return kept.Count(answer => IsArticle(answer.Split(' ')[0].ToLowerInvariant())) > 1; // a single one may be a name, such as "El Greco"

        bool IsForeign(string word, int least) => own.Words.GetValueOrDefault(word) >= least && !english.Words.ContainsKey(word);

        bool IsArticle(string word)
        {
            var often = own.Words.GetValueOrDefault(word);
            var inEnglish = english.Words.GetValueOrDefault(word);
            return often >= Common && (long)often * english.Questions > (long)Rarer * inEnglish * own.Questions;
        }
    }

    /// <summary>Counts the lower-case words in all questions of a language.</summary>
    (Dictionary<string, int> Words, int Questions) Count(string language)
    {
        Question[] all = [.. pool.In(language)];
        return (all.SelectMany(question => question.Answers.Append(question.Text)).SelectMany(Small).CountBy(word => word).ToDictionary(), all.Length);
    }

    static IEnumerable<string> Small(string text) => text.Split(QuestionForm.Gaps).Where(word => word != "" && char.IsLower(word[0]));
}
