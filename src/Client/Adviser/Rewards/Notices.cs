namespace Vexillora.Client.Adviser;

/// <summary>Something to be told that is done with one OK; the words are the bubble's.</summary>
public abstract class NoticeContent : StepsContent
{
    protected override Action[] Steps => [() => Tell("phase1")];
}

/// <summary>What the makers of the game have to say.</summary>
[AdviserPage("system_message")]
public sealed class SystemMessageContent : NoticeContent;

/// <summary>Seven stars in one day.</summary>
[AdviserPage("daily_seven_stars")]
public sealed class DailySevenStarsContent : NoticeContent;

/// <summary>Seven matches in one day.</summary>
[AdviserPage("daily_seven_games")]
public sealed class DailySevenGamesContent : NoticeContent;

/// <summary>The player's name stands on the first ranklist of his life.</summary>
[AdviserPage("first_time_ranklist")]
public sealed class FirstTimeRanklistContent : NoticeContent
{
    public override void OnCloseClick()
    {
        base.OnCloseClick();
        Main.ChangeScene("RanklistScene_tutorial");
    }
}

/// <summary>Leads home, with whatever the server has to give on the way.</summary>
[FromPanel]
[AdviserPage("go_to_home")]
public sealed class GoToHomeContent : NoticeContent
{
    public override void OnCloseClick()
    {
        base.OnCloseClick();
        Main.ChangeScene("HomeScene");
    }
}

/// <summary>A match came too late to count: seven results of the day are in.</summary>
[AdviserPage("daily_seven_complete")]
public sealed class DailySevenCompleteContent : StepsContent
{
    protected override Action[] Steps =>
    [
        () => Tell("phase0", "ADVISOR_TALK", Lang.Get("daily_seven_complete")),
        () => Tell("phase1", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward")),
    ];
}
