using Vexillora.Server.Data;

namespace Vexillora.Server.Questions;

/// <summary>Number of times that a question was answered in matches, and number of correct answers.</summary>
sealed class AnswerCount : Document
{
    public int Question { get; set; }
    public int Asked { get; set; }
    public int Right { get; set; }
}

/// <summary>Counts the right answers to each multiple-choice question, and sorts the questions by difficulty.</summary>
sealed class QuestionDifficulty(Realm realm, QuestionPool pool)
{
    /// <summary>Number of groups into which the questions are divided by difficulty.</summary>
    const int Quarters = 4;

    readonly Documents<AnswerCount> counts = realm.Database.Open<AnswerCount>("knowledge", firstId: 1, "Question");

    public void Count(Question question, bool isRight)
    {
        var count = counts.First("Question = $question", ("$question", question.Id)) ?? counts.Add(new AnswerCount { Question = question.Id });
        count.Asked++;
        if (isRight) count.Right++;
        counts.Save(count);
    }

    /// <summary>
    /// Returns the questions of one difficulty from every topic and language. Questions without statistics are sorted as if half of the answers had
    /// been right.
    /// </summary>
    /// <param name="difficulty">1 for the easiest quarter of the questions, to 4 for the hardest.</param>
    public IReadOnlyList<Question> OfDifficulty(int difficulty)
    {
        var rightShares = counts.All("id > 0").ToDictionary(count => count.Question, count => (count.Right + 1.0) / (count.Asked + 2));
        return [.. pool.Store.Groups.SelectMany(group =>
        {
            var first = group.Count * (difficulty - 1) / Quarters;
            var end = group.Count * difficulty / Quarters;
            return group.OrderByDescending(question => rightShares.GetValueOrDefault(question.Id, .5)).Skip(first).Take(end - first);
        })];
    }
}
