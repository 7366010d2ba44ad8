namespace Vexillora.Client.Net;

/// <summary>Command with which developers test the game: the server simulates an event, such as a reward, for their own account.</summary>
public abstract class TestRecord(string simulatedEvent) : CommandRecord("wq5r")
{
    /// <summary>Name of the event to simulate, such as "reward".</summary>
    public string wq5r = simulatedEvent;
}

public class MiniTourData() : TestRecord("minitour") { public int gametype = 14, min_points; public bool wolf_order, dragon_order; }

public class FakeCreateTournamentData() : TestRecord("minitour")
{
    public string name = "duel-teszt";
    /// <summary>Kind of match (44 is a duel in a tournament), and points that a player must have reached in a season to join.</summary>
    public int gametype = 44, min_points = 100;
    /// <summary>Whether only registered players, and whether only members of the Dragon Order (paying players), can join.</summary>
    public bool wolf_order, dragon_order;
    public int rounds = 4;
}

public class Wq5r_DailyRewardData() : TestRecord("reward")
{
    public string reward = "DAILYRANKLIST", info = "7,891,1", description = "gold:9000,emerald:10005,sapphire:10005,ruby:10005,days:30,seasonbonus:1";
}

public class Wq5r_DailyGoldData() : TestRecord("reward") { public string reward = "DAILYGOLD", info = "3", description = "gold:2000", data = "", message = ""; }

public class Wq5r_QuestRewardData() : TestRecord("reward")
{
    public string reward = "QUEST", info = "rewardedvideo10k", description = "gold:100,emerald:2,sapphire:2,ruby:2", data = "";
}

public class Wq5r_BeFriendRewardData() : TestRecord("reward") { public string reward = "BEFRIEND", info = ConnectionManager.testAccount, description = ""; }

/// <summary>
/// Simulates any event. "wq5r" is its name, and the other fields contain the details that some events need, such as a reward's content.
/// </summary>
public class FakeVip() : TestRecord("")
{
    public int days = 31, id;
    public string reward = "", description = "emerald:1,sapphire:1,ruby:1,rang:1,build:1,wings:1,save1:1,save2:1,save3:1,save4:1,save5:1";
    public string info = "", message = "", icon = "";
    public int qtype;
}

/// <summary>Simulates a broken login streak: its length in days, and the step (1 to 5) that decides the price of buying it back.</summary>
public class LoginstreakWq5r() : TestRecord("loginstreak_save") { public int loginstreak_offer = 2, loginstreak_steps = 1; }

/// <summary>Part of ConnectionManager that sends the commands of the developer panel.</summary>
public partial class ConnectionManager
{
    /// <summary>
    /// Id and name (separated by a comma) of the player with whom the developer panel can simulate a new friendship. Developers set it in their
    /// local settings.
    /// </summary>
    public static string testAccount => Storage.Settings.Text("test_account");

    public static void SendStartTournamentTest() => ConnV2.Send(new MiniTourData());
    /// <summary>Simulates a prize for a place in a daily ranking list.</summary>
    public static void Wq5r_DailyRewardTest() => ConnV2.Send(new Wq5r_DailyRewardData());

    /// <summary>Simulates the gold for the third star that a player wins in a day's ranked matches, in a window that explains it.</summary>
    public static void Wq5r_DailyGoldTest_3() => SendDailyGold("3", "gold:2000");
    /// <summary>Simulates the gold for the third star that a player wins in a day's ranked matches, in a window that doesn't explain it.</summary>
    public static void Wq5r_DailyGoldTest_3_pro() => SendDailyGold("3", "gold:2000", "pro");
    /// <summary>Simulates the gold for the fifth star that a player wins in a day's ranked matches, in a window that explains it.</summary>
    public static void Wq5r_DailyGoldTest_5() => SendDailyGold("5", "gold:3000");
    /// <summary>Simulates the gold for the fifth star that a player wins in a day's ranked matches, in a window that doesn't explain it.</summary>
    public static void Wq5r_DailyGoldTest_5_pro() => SendDailyGold("5", "gold:3000", "pro");
    /// <summary>Simulates the gold for the seventh star that a player wins in a day's ranked matches, in a window that explains it.</summary>
    public static void Wq5r_DailyGoldTest_7() => SendDailyGold("7", "gold:4000");
    /// <summary>Simulates the gold for the seventh star that a player wins in a day's ranked matches, in a window that doesn't explain it.</summary>
    public static void Wq5r_DailyGoldTest_7_pro() => SendDailyGold("7", "gold:4000", "pro");

    /// <summary>
    /// Simulates the gold for a star that a player wins in a day's ranked matches: "info" is the star's number, "description" the gold. If
    /// "message" is "pro", the window doesn't explain it.
    /// </summary>
    static void SendDailyGold(string info, string description, string message = "") =>
        ConnV2.Send(new Wq5r_DailyGoldData { info = info, description = description, message = message });

    public static void Wq5r_QuestRewardTest() =>
        ConnV2.Send(new Wq5r_QuestRewardData { data = """{"title":"ttt","description":"ddd","target":10000}""" });

    /// <summary>Simulates the reward for a quest whose title and description are in the message.</summary>
    public static void Wq5r_QuestCustomRewardTest() =>
        ConnV2.Send(new Wq5r_QuestRewardData { info = "custom", data = """{"title":"custom title","description":"custom_description","target":10000}""" });

    /// <summary>Simulates the reward for the quest "wolforder".</summary>
    public static void Wq5r_QuestWolforderRewardTest() => ConnV2.Send(new Wq5r_QuestRewardData { info = "wolforder" });
    /// <summary>Simulates the message that another player has accepted an invitation to become friends.</summary>
    public static void Wq5r_BeFriendTest() => ConnV2.Send(new Wq5r_BeFriendRewardData());
}
