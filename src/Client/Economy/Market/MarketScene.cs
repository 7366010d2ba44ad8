using Vexillora.Client.Places;

namespace Vexillora.Client.Economy;

/// <summary>Market screen, where the player sees his cards and gems, trades cards, and opens his daily reward cards.</summary>
public sealed class MarketScene : Component
{
    static MarketScene? current;

    /// <summary>The open market screen, or null.</summary>
    public static MarketScene? instance => current is { IsDestroyed: false } ? current : null;

    /// <summary>
    /// Kind of card whose trade window opens together with the market, such as "half" (removes half of the answers to a question); empty for none.
    /// </summary>
    [ResetOn(ResetEvent.PlayerChange)] public static string startCardId = "";

    /// <summary>Whether the window with the daily reward cards opens together with the market.</summary>
    [ResetOn(ResetEvent.PlayerChange)] public static bool autoOpenDailyCardRerwardWindow;

    /// <summary>The card in the trade window, or the last one that was there.</summary>
    public Card? lastClickedCard;

    public PlaceView place = null!;

    Element warehouse = null!, backBtn = null!, homeBtn = null!;

    /// <summary>
    /// Panels for the daily reward card: already taken, ready to be taken, and only available after a match. "loginStreak" shows the login streak in
    /// days.
    /// </summary>
    Element noCardReward = null!, yesCardReward = null!, yesCardRewardNoGame = null!, loginStreak = null!;

    /// <summary>
    /// Titles of the groups of cards, in this order: save cards (they improve a day's score), cards for questions, cards for the map, gems, and
    /// Dragon Order (paying players).
    /// </summary>
    Text text1 = null!, text2 = null!, text3 = null!, text3_b = null!, text4 = null!;

    MarketSceneExchangeWindow exchangeWindow = null!;

    protected override void Created() => current = this;

    protected override void FirstFrame()
    {
        exchangeWindow.Node.SetActive(false);
        Draw();
        if (autoOpenDailyCardRerwardWindow) OpenDailyCardRewardsWindow();
        autoOpenDailyCardRerwardWindow = false;
    }

    /// <summary>Redraws the market screen if it is open.</summary>
    public static void DrawStatic() => instance?.Draw();

    void Draw()
    {
        DrawWarehouse();
        noCardReward.SetText("TITLE", Lang.Get("market_s_card_reward_tomorrow"));
        yesCardReward.SetText("TITLE", Lang.Get("market_s_card_reward_today"));
        yesCardRewardNoGame.SetText("TITLE", Lang.Get("market_s_card_reward_today2"));
        loginStreak.SetText("Text", Main.myData["loginstreak"].Text);
        text1.Value = Lang.Get("Clan_scene_inventory_save_title");
        text2.Value = Lang.Get("quest_title_questionboost");
        text3.Value = Lang.Get("quest_title_tacticalboost");
        text3_b.Value = Lang.Get("gems");
        text4.Value = Lang.Get("mass_alert_title2");
        Node.SetText("GOLD_PANEL_TEXT", CoopUtil.FormatNumbers(Main.myData["gold"].Long));
        DrawCardReward();
    }

    void DrawCardReward()
    {
        var today = Main.myData["market"]["cardrewards"][0];
        var isWaiting = today["cardreward"].Text != "" || today["bonusreward"].Text != "";
        yesCardReward.SetActive(isWaiting && HomeSceneV2.HasPlayedToday);
        yesCardRewardNoGame.SetActive(isWaiting && !HomeSceneV2.HasPlayedToday);
        noCardReward.SetActive(!isWaiting);
        loginStreak.SetActive(!isWaiting);
    }

    void DrawWarehouse()
    {
        HideAllCardCheckmark();
        OwnedCards.Draw(warehouse);
        if (startCardId == "" || warehouse.Find<Button>(startCardId) is not { } requested) return;
        startCardId = "";
        OnCardClick(requested);
    }

    void HideAllCardCheckmark() => OwnedCards.SelectSlot(warehouse, null);

    public void OnCardClick(Button slot)
    {
        OpenExchangeWindow(slot.Node.Need<Card>("card"));
        OwnedCards.SelectSlot(warehouse, slot.Node);
    }

    void OpenExchangeWindow(Card card)
    {
        lastClickedCard = card;
        exchangeWindow.Node.SetActive(true);
        exchangeWindow.Draw(card);
    }

    void OpenDailyCardRewardsWindow() => World.ActiveScene.Root.Add(GameClient.Layouts.Make(nameof(DailyCardRewardsWindow)));

    /// <summary>
    /// Moves the camera to "scales" (for trading), "lanterns" (for the daily reward cards) or "market" (the whole market). The player's cards and the
    /// navigation buttons are only visible for "market".
    /// </summary>
    public void MoveCamera(string view)
    {
        place.View = view;
        foreach (var part in (Element[])[warehouse, backBtn, homeBtn]) part.SetActive(view == "market");
    }

    void OnMyDataChanged()
    {
        var isTrading = exchangeWindow.Node.ActiveSelf;
        if (isTrading) CoopUtil.ReEnableButtons(); // first, because drawing decides which buttons are enabled
        Draw();
        if (isTrading) exchangeWindow.Draw(lastClickedCard!);
    }

    /// <summary>Requests today's reward card without opening the window with the daily reward cards.</summary>
    void SendCardReward()
    {
        Main.myData["market"]["cardreward"] = "";
        ConnectionManager.SendCardReward();
    }
}
