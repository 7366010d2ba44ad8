using System.Globalization;

namespace Vexillora.Client.Net;

public class RewardedVideoData() : CommandRecord("videoad");
public class RewardData() : CommandRecord("reward") { public int id; }
public class RatingData() : CommandRecord("apprating") { public int stars; public string comment = ""; }
public class CardRewardData(string command) : CommandRecord(command);
/// <summary>Collects today's reward card, or today's second one if "bonus" is true.</summary>
public class CardRewardData2() : CommandRecord("cardreward") { public bool bonus; }
public class ExchangeData(string command) : CommandRecord(command) { public string booster = ""; public int amount; }
public class ExchangeDataForTopicExclusion() : CommandRecord("exchange") { public string booster = ""; public int themeid, days; }
public class DailyOfferData(string command) : CommandRecord(command) { public int id; public bool reject; }
/// <summary>
/// Replaces the weakest of the seven matches that count today with the player's latest match. "offer" is the latest match's season points, or 0 to
/// replace none.
/// </summary>
public class DailySeasonOfferData() : CommandRecord("savepoints") { public int offer; }
/// <summary>Replaces one of the seven matches that count today with the player's latest match.</summary>
public class SavePointsData() : CommandRecord("savepoints")
{
    public int
        offer, // season points of the latest match; 0 if the player doesn't want it to count
        index = 1; // number (1 to 7) of the match in whose place the latest one counts; 0 for none
    /// <summary>
    /// Whether to pay for the replacement with a more valuable card than necessary, because the player has no card of the right kind.
    /// </summary>
    public bool force_booster;
}
public class SelectVipSkinData() : CommandRecord("select_vipskin") { public string vipskin = ""; }
public class UpgradeSoldielData() : CommandRecord("upgrade_soldier");
public class UnlockCastleData() : CommandRecord("unlock_castle") { public int castle; }
/// <summary>Chooses one of the three largest castles, after the player has bought it. "castle" is its level, 23 to 25.</summary>
public class SelectCastleData() : CommandRecord("select_castle") { public int castle; }
public class GiftCodeData() : CommandRecord("giftcode") { public string giftcode = ""; }
public class FlagData(string command) : CommandRecord(command) { public string flag = ""; public bool state; }
public class LoadOptionalQuestsData() : CommandRecord("get_optional_quests");
/// <summary>Buys back a broken login streak (days in a row on which the player has logged in). "offer" is its length; 0 declines.</summary>
public class SaveLoginstreak() : CommandRecord("loginstreak_save") { public int offer = 1; }
public class SendStartAdsytemData() : CommandRecord("enable_adsystem");
public class Acc_remove_userData() : CommandRecord("acc_remove_user");
/// <summary>
/// Tells the server that the player has seen the screen about the new season. "id" is the id of the message that opened the screen.
/// </summary>
public class SeasonOpenData() : CommandRecord("season_open") { public int id; }
/// <summary>
/// Tells the server that the player has seen the screen about the end of the season. "id" is the id of the message that opened the screen.
/// </summary>
public class SeasonCloseData() : CommandRecord("season_close") { public int id; }
/// <summary>Tells the server that the player has seen the screen for rating the game. "id" is the id of the message that opened the screen.</summary>
public class RateData() : CommandRecord("rate") { public int id; }

/// <summary>Part of ConnectionManager that sends commands about rewards, the market, the soldier and castle, quests and account settings.</summary>
public partial class ConnectionManager
{
    /// <summary>Requests the reward for watching a video advertisement.</summary>
    public static void SendRewardedVideo() => ConnV2.Send(new RewardedVideoData());
    /// <summary>Collects a reward that the player has seen, so that the server can send the next one.</summary>
    public static void SendReward(int id)
    {
        Main.dataBeforeReward = Main.myData;
        ConnV2.Send(new RewardData { id = id });
    }

    /// <summary>Sends the player's rating of the game.</summary>
    public static void SendRating(int stars, string comment) => ConnV2.Send(new RatingData { stars = stars, comment = comment });

    /// <summary>Buys something with gold.</summary>
    /// <param name="item">Kind of booster card, such as "half", or "vip" for 30 days of membership in the Dragon Order (paying players).</param>
    /// <param name="amount">Number of cards. The server ignores it for "vip".</param>
    public static void SendExchange(string item, int amount) => ConnV2.Send(new ExchangeData("exchange") { booster = item, amount = amount });
    /// <summary>Sells booster cards for gold. "item" is their kind, such as "half".</summary>
    public static void SendSell(string item, int amount) => ConnV2.Send(new ExchangeData("sell") { booster = item, amount = amount });

    /// <summary>Excludes a topic, so that the player isn't asked about it.</summary>
    /// <param name="themeid">Number of the topic, "1" to "10"; "0" to be asked about all topics again.</param>
    /// <param name="days">Number of days for which the player pays: "1", "7" or "28".</param>
    public static void SendExchangeForTopicExclusion(string themeid, string days) => ConnV2.Send(new ExchangeDataForTopicExclusion
    {
        booster = "theme_exclusion", themeid = int.Parse(themeid, CultureInfo.InvariantCulture), days = int.Parse(days, CultureInfo.InvariantCulture),
    });

    /// <summary>Accepts the merchant's offer of the day, or declines it if "reject" is true. "id" is the offer's id.</summary>
    public static void SendDailyOffer(int id, bool reject) => ConnV2.Send(new DailyOfferData("dailyoffer") { id = id, reject = reject });
    public static void SendDailyOfferOpened() => ConnV2.Send(new DailyOfferData("dailyoffer_opened"));

    /// <summary>Replaces the day's weakest match with the player's last one, because only seven matches a day count for the season.</summary>
    /// <param name="offer">Season points of the last match; 0 to keep the old match.</param>
    public static void SendDailySeasonOffer(int offer) => ConnV2.Send(new DailySeasonOfferData { offer = offer });

    /// <summary>Replaces one of the day's matches with the player's last one, because only seven matches a day count for the season.</summary>
    /// <param name="offer">Season points of the last match; 0 to keep the old match.</param>
    /// <param name="index">Number of the match to replace, from 1 to 7; 0 if "offer" is 0.</param>
    /// <param name="force_booster">Whether to pay with a more valuable card than necessary, because the player has none of the right kind.</param>
    public static void SendSavePoints(int offer, int index, bool force_booster) =>
        ConnV2.Send(new SavePointsData { offer = offer, index = index, force_booster = force_booster });

    /// <summary>Collects today's reward card.</summary>
    public static void SendCardReward() => ConnV2.Send(new CardRewardData("cardreward"));
    /// <summary>Collects today's second reward card if "bonus" is true, otherwise today's first.</summary>
    public static void SendCardReward2(bool bonus) => ConnV2.Send(new CardRewardData2 { bonus = bonus });
    /// <summary>Collects a "legend bonus", a reward that players from level 14 on earn with season points.</summary>
    public static void SendLegendBonus() => ConnV2.Send(new CardRewardData("legendbonus"));

    /// <summary>Chooses the skin (special outfit) of the player's soldier.</summary>
    /// <param name="skin">Id of the skin, such as "VIKI0100"; empty for normal clothes.</param>
    public static void SendSelectVipSkin(string skin) => ConnV2.Send(new SelectVipSkinData { vipskin = skin });

    public static void SendUpgradeSoldier() => ConnV2.Send(new UpgradeSoldielData());
    public static void SendUnlockCastle(int castle) => ConnV2.Send(new UnlockCastleData { castle = castle });
    public static void SendSelectCastle(int castle) => ConnV2.Send(new SelectCastleData { castle = castle });
    public static void SendGiftCode(string code) => ConnV2.Send(new GiftCodeData { giftcode = code });

    /// <summary>Asks the server to switch one of the player's settings on or off.</summary>
    /// <param name="flag">
    /// "intermatching_disabled" (only opponents of his own language), "parchment_map" (maps look like parchment), "friend_invite_disabled" and
    /// "clan_invite_disabled" (no invitations), "qtest_disabled" (no questions to test) or "qtran_enabled" (questions to translate).
    /// </param>
    public static void SetFlag(string flag, bool state) => ConnV2.Send(new FlagData("setflag") { flag = flag, state = state });

    public static void SendLoadOptionalQuests() => ConnV2.Send(new LoadOptionalQuestsData());
    /// <summary>Tells the server that the player wants to watch video advertisements for rewards.</summary>
    public static void SendStartAdsytem() => ConnV2.Send(new SendStartAdsytemData());

    /// <summary>Unused. Servers answer that this command isn't available.</summary>
    public static void Send_Acc_remove_userData() => ConnV2.Send(new Acc_remove_userData());

    /// <summary>
    /// Tells the server that the player has seen the screen about the new season. "id" is the id of the message that opened the screen.
    /// </summary>
    public static void SendSeasonOpen(int id) => ConnV2.Send(new SeasonOpenData { id = id });
    /// <summary>
    /// Tells the server that the player has seen the screen about the end of the season. "id" is the id of the message that opened the screen.
    /// </summary>
    public static void SendSeasonClose(int id) => ConnV2.Send(new SeasonCloseData { id = id });
    /// <summary>
    /// Tells the server that the player has seen the screen for rating the game. "id" is the id of the message that opened the screen.
    /// </summary>
    public static void SendRate(int id) => ConnV2.Send(new RateData { id = id });
}
