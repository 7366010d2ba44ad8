using System.Text.Json.Nodes;
using Vexillora.Server.Players;
using Vexillora.Server.Rewards;

namespace Vexillora.Server.Economy;

/// <summary>The merchant's offer of the day, for everybody who has found his way around.</summary>
sealed class DailyOffers(Realm realm, RewardDesk rewards)
{
    private const int FirstSoldier = 4;

    private sealed record Offer(string Cards, int ListPrice, int Discount)
    {
        public int Price => ListPrice * (100 - Discount) / 100;
    }

    private static readonly Offer[] Offers =
    [
        new("half:3,answ:3", 12_000, 25), new("save1:2", 40_000, 20), new("aver:3,rang:3", 12_000, 25), new("build:2,wings:2", 8_000, 30),
        new("save2:1,half:2", 54_000, 30), new("emerald:10", 20_000, 20), new("save1:1,wings:3", 26_000, 35),
    ];

    public static JsonObject Show(Player player)
    {
        var offer = Of(player);
        return new JsonObject
        {
            ["id"] = player.Today.Day,
            ["type"] = "exchange",
            ["description"] = offer?.Cards ?? "",
            ["cards"] = offer?.Cards ?? "",
            ["separator"] = "#",
            ["info"] = "",
            ["price"] = offer?.Price ?? 0,
            ["listprice"] = offer?.ListPrice ?? 0,
            ["bonus"] = 0,
            ["discount"] = offer?.Discount ?? 0,
            ["character"] = "",
            ["msg"] = "",
            ["popup"] = false,
        };
    }

    private static Offer? Of(Player player) =>
        player.Soldier < FirstSoldier || player.Today.OfferAnswered ? null : Offers[player.Today.Day % Offers.Length];

    [Command("dailyoffer_opened")]
    public static string Note(Call _) => "";

    [Command("dailyoffer")]
    public string Answer(Call call)
    {
        var player = call.Player;
        if (Of(player) is not { } offer || call.Ask.Number("id") != player.Today.Day) return "no_offer";
        if (!call.Ask.Flag("reject"))
        {
            if (!Purse.Pay(player, offer.Price)) return "not_enough_gold";
            rewards.Give(player, new Reward("DAILYOFFER", offer.Cards, Info: "vexillora.daily"));
        }
        player.Today.OfferAnswered = true;
        realm.Players.Save(player);
        call.Changed(player);
        return "";
    }
}
