namespace Vexillora.Client.Net;

/// <summary>
/// Command "wq5r", with which developers test the game. The server simulates an event, such as a reward, for the developer's account.
/// </summary>
public abstract class TestRecord(string simulatedEvent) : CommandRecord("wq5r")
{
    /// <summary>Name of the event to simulate, such as "reward".</summary>
    public string wq5r = simulatedEvent;
}

/// <summary>Opens a test tournament for the developer. "gametype" 14 stands for coop matches. The server ignores the other fields.</summary>
public class MiniTourData() : TestRecord("minitour") { public int gametype = 14, min_points; public bool wolf_order, dragon_order; }

/// <summary>Opens a test tournament for the developer. The server only uses "gametype" and "rounds".</summary>
public class FakeCreateTournamentData() : TestRecord("minitour")
{
    public string name = "duel-teszt";
    /// <summary>Kind of match (44 is a duel in a tournament), and points that a player must have reached in a season to join.</summary>
    public int gametype = 44, min_points = 100;
    /// <summary>Who can join: only registered players if "wolf_order" is true, only paying players if "dragon_order" is true.</summary>
    public bool wolf_order, dragon_order;
    public int rounds = 4;
}

/// <summary>Test command that gives the developer a prize for a place in a daily ranking list.</summary>
public class Wq5r_DailyRewardData() : TestRecord("reward")
{
    public string
        reward = "DAILYRANKLIST", // kind of reward
        info = "7,891,1", // the player's stars, points and place
        description = "gold:9000,emerald:10005,sapphire:10005,ruby:10005,days:30,seasonbonus:1"; // "days" of membership for paying players
}

/// <summary>Test command that gives the developer the daily reward for stars that are won in ranked matches. "info" is the number of stars.</summary>
public class Wq5r_DailyGoldData() : TestRecord("reward") { public string reward = "DAILYGOLD", info = "3", description = "gold:2000", data = "", message = ""; }

/// <summary>Test command that gives the developer the reward for a quest.</summary>
public class Wq5r_QuestRewardData() : TestRecord("reward")
{
    public string
        reward = "QUEST", // kind of reward
        info = "rewardedvideo10k", // id of the quest, or "custom" for a quest that "data" describes
        description = "gold:100,emerald:2,sapphire:2,ruby:2", // what the player gets, with amounts
        data = ""; // JSON text with the quest's "target" and, for a custom quest, its "title" and "description"
}

/// <summary>
/// Test command that tells the developer that another player has become his friend. "info" is that player's id and name, such as "101,Rowena".
/// </summary>
public class Wq5r_BeFriendRewardData() : TestRecord("reward") { public string reward = "BEFRIEND", info = ConnectionManager.testAccount, description = ""; }

/// <summary>
/// General test command, in spite of the name. "wq5r" tells the server what to do, such as "reward" (give the developer a reward) or "clan_recommend"
/// (recommend a clan).
/// </summary>
public class FakeVip() : TestRecord("")
{
    /// <summary>Unused.</summary>
    public int days = 31, id;
    /// <summary>Kind of the reward, and what the player gets: goods with their amounts.</summary>
    public string reward = "", description = "emerald:1,sapphire:1,ruby:1,rang:1,build:1,wings:1,save1:1,save2:1,save3:1,save4:1,save5:1";
    /// <summary>Detail of the reward, such as the player's place in a ranking list; text for the player; and name of the reward's image.</summary>
    public string info = "", message = "", icon = "";
    /// <summary>Unused.</summary>
    public int qtype;
}

/// <summary>
/// Test command that offers the developer to buy back a broken login streak. "loginstreak_offer" is its length in days; "loginstreak_steps" (1 to 5)
/// determines the price.
/// </summary>
public class LoginstreakWq5r() : TestRecord("loginstreak_save") { public int loginstreak_offer = 2, loginstreak_steps = 1; }

/// <summary>Part of ConnectionManager that sends the commands of the developer panel.</summary>
public partial class ConnectionManager
{
    /// <summary>
    /// Id and name (separated by a comma) of the player with whom the developer panel can simulate a new friendship. Developers set it in their
    /// local settings.
    /// </summary>
    public static string testAccount => Storage.Settings.Text("test_account");

    /// <summary>Opens a test tournament for the developer.</summary>
    public static void SendStartTournamentTest() => ConnV2.Send(new MiniTourData());
    /// <summary>Gives the developer a prize for a place in a daily ranking list.</summary>
    public static void Wq5r_DailyRewardTest() => ConnV2.Send(new Wq5r_DailyRewardData());

    /// <summary>
    /// Gives the developer the daily reward for winning three stars in ranked matches, with the explanation that players see the first time.
    /// </summary>
    public static void Wq5r_DailyGoldTest_3() => SendDailyGold("3", "gold:2000");
    /// <summary>
    /// Gives the developer the daily reward for winning three stars in ranked matches, without the explanation that players see the first time.
    /// </summary>
    public static void Wq5r_DailyGoldTest_3_pro() => SendDailyGold("3", "gold:2000", "pro");
    /// <summary>
    /// Gives the developer the daily reward for winning five stars in ranked matches, with the explanation that players see the first time.
    /// </summary>
    public static void Wq5r_DailyGoldTest_5() => SendDailyGold("5", "gold:3000");
    /// <summary>
    /// Gives the developer the daily reward for winning five stars in ranked matches, without the explanation that players see the first time.
    /// </summary>
    public static void Wq5r_DailyGoldTest_5_pro() => SendDailyGold("5", "gold:3000", "pro");
    /// <summary>
    /// Gives the developer the daily reward for winning seven stars in ranked matches, with the explanation that players see the first time.
    /// </summary>
    public static void Wq5r_DailyGoldTest_7() => SendDailyGold("7", "gold:4000");
    /// <summary>
    /// Gives the developer the daily reward for winning seven stars in ranked matches, without the explanation that players see the first time.
    /// </summary>
    public static void Wq5r_DailyGoldTest_7_pro() => SendDailyGold("7", "gold:4000", "pro");

    /// <summary>Gives the developer the daily reward for the stars that a player has won in ranked matches.</summary>
    /// <param name="info">Number of stars: "3", "5" or "7".</param>
    /// <param name="description">The reward, such as "gold:2000".</param>
    /// <param name="message">"pro" to leave out the explanation that players see the first time, otherwise empty.</param>
    static void SendDailyGold(string info, string description, string message = "") =>
        ConnV2.Send(new Wq5r_DailyGoldData { info = info, description = description, message = message });

    /// <summary>Gives the developer the reward for a quest.</summary>
    public static void Wq5r_QuestRewardTest() =>
        ConnV2.Send(new Wq5r_QuestRewardData { data = """{"title":"ttt","description":"ddd","target":10000}""" });

    /// <summary>Gives the developer the reward for a custom quest, whose title and description are part of the command.</summary>
    public static void Wq5r_QuestCustomRewardTest() =>
        ConnV2.Send(new Wq5r_QuestRewardData { info = "custom", data = """{"title":"custom title","description":"custom_description","target":10000}""" });

    /// <summary>Gives the developer the reward for the quest "wolforder" (registering with an e-mail address).</summary>
    public static void Wq5r_QuestWolforderRewardTest() => ConnV2.Send(new Wq5r_QuestRewardData { info = "wolforder" });
    /// <summary>Tells the developer that another player (<see cref="testAccount"/>) has become his friend, as a test.</summary>
    public static void Wq5r_BeFriendTest() => ConnV2.Send(new Wq5r_BeFriendRewardData());
}
