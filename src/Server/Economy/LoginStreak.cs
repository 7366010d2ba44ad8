namespace Vexillora.Server.Economy;

/// <summary>Counts on how many days in a row a player has logged in. A broken streak can be bought back, each time at a higher price.</summary>
sealed class LoginStreak
{
    /// <summary>Shortest streak, in days, that can be bought back.</summary>
    const int MinDaysToSave = 3;

    /// <summary>Number of times that the same streak can be bought back.</summary>
    const int MaxSaves = 5;

    /// <summary>Number of days in a row on which the player has logged in, up to and including LastDay.</summary>
    public int Days { get; set; }

    /// <summary>Last day on which the player has logged in (days since 1970).</summary>
    public int LastDay { get; set; }

    /// <summary>Length of the broken streak that the player can still buy back; 0 if there is none.</summary>
    public int Offer { get; set; }

    /// <summary>Number of times that the player has bought back this streak. It determines the next price.</summary>
    public int Saves { get; set; }

    /// <summary>Counts a login on a new day. If the player has missed a day, he can buy back the broken streak.</summary>
    /// <param name="day">The new day, in days since 1970.</param>
    public void RollOver(int day)
    {
        if (day == LastDay + 1) Days++;
        else
        {
            Offer = Days >= MinDaysToSave && Saves < MaxSaves ? Days : 0;
            Days = 1;
            if (Offer == 0) Saves = 0;
        }
        LastDay = day;
    }

    /// <summary>Buys back the player's broken streak, or declines the offer if the command's "offer" is 0.</summary>
    [Command("loginstreak_save")]
    public static string Answer(Call call)
    {
        var (player, streak) = (call.Player, call.Player.Streak);
        if (streak.Offer == 0) return "no_offer";
        if (call.Request.Number("offer") == 0)
        {
            // Clients decline without asking the player if he can't pay. But a reward that he hasn't taken yet may contain what he lacks.
            if (!Purse.CanPaySave(player, streak.Saves + 1) && player.Rewards.Exists(reward => reward.Goods != "")) return "reward_waiting";
            streak.Saves = 0;
        }
        else
        {
            if (!Purse.PaySave(player, streak.Saves + 1)) return "not_enough_gold";
            (streak.Days, streak.Saves) = (streak.Offer + streak.Days, streak.Saves + 1); // the days since the streak broke count, too
        }
        streak.Offer = 0;
        call.SaveAndSend(player);
        return "";
    }
}
