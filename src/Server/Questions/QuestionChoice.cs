using Vexillora.Server.Library;
using Vexillora.Server.Players;

namespace Vexillora.Server.Questions;

/// <summary>What the creator of a match has chosen to be asked about. Rooms, mass duels and tournaments hand it to their plans.</summary>
sealed record Wish(int Topics)
{
    public bool Own { get; init; }
    public bool OfSeason { get; init; }

    /// <summary>A public list, 0 for none, and how many of a hundred questions shall come from it.</summary>
    public int List { get; init; }
    public int Weight { get; init; } = 100;
}

/// <summary>Turns a player's wish into a source of questions.</summary>
sealed class QuestionChoice(PrivateQuestions own, Collections collections)
{
    /// <summary>The client's word for what can't be had, or "". Without any topic something else must be chosen.</summary>
    public string Settle(Player player, Wish wish, out QuestionSource source)
    {
        source = new QuestionSource { Topics = wish.Topics, IsOwn = wish.Own };
        if (!wish.Own && !wish.OfSeason && wish.List == 0) return (wish.Topics & QuestionStore.EveryTopic) == 0 ? "invalid_themes" : "";

        List<IReadOnlyList<Question>> shelves = [];
        if (wish.Own) shelves.Add(own.Of(player));
        if (wish.OfSeason) shelves.Add(collections.Of(collections.OfSeason));
        if (wish.Own && shelves[0].Count == 0) return "invalid_private_questions";
        if (wish.List != 0 && collections.Of(wish.List).Count == 0) return "invalid_public_questions";

        // Topics beside other sources are one more of them, and all take even shares.
        var share = 100 / (shelves.Count + (wish.Topics == 0 ? 0 : 1));
        source = source with
        {
            Shelves = wish.List != 0 ? [(collections.Of(wish.List), Math.Clamp(wish.Weight, 0, 100))]
                : [.. shelves.Select((questions, place) => (questions, place == shelves.Count - 1 && wish.Topics == 0 ? 100 : share))],
        };
        return "";
    }
}
