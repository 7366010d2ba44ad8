namespace Vexillora.Client.Champ;

/// <summary>Part of the ranklist screen: the panel with the gems for the player's rank, and for the next higher rank that brings gems.</summary>
public sealed partial class RanklistScene
{
    const int StarsForGems = 7, LastOfFame = 1000, LastOfPeriod = 999;

    /// <summary>Season points that a player needs to earn gems for his rank in the season.</summary>
    static readonly int league = CoopUtil.PointsOfLevel(14);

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
            if (points > league) DrawGems(TopListHelper.boards[type]);
        }
        else if (IsDaily && time == "")
        {
            var mark = scores[$"daily_{type}_score"].Int;
            if (mark >= StarsForGems) DrawGems(TopListHelper.boards[type]);
            else DrawProgress(mark);
        }
        else if (type == "alltime") DrawPlace(alltimePlace, LastOfFame, "ranklist_alltime_onlist_1", "ranklist_alltime_nolist_1");
        else if (time != "") DrawPlace(prevPlace, LastOfPeriod, "ranklist_gems_prev_place", "ranklist_no_on_list_text");

        leagueCover.SetActive(type == "season" && points < league);
        leagueCover.SetText("Text", Lang.Get("ranklist_rewards_league"));
    }

    void DrawProgress(int mark)
    {
        dailyProgress.SetActive(true);
        dailyProgress.Need<StarsForBox>("active/ICONS").DrawStars(mark);
        dailyProgress.Need<StarsForBox>("next/ICONS").DrawStars(StarsForGems);
        dailyProgress.SetText("active/text", "Act: " + mark);
    }

    void DrawPlace(Element panel, int last, string onList, string notOnList)
    {
        panel.SetActive(true);
        var isOnList = myPosition >= 0 && myPosition <= last;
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
        var (holdsPlace, isFirst) = (board.ActPos >= 1, board.ActPos == 1);
        gemPanel.Show("next", !isFirst);
        gemPanel.Show("first", isFirst);
        gemPanel.Show("active/top", holdsPlace);
        gemPanel.Show("active/next_text", !holdsPlace);
        gemPanel.SetText("active/next_text", Lang.Get(board.NextPosType == "local" ? "ranklist_gems_go_local_1000" : "ranklist_gems_go_1000"));
        if (holdsPlace) gemPanel.Need<TopBadge>("active/top/TopBadge").Draw(board.ActPos);
        DrawFlag("active/top/Flags", board.ActPosType);
        if (isFirst) return;
        gemPanel.Need<TopBadge>("next/TopBadge").Draw(board.NextPos);
        DrawFlag("next/Flags", board.NextPosType);
        DrawCards("next", board.NextGems);
    }

    /// <summary>Shows the flag of the player's language beside a rank among players of that language; hides it for worldwide ranks.</summary>
    void DrawFlag(string path, string placeType)
    {
        gemPanel.Show(path, placeType == "local");
        gemPanel.Need<Flags>(path).Draw(Lang.langId);
    }

    void DrawCards(string panel, int[] gems)
    {
        DrawCard(panel, "card3", "ruby", gems[1]);
        DrawCard(panel, "card2", "sapphire", gems[2]);
        DrawCard(panel, "card1", "emerald", gems[3]);
    }

    /// <summary>Shows the number of gems of one kind, or a faint card back if there are none.</summary>
    void DrawCard(string panelName, string cardName, string kind, int value)
    {
        var card = gemPanel.Need<Card>(panelName + "/" + cardName).SetType(kind).SetValue(value > 0 ? value.ToString() : "");
        card.backBg.Opacity = .25f;
        if (value > 0) card.DrawFrontSide();
        else card.DrawBackSide();
    }
}
