namespace Vexillora.Client.Home;

/// <summary>Fireworks over a snowy yard.</summary>
public sealed class EventWindowNewYear : EventWindow
{
    protected override string Stage => "NewYear";
}

/// <summary>A market by lantern light.</summary>
public sealed class EventWindowBlackFriday : EventWindow
{
    protected override string Stage => "BlackFriday";
}

/// <summary>A knight with a rose behind his back; his button leads to the market.</summary>
public sealed class EventWindowValentine : EventWindow
{
    protected override string Stage => "Valentine";

    public void OnOkBtnClick()
    {
        Main.ChangeScene("MarketScene");
        Leave();
    }
}

/// <summary>Hares and painted eggs. They stay until the sale ends.</summary>
public sealed class EventWindowEaster : EventWindow
{
    TimeCoundown timeCountdown = null!;

    protected override string Stage => "Easter";

    public override void Draw()
    {
        base.Draw();
        if (long.TryParse(Main.myData["market"]["salesoffer"]["info"].Text, out var end)) timeCountdown.targetTime = CoopUtil.GetTimeFromEpoch(end);
        timeCountdown.bgRed.SetActive(true);
        timeCountdown.bgGreen.SetActive(false);
        timeCountdown.bgBrown.SetActive(false);
    }
}

/// <summary>A dragon asleep around the gate: the order that keeps the game alive.</summary>
public sealed class EventDragonFoundation : EventWindow
{
    protected override string Stage => "DragonFoundation";

    public void OnOkBtnClick() => Leave(() => Main.ChangeScene("AccountManagement"));

    public void OnInfoBtnClick()
    {
        WebAddress.Open("#SERVER/pages/#LANG/foundation");
        Leave();
    }
}

/// <summary>The game as a board game, for those who like to sit around a table.</summary>
[FromPanel(IsWindow = true)]
public sealed class EventWindowBoardgame : EventWindow
{
    protected override string Stage => "Inn";

    public void OnOkBtnClick()
    {
        WebAddress.Open(ConnectionManager.connectionConfigJson["boardgame_market_url"].Text);
        Leave();
    }
}
