using System.Text.Json.Nodes;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;
using Vexillora.Server.Testing;

namespace Vexillora.Server.Library;

/// <summary>Lets tests give a player a certain question to review.</summary>
sealed class LibraryTestOrders(Realm realm, ReviewManager reviews, ReviewGenerator generator)
{
    /// <summary>Gives a player a question to review, and returns the id of the review. Testing/SCRIPTS.md explains the parameters.</summary>
    [TestOrder("task")]
    public JsonObject AssignReview(TestOrder order)
    {
        var (player, kind) = (order.Player, order.Text("kind"));
        if (!QuestionReview.Kinds.ContainsKey(kind)) throw new ArgumentException($"There is no kind \"{kind}\", but {string.Join(", ", QuestionReview.Kinds.Keys)}.");
        var language = QuestionPool.LanguageOf(player);
        var review = kind == "reading"
            // The player checks a translation into English, so an English player gets a German question.
            ? generator.CreateTranslation(player, language == QuestionStore.English ? "de" : language, order.Text("fault"))
            : generator.Create(kind, player, order.Number("qtype"), order.Text("fault"), order.Text("reason"));
        if (review is null) throw new ArgumentException("Computer players, who write such tasks, are switched off, or they have no more.");
        reviews.Assign(player, reviews.Open(review)!);
        realm.RollOverAndSendMyData(player);
        return new JsonObject { ["qid"] = review.Id };
    }

    /// <summary>Prepares a player for tests: he may review questions, but hasn't done so yet.</summary>
    [Example("reader")]
    public static void Reader(Player player)
    {
        player.Soldier = 11;
        player.Season.Points = 60_000;
        player.Season.Best = 60_000;
        player.Library = new LibraryCard();
    }
}
