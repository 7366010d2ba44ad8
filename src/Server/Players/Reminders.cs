using System.Text.Json.Nodes;
using Vexillora.Server.Net;

namespace Vexillora.Server.Players;

/// <summary>Sends clients a list of reminders to play again, due one, three and seven days after the login.</summary>
sealed class Reminders(Realm realm) : ILoginHandler
{
    const int Day = 24 * 60 * 60;

    public void OnLogin(Call call)
    {
        call.SendAfterReply(call.Player, new Message(new JsonObject
        {
            ["type"] = "local_notifications",
            ["data"] = new JsonArray([.. ((int[])[1, 3, 7]).Select(days => new JsonObject
            {
                ["name"] = $"day{days}",
                ["title"] = Sentences.In(call.Player, "reminder title"),
                ["body"] = Sentences.In(call.Player, "reminder text"),
                ["uts"] = realm.Calendar.Now + days * Day,
            })]),
        }));
    }
}
