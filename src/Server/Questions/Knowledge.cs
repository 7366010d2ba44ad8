using Vexillora.Server.Data;

namespace Vexillora.Server.Questions;

/// <summary>How many people have answered a question, and how many of them knew it.</summary>
sealed class Known : Document
{
    public int Question { get; set; }
    public int Asked { get; set; }
    public int Right { get; set; }
}

/// <summary>Counts who knows what. By it the questions fall into four quarters, from easy to hard.</summary>
sealed class Knowledge(Realm realm, QuestionPool pool)
{
    const int Quarters = 4;

    readonly Documents<Known> counts = realm.Database.Open<Known>("knowledge", firstId: 1, "Question");

    public void Count(Question question, bool isRight)
    {
        var count = counts.First("Question = $question", ("$question", question.Id)) ?? counts.Add(new Known { Question = question.Id });
        count.Asked++;
        if (isRight) count.Right++;
        counts.Save(count);
    }

    /// <summary>The questions of a quarter, 1 to 4, from each topic in each language alike. One that nobody has met yet is in the middle.</summary>
    public IReadOnlyList<Question> Quarter(int number)
    {
        var shares = counts.All("id > 0").ToDictionary(count => count.Question, count => (count.Right + 1.0) / (count.Asked + 2));
        return [.. pool.Store.Shelves.SelectMany(shelf => shelf.OrderByDescending(question => shares.GetValueOrDefault(question.Id, .5))
            .Skip(shelf.Count * (number - 1) / Quarters).Take(shelf.Count * number / Quarters - shelf.Count * (number - 1) / Quarters))];
    }
}
