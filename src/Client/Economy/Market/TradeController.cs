using System.Globalization;

namespace Vexillora.Client.Economy;

/// <summary>Base class of screens on which the player buys and sells cards. Their layouts include the template "trades" with the buttons.</summary>
public abstract class TradeController : Component
{
    /// <summary>Name of the alert for players who have too little gold.</summary>
    const string NotEnough = "NOT_ENOUGH_GOLD_FOR_EXCHANGE";

    /// <summary>Prices in gold for buying one or ten cards, and for selling one or ten.</summary>
    public int plusOnePrice, plusTenPrice, minusOnePrice, minusTenPrice;

    Button Plus1 = null!, Plus10 = null!, Minus1 = null!, Minus10 = null!;

    /// <summary>Element that shows the selected card in a large size.</summary>
    protected abstract Card Chosen { get; }

    /// <summary>Selects a card, and shows on the trade buttons how much gold such cards cost, and how much the player gets for them.</summary>
    protected void SelectCard(Card card)
    {
        Chosen.SetType(card.mytype).SetValue(card.myvalue);
        var price = Prices.OfCard(card.mytype);
        if (price > 0)
        {
            plusOnePrice = price;
            plusTenPrice = price * 10;
            minusOnePrice = price / 4;
            minusTenPrice = price / 4 * 10;
        }
        DrawPrice(Plus1, "-", plusOnePrice);
        DrawPrice(Plus10, "-", plusTenPrice);
        DrawPrice(Minus1, "+", minusOnePrice);
        DrawPrice(Minus10, "+", minusTenPrice);
        var canBeSold = !card.mytype.Contains("save");
        foreach (var (button, amount) in ((Button, int)[])[(Minus1, 1), (Minus10, 10)])
        {
            button.Node.SetActive(canBeSold);
            button.Enabled = Owned >= amount;
        }
    }

    static void DrawPrice(Button button, string sign, int gold) => button.Node.SetText("Price", sign + gold.ToString(CultureInfo.InvariantCulture));

    /// <summary>Seconds after a click during which the same button doesn't react again, so that a double click trades only once.</summary>
    const double DoubleClickSeconds = .5;

    /// <summary>The button that was clicked last, and the time of that click (see World.Time).</summary>
    (Button? Button, double Time) lastClick;

    /// <summary>Number of cards of the selected kind that the player has.</summary>
    int Owned => int.TryParse(Chosen.myvalue, CultureInfo.InvariantCulture, out var owned) ? owned : 0;

    /// <summary>
    /// Buys or sells cards. The name of the clicked button tells which of the two, and how many cards: "Plus10" buys ten, "Minus1" sells one.
    /// </summary>
    public void OnExchangeClick(Button button)
    {
        if (button == lastClick.Button && World.Time - lastClick.Time < DoubleClickSeconds) return;
        if (ReplyRules.IsUnanswered("exchange") || ReplyRules.IsUnanswered("sell")) return; // the player may think that his last click was lost
        var name = button.Node.Name;
        var buys = name.StartsWith("Plus", StringComparison.Ordinal);
        var amount = name.EndsWith("10", StringComparison.Ordinal) ? 10 : 1;
        if (buys)
        {
            var price = amount == 1 ? plusOnePrice : plusTenPrice;
            if (Main.myData["gold"].Long < price)
            {
                Main.AlertDraw(Lang.Get("AlertDraw_title_" + NotEnough), Lang.Get("AlertDraw_msg_" + NotEnough), true, true, NotEnough);
                return;
            }
            ConnectionManager.SendExchange(Chosen.mytype, amount);
        }
        else
        {
            if (Owned < amount) return;
            ConnectionManager.SendSell(Chosen.mytype, amount);
        }
        lastClick = (button, World.Time);
        CoopUtil.DisableButtons();
        SoundManager.Play(SoundManager.instance.startBoosterSound);
        Pulse((Element)Chosen.Node, .7, 10);
        AnimateTrade(buys);
    }

    /// <summary>Animates the purchase of cards, or their sale if "bought" is false. Does nothing by default.</summary>
    protected virtual void AnimateTrade(bool bought) { }

    /// <summary>Starts an animation in which an element grows and shrinks several times, each time a little less.</summary>
    public static Tween Pulse(Element element, double seconds, int times)
    {
        const float strength = .1f;
        return element.World!.Tweens.Shake(element, "scale", seconds, () =>
        {
            var scale = element.Scale;
            return () => element.Scale = scale;
        }, t => element.Scale = 1 + strength * (1 - t) * MathF.Sin(t * times * MathF.PI));
    }
}
