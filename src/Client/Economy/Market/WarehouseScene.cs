using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>Stock and trade on one page, with the topic that the player is spared.</summary>
[FromPanel]
public sealed class WarehouseScene : Trader
{
    /// <summary>The kind of card that is chosen; the next visit begins with it.</summary>
    [Belongs(Of.Player)] public static string startCardId = "answ";

    Element warehouse = null!, noTopic = null!, yesTopic = null!;
    Text ribbonText = null!;
    Card origoCard = null!;
    Button? lastClickedCard;

    protected override Card Chosen => origoCard;

    protected override void FirstFrame()
    {
        ribbonText.SetKey("warehouse_ribbon");
        DrawHelps();
        var start = Config.PriceOf(startCardId) > 0 ? startCardId : "half";
        OnCardClick(warehouse.Need<Button>(start));
    }

    void DrawHelps()
    {
        Node.Say("GOLD_PANEL_TEXT", CoopUtil.FormatNumbers(Main.myData["gold"].Long));
        Stock.Draw(warehouse);
        DrawTopic();
    }

    public void OnCardClick(Button place)
    {
        (lastClickedCard, startCardId) = (place, place.Node.Name);
        Stock.Mark(warehouse, place.Node);
        Offer(place.Node.Need<Card>("card"));
        origoCard.DrawFrontSide();
    }

    void OnMyDataChanged()
    {
        CoopUtil.ReEnableButtons();
        DrawHelps();
        OnCardClick(lastClickedCard!);
    }

    /// <summary>A topic is kept away as long as it was paid for, or as long as the player belongs to the Dragon Order.</summary>
    void DrawTopic()
    {
        var me = Main.myData;
        var (topic, end) = (me["excluded_theme"].Int, Math.Max(me["exclusion_expire"].Long, me["vip_expire"].Long));
        var isSpared = topic > 0 && CoopUtil.GetTimeDiff(end) > 0;
        noTopic.Say("Label", Lang.Get("topic"));
        noTopic.SetActive(!isSpared);
        yesTopic.SetActive(isSpared);
        if (!isSpared) return;
        var number = topic.ToString(CultureInfo.InvariantCulture);
        yesTopic.Need<Icon>("STATS").Picture = "topics/" + number;
        yesTopic.Say("Topic", Lang.Get("vepscene_topic_" + number));
        yesTopic.Need<TimeCoundown>("YesTimeCountdown").targetTime = CoopUtil.GetTimeFromEpoch(end);
    }

    void OpenTopics() => Stock.OpenProfile(3);
    void OnGold() => Main.ChangeScene("BankScene");
}
