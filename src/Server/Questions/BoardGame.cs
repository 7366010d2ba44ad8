using System.Text.Json.Nodes;
using Vexillora.Server.Net;
using Vexillora.Server.Players;

namespace Vexillora.Server.Questions;

/// <summary>
/// Provides the questions for a real board game, whose players read them on the screen. During a season, a player gets no question twice until he has
/// had all of them.
/// </summary>
sealed class BoardGame(Realm realm, QuestionLists questionLists)
{
    /// <summary>Number by which clients request a multiple-choice question.</summary>
    const int Choice = 1;

    /// <summary>Number by which clients request an estimation question, whose answer is a number.</summary>
    const int Guess = 2;

    /// <summary>Adds the name of this season's question list to the reply. Each list is about one subject, such as the sea.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("season_qlist_info")]
    public string AddListName(Call call)
    {
        call.Reply["qlistname"] = questionLists.NameOf(questionLists.OfSeason, call.Player);
        return "";
    }

    /// <summary>Sends the player the next question for the real board game, whose players read the questions on the screen.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("season_qlist_question")]
    public string Ask(Call call)
    {
        var (player, kind) = (call.Player, call.Request.Number("qtype"));
        if (kind is not (Choice or Guess) || !player.Has(PlayerFlags.BoardGame)) return "season_qlist_unavailable";
        var language = Languages.Ids[player.Language];
        var all = QuestionsFor(language, kind, player);
        if (all.Count == 0)
        {
            language = QuestionStore.English;
            all = QuestionsFor(language, kind, player);
        }
        if (all.Count == 0) return "season_qlist_unavailable";

        var key = $"{questionLists.OfSeason}{language}{kind}";
        var asked = player.BoardGame.GetValueOrDefault(key);
        player.BoardGame[key] = asked + 1;
        realm.Players.Save(player);
        call.SendAfterReply(player, CreateMessage(all[asked % all.Count], kind));
        return "";
    }

    /// <summary>
    /// Returns the questions of one kind for a real board game, those of this season's list first. Their random order stays the same for each player.
    /// </summary>
    /// <param name="kind"><see cref="Choice"/> for multiple-choice questions, <see cref="Guess"/> for estimation questions.</param>
    List<Question> QuestionsFor(string language, int kind, Player player) => [.. questionLists.FromSeasonOn.SelectMany(list =>
    {
        Question[] questions = [.. questionLists.Of(list).Where(question => question.Language == language && question.IsGuess == (kind == Guess))];
        new Random(player.Id).Shuffle(questions);
        return questions;
    }).Distinct()];

    /// <summary>Creates the message with a question. "kind" is Choice (with answers to choose from) or Guess (a number).</summary>
    static Message CreateMessage(Question question, int kind)
    {
        var message = new JsonObject { ["type"] = "season_qlist_question", ["qtype"] = kind, ["question"] = question.Text };
        if (kind == Guess) message["good"] = question.Good;
        else foreach (var (index, answer) in question.Answers.Index()) message["a" + (index + 1)] = answer;
        return new Message(message);
    }
}
