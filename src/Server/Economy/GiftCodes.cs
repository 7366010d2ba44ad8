using Vexillora.Server.Rewards;

namespace Vexillora.Server.Economy;

/// <summary>Gives a player the gift that belongs to a code, such as "WELCOME". Each player can use each code once.</summary>
sealed class GiftCodes(RewardQueue rewards)
{
    static readonly Dictionary<string, string> Gifts = new(StringComparer.OrdinalIgnoreCase)
    {
        // Published on the news page.
        ["WELCOME"] = "gold:5000,half:1,aver:1",
        // Printed in the box of the board game.
        ["BOARDGAME"] = "gold:10000,save1:1",
    };

    [Command("giftcode")]
    public string Redeem(Call call)
    {
        var (player, code) = (call.Player, call.Request.Text("giftcode").Trim().ToUpperInvariant());
        if (!Gifts.TryGetValue(code, out var gift) || player.GiftCodes.Contains(code)) return "no_such_code_or_already_used";
        player.GiftCodes.Add(code);
        if (code == "BOARDGAME") player.Set(PlayerFlags.BoardGame, true);
        rewards.Give(player, new Reward("DAILYOFFER", gift, Info: "vexillora.giftcode"));
        call.SaveAndSend(player);
        return "";
    }
}
