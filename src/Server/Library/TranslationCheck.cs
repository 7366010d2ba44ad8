using Vexillora.Server.Questions;

namespace Vexillora.Server.Library;

/// <summary>
/// Recognizes incomplete translations into English. Names may stay as they are, but lower-case words that English questions never use were
/// forgotten.
/// </summary>
sealed class TranslationCheck(QuestionPool pool)
{
    /// <summary>
    /// A word that occurs <see cref="Common"/> times or more isn't a name. One that is <see cref="Rarer"/> times less frequent in English
    /// belongs to the other language.
    /// </summary>
    const int Common = 5, Rarer = 10;

    public bool IsHalfDone(Question old, Question translation)
    {
        var (own, english) = (Count(old.Language), Count(QuestionStore.English));
        string[] kept = [.. translation.Answers.Intersect(old.Answers)];
        return Small(translation.Text).Any(word => IsForeign(word, Common)) || kept.SelectMany(Small).Any(word => IsForeign(word, 1))
            || kept.Count(answer => IsArticle(answer.Split(' ')[0].ToLowerInvariant())) > 1; // a single one may be a name, such as "El Greco"

        bool IsForeign(string word, int least) => own.Words.GetValueOrDefault(word) >= least && !english.Words.ContainsKey(word);

        bool IsArticle(string word) => own.Words.GetValueOrDefault(word) is >= Common and var often
            && (long)often * english.Questions > (long)Rarer * english.Words.GetValueOrDefault(word) * own.Questions;
    }

    /// <summary>Counts the lower-case words in all questions of a language.</summary>
    (Dictionary<string, int> Words, int Questions) Count(string language)
    {
        Question[] all = [.. pool.In(language)];
        return (all.SelectMany(question => question.Answers.Append(question.Text)).SelectMany(Small).CountBy(word => word).ToDictionary(), all.Length);
    }

    static IEnumerable<string> Small(string text) => text.Split(QuestionForm.Gaps).Where(word => word != "" && char.IsLower(word[0]));
}
