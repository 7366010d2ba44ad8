namespace Vexillora.Client.Adviser;

/// <summary>Page of the advisor pop-up that gives the player gold for winning 1, 3, 5 or 7 stars in a day.</summary>
[AdvisorPage("dailygold")]
public sealed class DailygoldContent : StepsContent
{
    const int Stars = 7;

    static string Info => Reward["info"].Text;
    /// <summary>Number of stars for which the player gets the gold: 1, 3, 5 or 7. He wins them in ranked matches.</summary>
    static int Count => Reward["info"].Int;

    /// <summary>Number of stars that the player must win today to get gold again. The highest goal is 7.</summary>
    static int Goal => Count switch { 5 or 7 => 7, 3 => 5, _ => 0 }; // the page for the first star shows no goal

    protected override Action[] Steps => Reward["message"] == "pro" ? [DrawProVersion] : [DrawPhase1, DrawPhase2, DrawPhase3];

    /// <summary>Shows the number of stars for which the player gets the gold.</summary>
    void DrawPhase1()
    {
        var phase = ShowStep("phase1", "ADVISOR_TALK", TextFor("p1"));
        FillStars(phase, Count);
        foreach (var alert in phase.Need<Node>("Alerts").Children) alert.SetActive(alert.Name == Info);
    }

    /// <summary>Shows the reward.</summary>
    void DrawPhase2() => ShowRewardCards("phase2", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward"));

    /// <summary>Shows how many stars the player needs for the next gold, or that he has earned all of today's.</summary>
    void DrawPhase3()
    {
        var phase = ShowStep("phase3", "ADVISOR_TALK", TextFor("p3"));
        FillStars(phase, Goal);
        foreach (var alert in phase.Need<Node>("Alerts").Children) alert.SetActive(Count == Stars || alert.Name == Goal.ToString());
    }

    /// <summary>Shows only the gold. Used for the first star of a day, and for players who have seen the explanations before.</summary>
    void DrawProVersion() => ShowRewardCards("phase2", "ADVISOR_TALK", TextFor("p1"));

    static string TextFor(string part) => Lang.Get($"daily_gold_{Info}_{part}");

    /// <summary>Fills the first "count" stars on the banner one after another. Stars that the player hasn't won yet are pale.</summary>
    /// <param name="phase">Element that contains the banner.</param>
    static void FillStars(Element phase, int count)
    {
        var won = Math.Max(Count, CoopUtil.GetDailyValues("score").Sum()); // a match can bring two stars, of which only the first brings gold
        var stars = phase.Need<Element>("Stars");
        for (var n = 1; n <= Stars; n++)
        {
            var star = stars.Need<Element>(n.ToString());
            var filled = star.Need<Element>("Filled");
            star.Show("Empty", n > count);
            filled.SetActive(n <= count);
            if (n > count) continue;
            filled.Opacity = n <= won ? 1 : .35f; // stars that are still to be won are pale
            filled.Scale = 0;
            filled.ScaleTo(1, .45).With(Ease.OutBack).After(.35 + .16 * n);
        }
    }
}
