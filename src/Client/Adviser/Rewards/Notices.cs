namespace Vexillora.Client.Adviser;

/// <summary>Base of pages with a single illustration, which OK closes. The speech bubble contains the text.</summary>
public abstract class NoticeContent : StepsContent
{
    protected override Action[] Steps => [() => ShowStep("phase1")];
}

/// <summary>Shows a message from the game's operators.</summary>
[AdviserPage("system_message")]
public sealed class SystemMessageContent : NoticeContent;

/// <summary>Congratulates the player on his first day with seven stars.</summary>
[AdviserPage("daily_seven_stars")]
public sealed class DailySevenStarsContent : NoticeContent;

/// <summary>Congratulates the player on his first day with seven matches.</summary>
[AdviserPage("daily_seven_games")]
public sealed class DailySevenGamesContent : NoticeContent;

/// <summary>Tells the player that he is on a ranking list for the first time, and opens the list.</summary>
[AdviserPage("first_time_ranklist")]
public sealed class FirstTimeRanklistContent : NoticeContent
{
    public override void OnCloseClick()
    {
        base.OnCloseClick();
        Main.ChangeScene("RanklistScene_tutorial");
    }
}

/// <summary>Leads the player to the home screen.</summary>
[DeveloperScreen]
[AdviserPage("go_to_home")]
public sealed class GoToHomeContent : NoticeContent
{
    public override void OnCloseClick()
    {
        base.OnCloseClick();
        Main.ChangeScene("HomeScene");
    }
}

/// <summary>Explains that only seven matches a day count, and that a later one can only replace a worse one.</summary>
[AdviserPage("daily_seven_complete")]
public sealed class DailySevenCompleteContent : StepsContent
{
    protected override Action[] Steps =>
    [
        () => ShowStep("phase0", "ADVISOR_TALK", Lang.Get("daily_seven_complete")),
        () => ShowStep("phase1", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward")),
    ];
}
