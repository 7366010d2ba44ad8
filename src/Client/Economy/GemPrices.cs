namespace Vexillora.Client.Economy;

/// <summary>Shows a price in gems, or the player's own gems. Layout template "gemprices".</summary>
public sealed class GemPrices : Component
{
    /// <summary>Opacity of the number and of the icon for kinds of gem that the price doesn't include.</summary>
    const float FreeTextOpacity = 125 / 255f, FreeIconOpacity = .5f;

    static readonly string[] gems = ["emerald", "sapphire", "ruby"];

    /// <summary>Shows a price. Numbers are red if the player has too few gems of that kind. Returns whether he can pay the price.</summary>
    public bool Draw(int emerald, int sapphire, int ruby)
    {
        var payable = true;
        foreach (var (gem, price) in gems.Zip((int[])[emerald, sapphire, ruby]))
        {
            var (text, icon) = SetAmount(gem, price);
            var isMissing = price > Main.myData[gem].Int;
            payable &= !isMissing;
            text.Color = isMissing ? "danger" : "ink";
            text.Opacity = price > 0 ? 1 : FreeTextOpacity;
            icon.Fade = price > 0 ? 1 : FreeIconOpacity;
        }
        return payable;
    }

    /// <summary>Shows the player's own gems.</summary>
    public void DrawMine()
    {
        foreach (var gem in gems) SetAmount(gem, Main.myData[gem].Int);
    }

    (Text Value, Icon Icon) SetAmount(string gem, int number)
    {
        var value = Node.Need<Text>(gem + "/value");
        value.Value = CoopUtil.FormatNumbers(number);
        return (value, Node.Need<Icon>(gem + "/icon"));
    }
}
