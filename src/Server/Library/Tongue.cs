using Vexillora.Server.Questions;

namespace Vexillora.Server.Library;

/// <summary>
/// Tells whether a translation into English is half done. Names may stay as they are; small words that English doesn't know tell
/// that something was forgotten.
/// </summary>
sealed class Tongue(QuestionPool pool)
{
    /// <summary>A word that so many questions have is no name, and one that is so much rarer in English belongs to the other language.</summary>
    const int Common = 5, Rarer = 10;

    public bool IsHalfDone(Question old, Question translation)
    {
        var (own, english) = (Count(old.Language), Count(QuestionStore.English));
        string[] kept = [.. translation.Answers.Intersect(old.Answers)];
        return Small(translation.Text).Any(word => IsForeign(word, Common)) || kept.SelectMany(Small).Any(word => IsForeign(word, 1))
            || kept.Count(answer => IsArticle(answer.Split(' ')[0].ToLowerInvariant())) > 1; // one may be a name, such as "El Greco"

        bool IsForeign(string word, int least) => own.Words.GetValueOrDefault(word) >= least && !english.Words.ContainsKey(word);

        bool IsArticle(string word) => own.Words.GetValueOrDefault(word) is >= Common and var often
            && (long)often * english.Questions > (long)Rarer * english.Words.GetValueOrDefault(word) * own.Questions;
    }

    /// <summary>What a language writes small, and how often.</summary>
    (Dictionary<string, int> Words, int Questions) Count(string language)
    {
        Question[] all = [.. pool.In(language)];
        return (all.SelectMany(question => question.Answers.Append(question.Text)).SelectMany(Small).CountBy(word => word).ToDictionary(), all.Length);
    }

    static IEnumerable<string> Small(string text) => text.Split(QuestionForm.Gaps).Where(word => word != "" && char.IsLower(word[0]));
}
