using Vexillora.Client.Places;

namespace Vexillora.Client.Economy;

/// <summary>Where goods change hands: all that the player owns, and the card of the day.</summary>
public sealed class MarketScene : Component
{
    static MarketScene? current;

    /// <summary>The market, while the player is there.</summary>
    public static MarketScene? instance => current is { Gone: false } ? current : null;

    /// <summary>The kind of card that the next visit begins with.</summary>
    [Belongs(Of.Player)] public static string startCardId = "";

    /// <summary>The next visit begins with the card of the day.</summary>
    [Belongs(Of.Player)] public static bool autoOpenDailyCardRerwardWindow;

    /// <summary>The one whose window was opened last.</summary>
    public Card? lastClickedCard;

    public PlaceView place = null!;

    Element warehouse = null!, backBtn = null!, homeBtn = null!;
    Element noCardReward = null!, yesCardReward = null!, yesCardRewardNoGame = null!, loginStreak = null!;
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

    public static void DrawStatic() => instance?.Draw();

    void Draw()
    {
        DrawWarehouse();
        noCardReward.Say("TITLE", Lang.Get("market_s_card_reward_tomorrow"));
        yesCardReward.Say("TITLE", Lang.Get("market_s_card_reward_today"));
        yesCardRewardNoGame.Say("TITLE", Lang.Get("market_s_card_reward_today2"));
        loginStreak.Say("Text", Main.myData["loginstreak"].Text);
        foreach (var (title, key) in ((Text, string)[])[(text1, "Clan_scene_inventory_save_title"), (text2, "quest_title_questionboost"), (text3, "quest_title_tacticalboost"), (text3_b, "gems"), (text4, "mass_alert_title2")])
            title.Value = Lang.Get(key);
        Node.Say("GOLD_PANEL_TEXT", CoopUtil.FormatNumbers(Main.myData["gold"].Long));
        DrawCardReward();
    }

    void DrawCardReward()
    {
        var today = Main.myData["market"]["cardrewards"][0];
        var waits = today["cardreward"].Text != "" || today["bonusreward"].Text != "";
        yesCardReward.SetActive(waits && HomeSceneV2.HasPlayedToday);
        yesCardRewardNoGame.SetActive(waits && !HomeSceneV2.HasPlayedToday);
        noCardReward.SetActive(!waits);
        loginStreak.SetActive(!waits);
    }

    void DrawWarehouse()
    {
        HideAllCardCheckmark();
        Stock.Draw(warehouse);
        if (startCardId == "" || warehouse.Find<Button>(startCardId) is not { } asked) return;
        startCardId = "";
        OnCardClick(asked);
    }

    void HideAllCardCheckmark() => Stock.Mark(warehouse, null);

    public void OnCardClick(Button place)
    {
        OpenExchangeWindow(place.Node.Need<Card>("card"));
        Stock.Mark(warehouse, place.Node);
    }

    void OpenExchangeWindow(Card card)
    {
        lastClickedCard = card;
        exchangeWindow.Node.SetActive(true);
        exchangeWindow.Draw(card);
    }

    void OpenDailyCardRewardsWindow() => World.ActiveScene.Root.Add(GameClient.Layouts.Make(nameof(DailyCardRewardsWindow)));

    /// <summary>Steps nearer to the scales or the lanterns, or back to the stall with its racks.</summary>
    public void Look(string view)
    {
        place.View = view;
        foreach (var part in (Element[])[warehouse, backBtn, homeBtn]) part.SetActive(view == "market");
    }

    void OnMyDataChanged()
    {
        var trades = exchangeWindow.Node.ActiveSelf;
        if (trades) CoopUtil.ReEnableButtons(); // what is drawn now decides which can be pressed
        Draw();
        if (trades) exchangeWindow.Draw(lastClickedCard!);
    }

    /// <summary>Takes today's card without its window.</summary>
    void SendCardReward()
    {
        Main.myData["market"]["cardreward"] = "";
        ConnectionManager.SendCardReward();
    }
}
