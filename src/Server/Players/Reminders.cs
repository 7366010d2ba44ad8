using System.Text.Json.Nodes;
using Vexillora.Server.Net;

namespace Vexillora.Server.Players;

/// <summary>What the player's machine should remind him of while the game is closed.</summary>
sealed class Reminders(Realm realm) : IAtLogin
{
    const int Day = 24 * 60 * 60;

    static readonly Dictionary<string, (string Title, string Body)> Texts = new()
    {
        ["hu"] = ("Vár a mai kártyád", "A várad is örülne neked."),
        ["de"] = ("Deine Karte des Tages wartet", "Und deine Burg freut sich auf dich."),
        ["xe"] = ("Your card of the day is waiting", "And your castle would like to see you."),
    };

    public void Greet(Call call)
    {
        var (title, body) = Texts.GetValueOrDefault(Languages.Ids[call.Player.Language], Texts["xe"]);
        call.List(call.Player, new Message(new JsonObject
        {
            ["type"] = "local_notifications",
            ["data"] = new JsonArray([.. ((int[])[1, 3, 7]).Select(days => new JsonObject
            {
                ["name"] = $"day{days}",
                ["title"] = title,
                ["body"] = body,
                ["uts"] = realm.Calendar.Now + days * Day,
            })]),
        }));
    }
}
