using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>Screen with the player's cards, buttons to trade them, and the topic that he has excluded from his questions.</summary>
[DeveloperScreen]
public sealed class WarehouseScene : TradeController
{
    /// <summary>
    /// Kind of the selected card, such as "half" (removes half of the answers to a question). It stays selected when the screen is opened again.
    /// </summary>
    public static string startCardId = "answ";

    [ResetOn(ResetEvent.PlayerChange)] static void ForgetCard() => startCardId = "answ";

    Element warehouse = null!, noTopic = null!, yesTopic = null!;
    Text ribbonText = null!;

    /// <summary>The selected card in a large size.</summary>
    Card origoCard = null!;

    Button? lastClickedCard;

    protected override Card Chosen => origoCard;

    protected override void FirstFrame()
    {
        ribbonText.SetKey("warehouse_ribbon");
        DrawHelps();
        var start = Prices.OfCard(startCardId) > 0 ? startCardId : "half";
        OnCardClick(warehouse.Need<Button>(start));
    }

    /// <summary>Shows the player's current gold and cards, and the topic that he has excluded from his questions.</summary>
    void DrawHelps()
    {
        Node.SetText("GOLD_PANEL_TEXT", CoopUtil.FormatNumbers(Main.myData["gold"].Long));
        OwnedCards.Draw(warehouse);
        DrawTopic();
    }

    public void OnCardClick(Button slot)
    {
        lastClickedCard = slot;
        startCardId = slot.Node.Name;
        OwnedCards.SelectSlot(warehouse, slot.Node);
        SelectCard(slot.Node.Need<Card>("card"));
        origoCard.DrawFrontSide();
    }

    void OnMyDataChanged()
    {
        CoopUtil.ReEnableButtons();
        DrawHelps();
        OnCardClick(lastClickedCard!);
    }

    /// <summary>Shows the topic that the player has excluded from his questions, and for how long.</summary>
    void DrawTopic()
    {
        var me = Main.myData;
        var topic = me["excluded_theme"].Int;
        var end = Math.Max(me["exclusion_expire"].Long, me["vip_expire"].Long);
        var isExcluded = topic > 0 && CoopUtil.GetTimeDiff(end) > 0;
        noTopic.SetText("Label", Lang.Get("topic"));
        noTopic.SetActive(!isExcluded);
        yesTopic.SetActive(isExcluded);
        if (!isExcluded) return;
        var number = topic.ToString(CultureInfo.InvariantCulture);
        yesTopic.Need<Icon>("STATS").IconName = "topics/" + number;
        yesTopic.SetText("Topic", Lang.Get("vepscene_topic_" + number));
        yesTopic.Need<TimeCoundown>("YesTimeCountdown").targetTime = CoopUtil.GetTimeFromEpoch(end);
    }

    /// <summary>Opens the page of the player's profile where he excludes a topic from his questions.</summary>
    void OpenTopics() => OwnedCards.OpenProfile(3);
    void OnGold() => Main.ChangeScene("BankScene");
}
