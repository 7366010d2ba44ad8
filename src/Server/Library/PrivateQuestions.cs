using System.Text.Json.Nodes;
using Vexillora.Server.Net;
using Vexillora.Server.Players;
using Vexillora.Server.Questions;

namespace Vexillora.Server.Library;

/// <summary>Questions that players keep for their own matches. Nobody can write any yet, and rooms must be told so before they open.</summary>
sealed class PrivateQuestions
{
    /// <summary>His active ones, under <see cref="QuestionSource.OwnTopic"/>; matches take them from here.</summary>
    public IReadOnlyList<Question> Of(Player player) => [];

    [Command("qpriv_count")]
    public string Count(Call call)
    {
        var active = Of(call.Player);
        call.List(call.Player, new Message(new JsonObject
        {
            ["type"] = "qpriv_count",
            ["active_mcq"] = active.Count(question => !question.IsGuess),
            ["active_gq"] = active.Count(question => question.IsGuess),
        }));
        return "";
    }
}
