namespace Vexillora.Client.Economy;

/// <summary>What something costs in gems, or how many the player has. In layouts: the template "gemprices".</summary>
public sealed class GemPrices : Component
{
    const float FreeText = 125 / 255f, FreeIcon = .5f;

    static readonly string[] gems = ["emerald", "sapphire", "ruby"];

    /// <summary>Marks each price by what the player owns; false when he can't pay one of them.</summary>
    public bool Draw(int emerald, int sapphire, int ruby)
    {
        var payable = true;
        foreach (var (gem, price) in gems.Zip((int[])[emerald, sapphire, ruby]))
        {
            var (text, icon) = Parts(gem, price);
            var lacks = price > Main.myData[gem].Int;
            payable &= !lacks;
            text.Color = lacks ? "danger" : "ink";
            text.Opacity = price > 0 ? 1 : FreeText;
            icon.Fade = price > 0 ? 1 : FreeIcon;
        }
        return payable;
    }

    /// <summary>What the player owns.</summary>
    public void DrawMine()
    {
        foreach (var gem in gems) Parts(gem, Main.myData[gem].Int);
    }

    (Text Value, Icon Icon) Parts(string gem, int number)
    {
        var value = Node.Need<Text>(gem + "/value");
        value.Value = CoopUtil.FormatNumbers(number);
        return (value, Node.Need<Icon>(gem + "/icon"));
    }
}
