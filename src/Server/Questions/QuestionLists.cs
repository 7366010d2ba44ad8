using System.Text.Json.Nodes;
using Vexillora.Server.Net;
using Vexillora.Server.Players;

namespace Vexillora.Server.Questions;

/// <summary>
/// Lists of questions about one subject, such as the sea, that players can choose for their matches. Each season features one list.
/// </summary>
sealed class QuestionLists(Realm realm, QuestionPool pool)
{
    /// <summary>
    /// Id and name of each question list. In the question files, a line such as "@ sea" adds a question to the list with this name.
    /// </summary>
    static readonly (int Id, string Word)[] lists = [(1, "crown"), (2, "sea"), (3, "sky"), (4, "table")];

    /// <summary>Id of the list that is featured this season.</summary>
    public int OfSeason => lists[realm.Calendar.SeasonNumber % lists.Length].Id;

    /// <summary>Ids of all lists, starting with the one that is featured this season.</summary>
    public IEnumerable<int> FromSeasonOn => lists.Select(list => list.Id).OrderBy(id => id != OfSeason);

    public string NameOf(int id, Player reader) => Sentences.In(reader, "list " + lists.First(list => list.Id == id).Word);

    /// <summary>Returns the questions of a list in all languages; none if the list doesn't exist.</summary>
    public IReadOnlyList<Question> Of(int id) => lists.FirstOrDefault(list => list.Id == id).Word is { } word ? pool.Store.OfList(word) : [];

    [Command("qlists")]
    public string List(Call call)
    {
        call.SendAfterReply(call.Player, new Message(new JsonObject
        {
            ["type"] = "qlists",
            ["list"] = new JsonArray([.. lists.Select(list => new JsonObject { ["id"] = list.Id, ["name"] = NameOf(list.Id, call.Player) })]),
        }));
        return "";
    }
}
