namespace Vexillora.Client.Home;

/// <summary>Window for the New Year's event, with fireworks over a snowy castle yard.</summary>
public sealed class EventWindowNewYear : EventWindow
{
    protected override string PlaceName => "NewYear";
}

/// <summary>Window for the Black Friday event, with a market by lantern light.</summary>
public sealed class EventWindowBlackFriday : EventWindow
{
    protected override string PlaceName => "BlackFriday";
}

/// <summary>Window for the Valentine's Day event. Its button leads to the market.</summary>
public sealed class EventWindowValentine : EventWindow
{
    protected override string PlaceName => "Valentine";

    public void OnOkBtnClick()
    {
        Main.ChangeScene("MarketScene");
        Leave();
    }
}

/// <summary>Window for the Easter event, with a countdown to the end of its sale.</summary>
public sealed class EventWindowEaster : EventWindow
{
    TimeCoundown timeCountdown = null!;

    protected override string PlaceName => "Easter";

    public override void Draw()
    {
        base.Draw();
        if (long.TryParse(Main.myData["market"]["salesoffer"]["info"].Text, out var end)) timeCountdown.targetTime = CoopUtil.GetTimeFromEpoch(end);
        timeCountdown.bgRed.SetActive(true);
        timeCountdown.bgGreen.SetActive(false);
        timeCountdown.bgBrown.SetActive(false);
    }
}

/// <summary>Window that invites players to join the Dragon Order, whose members pay for the game.</summary>
public sealed class EventDragonFoundation : EventWindow
{
    protected override string PlaceName => "DragonFoundation";

    /// <summary>Closes this window, and opens the account screen, where guests register.</summary>
    public void OnOkBtnClick() => Leave(() => Main.ChangeScene("AccountManagement"));

    /// <summary>Opens the web page about the Dragon Order.</summary>
    public void OnInfoBtnClick()
    {
        WebAddress.Open("#SERVER/pages/#LANG/dragon-order");
        Leave();
    }
}

/// <summary>Window that advertises the board game version of this game.</summary>
[DeveloperScreen(IsWindow = true)]
public sealed class EventWindowBoardgame : EventWindow
{
    protected override string PlaceName => "Inn";

    public void OnOkBtnClick()
    {
        WebAddress.Open(ConnectionManager.connectionConfigJson["boardgame_market_url"].Text);
        Leave();
    }
}
