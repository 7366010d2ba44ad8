namespace Vexillora.Client.Champ;

/// <summary>
/// Part of the ranking screen: the panel with the gems that the player earns for his current rank, and with the next higher reward.
/// </summary>
public sealed partial class RanklistScene
{
    /// <summary>Last index in the hall of fame at which a player is told his rank. Players below it read that they aren't in the list.</summary>
    const int LastHallOfFameIndex = 1000;

    /// <summary>
    /// Last index in the ranking of an earlier day, week or season at which a player is told his rank. Players below it read that they aren't in the
    /// list.
    /// </summary>
    const int LastPeriodIndex = 999;

    /// <summary>Season points that a player needs to earn gems for his rank in the season.</summary>
    static readonly int pointsForGems = CoopUtil.PointsOfLevel(SoldierLevels.FirstOfLegends);

    Element gemPanel = null!, dailyProgress = null!, alltimePlace = null!, prevPlace = null!, leagueCover = null!;

    void OnTopListDataReady() => DrawGemRewards();

    void DrawGemRewards()
    {
        foreach (var panel in new[] { gemPanel, dailyProgress, alltimePlace, prevPlace }) panel.SetActive(false);
        if (!TopListHelper.ready) return;
        var scores = Main.myData["scores"];
        var points = scores["season_points"].Int;
        if (type == "season" && time == "")
        {
            if (points > pointsForGems) DrawGems(TopListHelper.boards[type]);
        }
        else if (IsDaily && time == "")
        {
            var stars = scores[$"daily_{type}_score"].Int;
            if (stars >= DailyRules.StarsForGems) DrawGems(TopListHelper.boards[type]);
            else DrawProgress(stars);
        }
        else if (type == "alltime") DrawRank(alltimePlace, LastHallOfFameIndex, "ranklist_alltime_onlist_1", "ranklist_alltime_nolist_1");
        else if (time != "") DrawRank(prevPlace, LastPeriodIndex, "ranklist_gems_prev_place", "ranklist_no_on_list_text");

        leagueCover.SetActive(type == "season" && points < pointsForGems);
        leagueCover.SetText("Text", Lang.Get("ranklist_rewards_league"));
    }

    /// <summary>Shows how many stars the player has won today in this kind of match, and how many he needs to earn gems.</summary>
    void DrawProgress(int stars)
    {
        dailyProgress.SetActive(true);
        dailyProgress.Need<StarsForBox>("active/ICONS").DrawStars(stars);
        dailyProgress.Need<StarsForBox>("next/ICONS").DrawStars(DailyRules.StarsForGems);
        dailyProgress.SetText("active/text", "Act: " + stars);
    }

    /// <summary>
    /// Shows the player's rank on a panel, or that he isn't in the ranking up to "lastIndex". "onList" and "notOnList" are the keys of the texts for
    /// these two cases.
    /// </summary>
    void DrawRank(Element panel, int lastIndex, string onList, string notOnList)
    {
        panel.SetActive(true);
        var isOnList = myPosition >= 0 && myPosition <= lastIndex;
        panel.Show("im_on_list", isOnList);
        panel.Show("im_not_on_list", !isOnList);
        panel.SetText("im_on_list/Label1", Lang.Get(onList));
        panel.SetText("im_on_list/Label2", myPosition + 1 + ".");
        panel.SetText("im_on_list/Label3", Lang.Get("ranklist_alltime_onlist_3"));
        panel.SetText("im_not_on_list/Label1", Lang.Get(notOnList));
    }

    void DrawGems(TopListHelper.Board board)
    {
        gemPanel.SetActive(true);
        DrawCards("active", board.ActGems);
        var hasRank = board.ActPos >= 1;
        var isFirst = board.ActPos == 1;
        gemPanel.Show("next", !isFirst);
        gemPanel.Show("first", isFirst);
        gemPanel.Show("active/top", hasRank);
        gemPanel.Show("active/next_text", !hasRank);
        gemPanel.SetText("active/next_text", Lang.Get(board.NextPosType == "local" ? "ranklist_gems_go_local_1000" : "ranklist_gems_go_1000"));
        if (hasRank) gemPanel.Need<TopBadge>("active/top/TopBadge").DrawRange(board.ActPos);
        DrawFlag("active/top/Flags", board.ActPosType);
        if (isFirst) return;
        gemPanel.Need<TopBadge>("next/TopBadge").DrawRange(board.NextPos);
        DrawFlag("next/Flags", board.NextPosType);
        DrawCards("next", board.NextGems);
    }

    /// <summary>Shows the flag of the player's language if a rank counts only among players of this language.</summary>
    /// <param name="path">Path of the flag's element within <see cref="gemPanel"/>, such as "next/Flags".</param>
    /// <param name="rankType">"local" for a rank among players of the player's language, "global" for a rank among all players.</param>
    void DrawFlag(string path, string rankType)
    {
        gemPanel.Show(path, rankType == "local");
        gemPanel.Need<Flags>(path).Draw(Lang.langId);
    }

    /// <summary>Shows the gems of a reward on three cards.</summary>
    /// <param name="panel">"active" for the player's current reward, "next" for the next higher one.</param>
    /// <param name="gems">Number of rubies (at index 1), sapphires (2) and emeralds (3).</param>
    void DrawCards(string panel, int[] gems)
    {
        DrawCard(panel, "card3", "ruby", gems[1]);
        DrawCard(panel, "card2", "sapphire", gems[2]);
        DrawCard(panel, "card1", "emerald", gems[3]);
    }

    /// <summary>Shows on a card how many gems of one kind, such as "ruby", the player earns. If there are none, shows a faint card back.</summary>
    /// <param name="panelName">"active" for the player's current reward, "next" for the next higher one.</param>
    /// <param name="cardName">Name of the card's element: "card1", "card2" or "card3".</param>
    void DrawCard(string panelName, string cardName, string kind, int value)
    {
        var card = gemPanel.Need<Card>(panelName + "/" + cardName).SetType(kind).SetValue(value > 0 ? value.ToString() : "");
        card.backBg.Opacity = .25f;
        if (value > 0) card.DrawFrontSide();
        else card.DrawBackSide();
    }
}
