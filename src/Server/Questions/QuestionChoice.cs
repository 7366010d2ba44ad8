using Vexillora.Server.Library;
using Vexillora.Server.Players;

namespace Vexillora.Server.Questions;

/// <summary>Which questions a player wants for a match that he creates.</summary>
sealed record Wish(int Topics)
{
    /// <summary>Whether to ask questions that the player has written himself.</summary>
    public bool Own { get; init; }

    /// <summary>Whether to ask the public question list that is featured this season.</summary>
    public bool OfSeason { get; init; }

    /// <summary>Id of a public question list; 0 for none.</summary>
    public int List { get; init; }

    /// <summary>Percentage of the questions that come from the chosen public list.</summary>
    public int Weight { get; init; } = 100;
}

/// <summary>Finds the questions that a player wants for a match.</summary>
sealed class QuestionChoice(PrivateQuestions own, Collections collections)
{
    /// <summary>Creates a source with the wanted questions. Returns an error code for the client if there are none, otherwise an empty text.</summary>
    public string Settle(Player player, Wish wish, out QuestionSource source)
    {
        source = new QuestionSource { Topics = wish.Topics, IsOwn = wish.Own };
        if (!wish.Own && !wish.OfSeason && wish.List == 0) return (wish.Topics & QuestionStore.EveryTopic) == 0 ? "invalid_themes" : "";

        List<IReadOnlyList<Question>> shelves = [];
        if (wish.Own) shelves.Add(own.Of(player));
        if (wish.OfSeason) shelves.Add(collections.Of(collections.OfSeason));
        if (wish.Own && shelves[0].Count == 0) return "invalid_private_questions";
        if (wish.List != 0 && collections.Of(wish.List).Count == 0) return "invalid_public_questions";

        // All sources get the same percentage. The topics together count as one source.
        var share = 100 / (shelves.Count + (wish.Topics == 0 ? 0 : 1));
        source = source with
        {
            Shelves = wish.List != 0 ? [(collections.Of(wish.List), Math.Clamp(wish.Weight, 0, 100))]
                : [.. shelves.Select((questions, place) => (questions, place == shelves.Count - 1 && wish.Topics == 0 ? 100 : share))],
        };
        return "";
    }
}
