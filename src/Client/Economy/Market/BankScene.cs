namespace Vexillora.Client.Economy;

/// <summary>Screen with the merchant's daily offer and today's reward card. When the player has taken the card, it announces tomorrow's.</summary>
[DeveloperScreen]
public sealed class BankScene : Component
{
    /// <summary>Text key for the title of the alerts in which the player confirms an offer.</summary>
    const string Confirm = "AlertDraw_title_daily_offer_confirmation";

    Text title = null!, dailyOfferLabel = null!, nofferText = null!, cardRewardLabel = null!, sendCardRewardButtonLabel = null!;
    /// <summary>Offer for gold, offer for other cards, text shown if there is no offer, button with the price, and the regular price.</summary>
    Element dailyOffer = null!, barterOffer = null!, noOfferGo = null!, GetDailyOfferBtnGold = null!, listPriceGold = null!;
    Element bonus = null!, plus = null!, equal = null!, sendCardRewardButton = null!, gift = null!;
    AllCardsLayout dailyOfferAllCards = null!, dailyCardRewardAllCards = null!, barter1AllCards = null!, barter2AllCards = null!;

    /// <summary>The daily offer that is visible. Its id is sent to the server when the player accepts.</summary>
    JsonValue offer = JsonValue.Missing;

    static JsonValue Market => Main.myData["market"];

    protected override void FirstFrame()
    {
        title.SetKey("Bank_scene_title");
        dailyOfferLabel.SetKey("Bank_scene_daily_offer_today_label");
        nofferText.SetKey("Bank_scene_no_offer_today_label");
        DrawGold();
        CallLater(nameof(DrawDailyCardReward), .2);
        CallLater(nameof(DrawDailyOffers), .2);
        TradeController.Pulse(gift, 2, 10).After(2).Loop();
    }

    void OnMyDataChanged()
    {
        DrawGold();
        DrawDailyOffers();
        DrawDailyCardReward();
    }

    void DrawGold() => Node.SetText("GOLD_PANEL_TEXT", CoopUtil.FormatNumbers(Main.myData["gold"].Long));

    void DrawDailyOffers()
    {
        offer = Market["dailyoffer"];
        var cards = offer["description"].Text;
        var type = offer["type"].Text;
        noOfferGo.SetActive(cards == "");
        dailyOffer.SetActive(cards != "" && type != "barter");
        barterOffer.SetActive(cards != "" && type == "barter");
        plus.SetActive(false);
        equal.SetActive(false);
        if (cards == "") return;
        if (type == "barter")
        {
            barter1AllCards.Draw(offer["info"].Text, true, true);
            barter2AllCards.Draw(cards, true, true);
            return;
        }
        var price = offer["price"].Long;
        var listprice = offer["listprice"].Long;
        var isExchange = type == "exchange";
        GetDailyOfferBtnGold.SetActive(isExchange);
        GetDailyOfferBtnGold.SetText("label", CoopUtil.FormatNumbers(price));
        GetDailyOfferBtnGold.GetOrAdd<Button>().Enabled = Main.myData["gold"].Long >= price;
        listPriceGold.SetActive(isExchange && listprice != 0 && listprice != price);
        listPriceGold.SetText("label", CoopUtil.FormatNumbers(listprice));
        var more = offer["bonus"].Int;
        var less = offer["discount"].Int;
        bonus.SetActive(more != 0 || less != 0);
        bonus.SetText("label", more != 0 ? $"+{more}%" : $"-{less}%");
        dailyOfferAllCards.Draw(cards, true, true);
        var sign = cards.Split(',').Length switch { 2 => plus, 7 => equal, _ => null };
        if (sign is null) return;
        sign.SetActive(true);
        sign.Scale = 0;
        sign.ScaleTo(1).With(Ease.InOutBack).After(sign == plus ? .8 : 1.6);
    }

    void OnGetDailyOfferBtn() => Main.AlertDraw(Lang.Get(Confirm), Lang.Get("AlertDraw_msg_daily_offer_confirmation"), true, true, "DAILY_OFFER_CONFIRMATION");
    void OnGetBarterOfferBtn() => Main.AlertDraw(Lang.Get(Confirm), Lang.Get("AlertDraw_msg_barter_offer"), true, true, "BARTER_OFFER_CONFIRMATION");

    [OnOk("DAILY_OFFER_CONFIRMATION")]
    void OnGetDailyOffer()
    {
        if (offer["type"] == "exchange") OnGetBarterOffer();
    }

    /// <summary>Accepts the merchant's daily offer, which can be cards for gold or cards for other cards.</summary>
    [OnOk("BARTER_OFFER_CONFIRMATION")]
    void OnGetBarterOffer() => ConnectionManager.SendDailyOffer(offer["id"].Int, false);

    void DrawDailyCardReward()
    {
        var card = Market["cardreward"].Text;
        sendCardRewardButton.SetActive(card != "");
        gift.SetActive(card != "");
        if (card == "")
        {
            DrawTomorrowCardReward();
            return;
        }
        cardRewardLabel.SetKey("Bank_scene_card_reward_today_label");
        sendCardRewardButtonLabel.SetKey("Bank_scene_card_reward_today_get_button_label");
        dailyCardRewardAllCards.Draw(card, false, true);
    }

    /// <summary>Shows tomorrow's daily reward as mystery cards.</summary>
    void DrawTomorrowCardReward()
    {
        cardRewardLabel.SetKey("Bank_scene_card_reward_tomorrow_label");
        if (!Main.myData.Exists) return;
        // The number of cards is only decoration: the reward is always a single card.
        var next = Market["cardcount"].Int % 100 + 1;
        dailyCardRewardAllCards.Draw(string.Join(',', Enumerable.Repeat("half:?", CardsIn(next))), false, true);
    }

    /// <summary>
    /// Returns the number of cards that this screen announces for a daily reward. "reward" is the reward's number from 1 to 100, after which the
    /// count starts again.
    /// </summary>
    static int CardsIn(int reward)
    {
        if (reward == 100) return 8;
        if (reward % 25 == 0) return 4;
        return reward % 5 == 0 ? 2 : 1;
    }

    /// <summary>Collects today's reward cards, and hides them without waiting for the server's reply.</summary>
    void SendCardReward()
    {
        Market["cardreward"] = "";
        ConnectionManager.SendCardReward();
        DrawDailyCardReward();
    }

    /// <summary>Shows today's reward card again after the server has refused to hand it over.</summary>
    void OnCardRewardRefused()
    {
        Market["cardreward"] = Market["cardrewards"][0]["cardreward"];
        DrawDailyCardReward();
    }
}
