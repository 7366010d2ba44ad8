using System.Text.Json.Nodes;
using Vexillora.Server.Data;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Library;

/// <summary>A question that a player has written for his own matches.</summary>
sealed class OwnQuestion : Document
{
    public int Owner { get; set; }
    public bool IsActive { get; set; }
    public Question Question { get; set; } = null!;
}

/// <summary>
/// Stores the questions that players write for their own matches. Players keep these questions even if they may no longer write new ones, for example
/// because they are no longer VIPs (paying players).
/// </summary>
sealed class PrivateQuestions(Realm realm, ReviewManager reviews)
{
    const int MaxQuestions = 100;

    readonly Documents<OwnQuestion> documents = realm.Database.Open<OwnQuestion>("own_questions", firstId: 1, "Owner");

    /// <summary>Returns the questions that the player has written for his own matches, without those that he has switched off.</summary>
    public IReadOnlyList<Question> Of(Player player) => [.. AllOf(player).Where(own => own.IsActive).Select(own => own.Question)];

    List<OwnQuestion> AllOf(Player player) => documents.All("Owner = $owner ORDER BY id", ("$owner", player.Id));

    OwnQuestion? Find(Player player, int id) => documents.Find(id) is { } own && own.Owner == player.Id ? own : null;

    /// <summary>
    /// Sends the player a message with the numbers of his own multiple-choice and estimation questions that are switched on. Returns "" (no error).
    /// </summary>
    [Command("qpriv_count")]
    public string Count(Call call)
    {
        var active = Of(call.Player);
        call.SendAfterReply(call.Player, new Message(new JsonObject
        {
            ["type"] = "qpriv_count",
            ["active_mcq"] = active.Count(question => !question.IsGuess),
            ["active_gq"] = active.Count(question => question.IsGuess),
        }));
        return "";
    }

    /// <summary>Sends the player all questions that he has written for his own matches. Returns "" (no error).</summary>
    [Command("qpriv_list")]
    public string List(Call call)
    {
        var list = new JsonArray();
        foreach (var own in AllOf(call.Player))
        {
            var item = new JsonObject { ["id"] = own.Id, ["qtype"] = QuestionForm.KindOf(own.Question), ["active"] = own.IsActive };
            foreach (var (name, value) in QuestionForm.Write(own.Question))
                if (name != "theme") item[name] = value!.DeepClone();
            list.Add(item);
        }
        call.SendAfterReply(call.Player, new Message(new JsonObject { ["type"] = "qpriv", ["list"] = list }));
        return "";
    }

    /// <summary>Adds or replaces one of the player's own questions, or switches it on or off.</summary>
    /// <returns>An error code, or "" on success.</returns>
    [Command("qpriv_save")]
    public string Save(Call call)
    {
        var (player, request) = (call.Player, call.Request);
        if (!reviews.CanReview(player)) return "library_unopened";
        var (id, kind) = (request.Number("qid"), request.Number("qtype"));
        var own = Find(player, id);
        if (id != 0 && own is null) return "invalid_active";
        if (own is null && AllOf(player).Count >= MaxQuestions) return "private_question_limit_reached";
        var language = QuestionPool.LanguageOf(player);
        if (QuestionForm.Read(request, kind, QuestionSource.OwnTopic, language, out var question, own?.Question) is not "" and var error) return error;
        own ??= AllOf(player).Find(same => same.Question.HasSameContent(question)) // if the reply got lost, the client sends the same question again
            ?? documents.Add(new OwnQuestion { Owner = player.Id, Question = question });
        (own.Question, own.IsActive) = (question, request.Flag("active"));
        documents.Save(own);
        return "";
    }

    /// <summary>Deletes one of the questions that the player has written for his own matches. Returns an error code, or "" on success.</summary>
    [Command("qpriv_delete")]
    public string Delete(Call call)
    {
        if (Find(call.Player, call.Request.Number("qid")) is not { } own) return "invalid_qid";
        documents.Delete(own);
        return "";
    }
}
