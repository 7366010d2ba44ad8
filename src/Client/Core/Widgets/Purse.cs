namespace Vexillora.Client.Core;

/// <summary>Shows the player's gold and gems, and updates them on every change.</summary>
public sealed class Purse : Component
{
    protected override void Shown() => Draw();

    void OnMyDataChanged() => Draw();

    void Draw()
    {
        foreach (var counter in ((Element)Node).Elements) counter.SetText("Value", CoopUtil.FormatNumbers(Main.myData[counter.Name].Long));
    }

    void ToMarket() => Main.ChangeScene("MarketScene");
}
