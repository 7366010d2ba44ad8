namespace Vexillora.Client.Adviser;

/// <summary>Base class of pages in the advisor pop-up with a single illustration and a text. OK closes them.</summary>
public abstract class NoticeContent : StepsContent
{
    protected override Action[] Steps => [() => ShowStep("phase1")];
}

/// <summary>Page of the advisor pop-up with a message from the server, for example that the player is no longer in his clan.</summary>
[AdvisorPage("system_message")]
public sealed class SystemMessageContent : NoticeContent;

/// <summary>Page of the advisor pop-up that congratulates the player on winning seven stars in a day for the first time.</summary>
[AdvisorPage("daily_seven_stars")]
public sealed class DailySevenStarsContent : NoticeContent;

/// <summary>Page of the advisor pop-up that congratulates the player on playing seven matches in a day for the first time.</summary>
[AdvisorPage("daily_seven_games")]
public sealed class DailySevenGamesContent : NoticeContent;

/// <summary>Page of the advisor pop-up that tells the player that he appears in a ranking list for the first time. OK opens the list.</summary>
[AdvisorPage("first_time_ranklist")]
public sealed class FirstTimeRanklistContent : NoticeContent
{
    public override void OnCloseClick()
    {
        base.OnCloseClick();
        Main.ChangeScene("RanklistScene_tutorial");
    }
}

/// <summary>Page of the advisor pop-up that leads back to the home screen.</summary>
[DeveloperScreen]
[AdvisorPage("go_to_home")]
public sealed class GoToHomeContent : NoticeContent
{
    public override void OnCloseClick()
    {
        base.OnCloseClick();
        Main.ChangeScene("HomeScene");
    }
}

/// <summary>
/// Page of the advisor pop-up that explains that only seven matches a day count for the season, and that a later match can only replace a
/// weaker one.
/// </summary>
[AdvisorPage("daily_seven_complete")]
public sealed class DailySevenCompleteContent : StepsContent
{
    protected override Action[] Steps =>
    [
        () => ShowStep("phase0", "ADVISOR_TALK", Lang.Get("daily_seven_complete")),
        () => ShowStep("phase1", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward")),
    ];
}
