using System.Text.Json.Nodes;
using Vexillora.Server.Net;
using Vexillora.Server.Players;

namespace Vexillora.Server.Questions;

/// <summary>Public lists of questions on something that no single topic covers. Each season brings another one to the fore.</summary>
sealed class Collections(Realm realm, QuestionPool pool)
{
    /// <summary>Their questions carry the word.</summary>
    static readonly (int Id, string Word)[] all = [(1, "crown"), (2, "sea"), (3, "sky"), (4, "table")];

    /// <summary>The list of this season.</summary>
    public int OfSeason => all[realm.Calendar.SeasonNumber % all.Length].Id;

    /// <summary>All lists, that of the season first.</summary>
    public IEnumerable<int> FromSeasonOn => all.Select(list => list.Id).OrderBy(id => id != OfSeason);

    public string NameOf(int id, Player reader) => Sentences.In(reader, "list " + all.First(list => list.Id == id).Word);

    /// <summary>Its questions in all languages; none when there is no such list.</summary>
    public IReadOnlyList<Question> Of(int id) => all.FirstOrDefault(one => one.Id == id).Word is { } word ? pool.Store.In(word) : [];

    [Command("qlists")]
    public string List(Call call)
    {
        call.List(call.Player, new Message(new JsonObject
        {
            ["type"] = "qlists",
            ["list"] = new JsonArray([.. all.Select(list => new JsonObject { ["id"] = list.Id, ["name"] = NameOf(list.Id, call.Player) })]),
        }));
        return "";
    }
}
