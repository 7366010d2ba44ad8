using System.Text.Json.Nodes;
using Vexillora.Server.Direction;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Library;

/// <summary>Puts certain tasks before a player.</summary>
sealed class LibraryOrders(Realm realm, ReviewDesk desk, Scribes scribes)
{
    /// <summary>
    /// What waits for "userid" next: "kind" (marking, voting, dupling, reading, testing, rating), "qtype" (1 choice, 2 guess), "reason" (newgood, unfit,
    /// global) and "fault" (swap, letter, topic, number, twin). The answer names its number.
    /// </summary>
    [Order("task")]
    public JsonObject Task(Order order)
    {
        var (player, kind) = (order.Player, order.Text("kind"));
        if (!Case.Kinds.ContainsKey(kind)) throw new ArgumentException($"There is no kind \"{kind}\", but {string.Join(", ", Case.Kinds.Keys)}.");
        var language = QuestionPool.LanguageOf(player);
        var written = (kind == "reading"
            ? scribes.Translate(player, language == QuestionStore.English ? "de" : language, order.Text("fault")) // English needs none, but its page wants to be seen
            : scribes.Write(kind, player, order.Number("qtype"), order.Text("fault"), order.Text("reason")))
            ?? throw new ArgumentException("Residents, who write such tasks, are switched off, or they have no more.");
        desk.Hand(player, desk.Open(written)!);
        realm.TellMyData(player);
        return new JsonObject { ["qid"] = written.Id };
    }

    /// <summary>Somebody whom the library lets in, and who hasn't done anything there yet.</summary>
    [Example("reader")]
    public static void Reader(Player player) => (player.Soldier, player.Season.Points, player.Season.Best, player.Library) = (11, 60_000, 60_000, new LibraryCard());
}
