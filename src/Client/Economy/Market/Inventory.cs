using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>Panel with the player's six kinds of booster (cards for use in matches). A click on a kind that has run out opens the market.</summary>
[DeveloperScreen(IsWindow = true)]
public sealed class Inventory : Component
{
    /// <summary>Whether the player can open the market by clicking a booster that has run out.</summary>
    public bool exchangee = true;

    /// <summary>The player's gold when the panel was last drawn.</summary>
    public int gold;

    protected override void FirstFrame() => Draw();

    void OnMyDataChanged()
    {
        if (Main.myData["gold"].Int < gold) SlideUp(gold - Main.myData["gold"].Int);
        Draw();
    }

    void Draw()
    {
        gold = Main.myData["gold"].Int;
        Node.SetText("GOLD_PANEL_TEXT", CoopUtil.FormatNumbers(gold));
        foreach (var kind in CardKinds.Boosters) DrawBooster(Node.Need<Element>("INVENTORY_" + kind.ToUpperInvariant()), kind);
    }

    void DrawBooster(Element panel, string kind)
    {
        var boosters = Main.myData["boosters"];
        var count = boosters[kind].Int;
        var free = CoopUtil.GetTimeDiff(boosters["fh_" + kind].Long);
        var card = panel.Need<Card>("Card");
        card.SetType(kind).SetValue(count.ToString(CultureInfo.InvariantCulture));
        card.DrawFrontSide();
        card.Node.Get<Button>()?.Remove();

        var offers = count < 1 && exchangee && free == 0;
        if (offers) panel.GetOrAdd<Button>().OnClick(() => OnPlusClick(kind));
        else panel.Get<Button>()?.Remove();
        panel.Show("PRICETAG", offers);
        var plus = panel.Need<Element>("ADD button");
        plus.SetActive(offers);
        var motion = "plus " + kind;
        World.Tweens.Stop(motion);
        if (offers) TradeController.Pulse(plus, 1, 8).After(1).Loop().Id(motion);

        var clan = ClanV2Helper.myClanData;
        var isFree = free > 0 && clan.Exists && free >= CoopUtil.GetTimeDiff(clan["fh_" + kind].Long);
        panel.Show("Card_free", isFree);
        if (!isFree) return;
        panel.Need<Card>("Card_free").SetType(kind).SetValue("free");
        panel.Need<Card>("Card_free").DrawFrontSide();
    }

    /// <summary>Animates the amount of gold that the player has just spent.</summary>
    void SlideUp(int spent)
    {
        var number = Node.Need<Text>("MINUS_2000");
        number.Value = "-" + CoopUtil.FormatNumbers(spent);
        number.ShiftY = 0;
        number.Opacity = 1;
        number.MoveTo(0, -50, 1);
        number.FadeTo(0, 1);
    }

    /// <summary>Opens the market with the trade window for a kind of booster, such as "half".</summary>
    public void OnPlusClick(string kind)
    {
        MarketScene.startCardId = kind;
        Main.ChangeScene("MarketScene");
    }

    void OnPlusGoldClick() => Main.ChangeScene("MarketScene");
}
