using System.Text.Json.Nodes;
using Vexillora.Server.Players;
using Vexillora.Server.Rewards;

namespace Vexillora.Server.Economy;

/// <summary>
/// Daily reward cards: one for each day with a match, and a second one for members of the Dragon Order (paying players) and for players who log
/// in on several days in a row.
/// </summary>
sealed class DailyCards(Realm realm, RewardQueue rewards)
{
    /// <summary>Number of days whose reward cards the player sees, including today.</summary>
    const int DaysShown = 7;
    const int Day = 24 * 60 * 60;

    /// <summary>Smallest bonus card (a second reward of the day): 1000 gold. Paying players get it even without a login streak.</summary>
    const string VipCard = "gold:1000";

    /// <summary>
    /// Contents of the daily reward cards (kind and amount), in the order in which players get them. For boosters such as "half", see
    /// <see cref="Goods"/>.
    /// </summary>
    static readonly string[] Cards =
        ["gold:1000", "half:1", "gold:2000", "aver:1", "build:1", "gold:3000", "save1:1", "answ:1", "gold:2000", "rang:1", "wings:1", "emerald:3", "gold:5000", "sapphire:3"];

    /// <summary>Login streak, in days, from which a player gets each bonus card (a second reward of the day).</summary>
    static readonly (int Days, string Card)[] Streaks = [(30, "ruby:1"), (14, "sapphire:2"), (7, "emerald:3"), (3, VipCard)];

    /// <summary>
    /// Creates the list of the player's reward cards for the next seven days, starting today. A card that he has already taken is an empty string.
    /// </summary>
    public static JsonArray Show(Player player, long now) => new([.. Enumerable.Range(0, DaysShown).Select(daysAhead =>
    {
        var days = player.Streak.Days + daysAhead;
        var bonus = BonusOf(days, player.VipUntil > now + daysAhead * Day);
        return new JsonObject
        {
            ["cardreward"] = daysAhead == 0 && player.Today.CardTaken ? "" : CardOf(player, daysAhead),
            ["bonusreward"] = daysAhead == 0 && player.Today.BonusTaken ? "" : bonus,
            ["bonuslevel"] = days,
            // Distinguishes a day without a second card from one whose second card has been taken: both are empty.
            ["nobonus"] = bonus == "",
        };
    })]);

    static string CardOf(Player player, int daysAhead) => Cards[(player.CardCount - (player.Today.CardTaken ? 1 : 0) + daysAhead) % Cards.Length];

    /// <summary>Returns the bonus card (a second reward of the day) for a login streak of this many days, such as "ruby:1"; empty for none.</summary>
    static string BonusOf(int days, bool isVip) => Array.Find(Streaks, streak => days >= streak.Days).Card ?? (isVip ? VipCard : "");

    /// <summary>
    /// Gives the player his reward card of the day, or the bonus card if the command contains "bonus". Returns an error code, or "" on success.
    /// </summary>
    [Command("cardreward")]
    public string Take(Call call)
    {
        var player = call.Player;
        if (player.Today.Kinds.Count == 0) return "no_match_today";
        if (call.Request.Flag("bonus"))
        {
            var bonus = BonusOf(player.Streak.Days, player.VipUntil > realm.Calendar.Now);
            if (player.Today.BonusTaken || !player.Today.CardTaken || bonus == "") return "no_card";
            player.Today.BonusTaken = true;
            rewards.Give(player, new Reward("CARDREWARD", bonus, Info: player.Streak.Days.ToString()));
        }
        else
        {
            if (player.Today.CardTaken) return "no_card";
            var card = CardOf(player, 0);
            player.Today.CardTaken = true;
            player.CardCount++;
            player.CountDeed("dailycard");
            rewards.Give(player, new Reward("CARDREWARD", card));
        }
        call.SaveAndSend(player);
        return "";
    }
}
