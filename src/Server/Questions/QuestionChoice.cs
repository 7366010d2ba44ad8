using Vexillora.Server.Library;
using Vexillora.Server.Players;

namespace Vexillora.Server.Questions;

/// <summary>Settings by which a player chooses the questions of a match that he creates.</summary>
/// <param name="Topics">Topics of the game from which questions are asked, as a bit mask, whose lowest bit stands for topic 1; 0 for none.</param>
sealed record QuestionSettings(int Topics)
{
    /// <summary>Whether to ask questions that the player has written himself.</summary>
    public bool Own { get; init; }

    /// <summary>Whether to ask questions from this season's question list (about one subject, such as the sea).</summary>
    public bool OfSeason { get; init; }

    /// <summary>Id of the question list (about one subject, such as the sea) from which questions are asked; 0 for none.</summary>
    public int List { get; init; }

    /// <summary>Percentage of the questions that come from the chosen question list.</summary>
    public int Weight { get; init; } = 100;
}

/// <summary>Finds the questions that a player wants for a match.</summary>
sealed class QuestionChoice(PrivateQuestions privateQuestions, QuestionLists questionLists)
{
    /// <summary>Creates a source with the wanted questions. Returns an error code for the client if there are none, otherwise an empty text.</summary>
    public string CreateSource(Player player, QuestionSettings settings, out QuestionSource source)
    {
        source = new QuestionSource { Topics = settings.Topics, IsOwn = settings.Own };
        if (!settings.Own && !settings.OfSeason && settings.List == 0) return (settings.Topics & QuestionStore.EveryTopic) == 0 ? "invalid_themes" : "";

        List<IReadOnlyList<Question>> groups = [];
        if (settings.Own) groups.Add(privateQuestions.Of(player));
        if (settings.OfSeason) groups.Add(questionLists.Of(questionLists.OfSeason));
        if (settings.Own && groups[0].Count == 0) return "invalid_private_questions";
        if (settings.List != 0 && questionLists.Of(settings.List).Count == 0) return "invalid_public_questions";

        source = source with
        {
            Groups = settings.List != 0
                ? [(questionLists.Of(settings.List), Math.Clamp(settings.Weight, 0, 100))]
                : [.. groups.Select((questions, index) => (questions, PercentageOf(index)))],
        };
        return "";

        int PercentageOf(int index)
        {
            var takesRest = index == groups.Count - 1 && settings.Topics == 0;
            // All sources get the same percentage. The topics together count as one source.
            return takesRest ? 100 : 100 / (groups.Count + (settings.Topics == 0 ? 0 : 1));
        }
    }
}
