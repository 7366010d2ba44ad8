namespace Vexillora.Client.Economy;

/// <summary>Shows a price in gems, or how many gems the player has. Layout template "gemprices".</summary>
public sealed class GemPrices : Component
{
    const float FreeText = 125 / 255f, FreeIcon = .5f;

    static readonly string[] gems = ["emerald", "sapphire", "ruby"];

    /// <summary>Shows a price, in red where the player has too few gems. Returns whether he can pay it.</summary>
    public bool Draw(int emerald, int sapphire, int ruby)
    {
        var payable = true;
        foreach (var (gem, price) in gems.Zip((int[])[emerald, sapphire, ruby]))
        {
            var (text, icon) = SetAmount(gem, price);
            var lacks = price > Main.myData[gem].Int;
            payable &= !lacks;
            text.Color = lacks ? "danger" : "ink";
            text.Opacity = price > 0 ? 1 : FreeText;
            icon.Fade = price > 0 ? 1 : FreeIcon;
        }
        return payable;
    }

    /// <summary>Shows how many gems the player has.</summary>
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
