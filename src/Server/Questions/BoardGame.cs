using System.Text.Json.Nodes;
using Vexillora.Server.Net;
using Vexillora.Server.Players;

namespace Vexillora.Server.Questions;

/// <summary>
/// Asks those who sit around the board game, from the list of the season and in their language. Each evening goes on where the
/// last one ended, so nothing is asked twice before all was asked.
/// </summary>
sealed class BoardGame(Realm realm, Collections collections)
{
    const int Choice = 1;
    const int Guess = 2;

    [Command("season_qlist_info")]
    public string Tell(Call call)
    {
        call.Reply["qlistname"] = collections.NameOf(collections.OfSeason, call.Player);
        return "";
    }

    [Command("season_qlist_question")]
    public string Ask(Call call)
    {
        var (player, kind) = (call.Player, call.Ask.Number("qtype"));
        if (kind is not (Choice or Guess) || !player.Has(Flags.BoardGame)) return "season_qlist_unavailable";
        var language = Languages.Ids[player.Language];
        var all = In(language, kind, player);
        if (all.Count == 0) all = In(language = QuestionStore.English, kind, player);
        if (all.Count == 0) return "season_qlist_unavailable";

        var key = $"{collections.OfSeason}{language}{kind}";
        var asked = player.BoardGame.GetValueOrDefault(key);
        player.BoardGame[key] = asked + 1;
        realm.Players.Save(player);
        call.List(player, Show(all[asked % all.Count], kind));
        return "";
    }

    /// <summary>In an order that can be found again. When the list of the season has been asked, the other lists follow.</summary>
    List<Question> In(string language, int kind, Player player) => [.. collections.FromSeasonOn.SelectMany(list =>
    {
        Question[] questions = [.. collections.Of(list).Where(question => question.Language == language && question.IsGuess == (kind == Guess))];
        new Random(player.Id).Shuffle(questions);
        return questions;
    }).Distinct()];

    static Message Show(Question question, int kind)
    {
        var message = new JsonObject { ["type"] = "season_qlist_question", ["qtype"] = kind, ["question"] = question.Text };
        if (kind == Guess) message["good"] = question.Good;
        else foreach (var (place, answer) in question.Answers.Index()) message["a" + (place + 1)] = answer;
        return new Message(message);
    }
}
