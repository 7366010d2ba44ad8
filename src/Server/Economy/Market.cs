using Vexillora.Server.Rewards;

namespace Vexillora.Server.Economy;

/// <summary>
/// Sells things for gold: booster cards, VIP time (a membership with extra rights), and the exclusion of a topic from the player's questions.
/// Also buys booster cards back.
/// </summary>
sealed class Market(Realm realm)
{
    const int Day = 24 * 60 * 60;
    const int VipDays = 30;

    /// <summary>Maximum number of booster cards in one purchase or sale.</summary>
    const int MaxAmount = 10;

    [Command("exchange")]
    public string Buy(Call call)
    {
        var (player, kind, amount) = (call.Player, call.Request.Text("booster"), call.Request.Number("amount"));
        switch (kind)
        {
            case "vip":
                if (call.Account.IsGuest) return "not_email_auth";
                if (!Purse.Pay(player, Prices.DragonOrder)) return "not_enough_gold";
                Goods.Credit(player, $"days:{VipDays}", realm.Calendar.Now);
                break;
            case "theme_exclusion":
                if (Exclude(call) is not "" and var error) return error;
                break;
            default:
                if (Prices.OfCard(kind) is not (> 0 and var price) || amount is < 1 or > MaxAmount) return "invalid_booster";
                if (!Purse.Pay(player, (long)price * amount)) return "not_enough_gold";
                Goods.Credit(player, $"{kind}:{amount}", realm.Calendar.Now);
                break;
        }
        call.SaveAndSend(player);
        return "";
    }

    /// <summary>
    /// Excludes a topic from the questions that a player gets. VIPs (paying players) can do this free of charge, others buy it for 1, 7 or 28 days.
    /// </summary>
    string Exclude(Call call)
    {
        var (player, now) = (call.Player, realm.Calendar.Now);
        var (theme, days) = (call.Request.Number("themeid"), call.Request.Number("days"));
        if (theme is < 0 or > 10) return "invalid_theme";
        if (player.VipUntil <= now && player.ExclusionUntil <= now && theme != 0)
        {
            if (!Prices.TopicExclusion.TryGetValue(days, out var price)) return "invalid_days";
            if (!Purse.Pay(player, price)) return "not_enough_gold";
            player.ExclusionUntil = now + (long)days * Day;
        }
        player.ExcludedTheme = theme;
        return "";
    }

    /// <summary>Buys booster cards back from the player for a quarter of their price. Returns an error code, or "" on success.</summary>
    [Command("sell")]
    public string Sell(Call call)
    {
        var (player, kind, amount) = (call.Player, call.Request.Text("booster"), call.Request.Number("amount"));
        if (Prices.OfCard(kind) is not (> 0 and var price) || amount is < 1 or > MaxAmount) return "invalid_booster";
        if (player.Boosters.GetValueOrDefault(kind) < amount) return "not_enough_boosters";
        player.Boosters[kind] -= amount;
        player.Gold += (long)price * amount / 4;
        call.SaveAndSend(player);
        return "";
    }
}
