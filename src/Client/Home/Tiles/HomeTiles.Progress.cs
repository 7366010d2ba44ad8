namespace Vexillora.Client.Home;

/// <summary>Part of HomeTiles: the tiles for the player's progress and for things that he can do now.</summary>
public static partial class HomeTiles
{
    /// <summary>
    /// Creates the tile that opens the screen <see cref="SavePointsScene"/>, where the player can pay for a better match to count in place of a weak
    /// one of the day.
    /// </summary>
    static IEnumerable<Element> PutSavePoints()
    {
        if (Main.myData["scores"]["daily_season_offer"].Int > 0) yield return CreateTile("savePointsScrollItem", OnSavePointsListItemClick);
    }

    static void OnSavePointsListItemClick()
    {
        if (Main.myData["scores"]["daily_season_offer"].Int > 0) Main.ChangeScene("SavePointsScene");
    }

    /// <summary>Creates the tile that reminds guests to register.</summary>
    static IEnumerable<Element> PutWolforderAlert()
    {
        if (AccountManagement_helper.GetMyAccountRank() == "fox") yield return CreateTile("wolforderAlertScrollItem", Main.DrawWolforderAlertWindow);
    }

    /// <summary>
    /// Creates the tile for the bonus cards that players get for season points from soldier level 14 on. It shows that a card can be taken, or the
    /// progress towards the next one.
    /// </summary>
    static IEnumerable<Element> PutLegendBonus()
    {
        int[] limits = [.. Main.legendBonusList["data"].Select(step => step["limit"].Int)];
        var scores = Main.myData["scores"];
        var taken = scores["legend_bonus_rewarded"].Int;
        var takenVip = scores["legend_bonus_vip_rewarded"].Int;
        var points = scores["season_points"].Int;
        var isLegend = Main.myData["soldier"].Int >= SoldierLevels.FirstOfLegends;
        if (!isLegend || limits.Length == 0) yield break;
        var hasTakenAll = taken >= limits[^1] && takenVip >= limits[^1];
        if (hasTakenAll) yield break;

        var tile = CreateTile("legendBonusScrollItem", () => Main.DrawEventWindow("LegendBonusWindow"));
        var isVip = AccountManagement_helper.GetMyAccountRank() == "dragon";
        var canTake = points >= NextLimit(limits, taken) || isVip && points >= NextLimit(limits, takenVip);
        foreach (var part in (string[])["UPGRADE ALERT", "Chest"]) tile.Show(part, canTake);
        foreach (var part in (string[])["Progress", "Goal", "TimeCountdown"]) tile.Show(part, !canTake);
        if (!canTake)
        {
            CountDown(tile, Main.myData["week_close"].Long, "bgBrown");
            var from = taken == 0 ? CoopUtil.PointsOfLevel(SoldierLevels.FirstOfLegends) : taken;
            var to = limits.FirstOrDefault(limit => limit > taken || isVip && limit > takenVip);
            var progress = to == from ? 0 : (points - from) * 100L / (to - from) / 100f;
            tile.Need<Dial>("Progress").Draw("legendbonusprogresstween", progress);
        }
        yield return tile;
    }

    /// <summary>Returns the season points that the player needs for his next bonus card, or int.MaxValue if he has already taken all cards.</summary>
    /// <param name="limits">Season points for each bonus card, in ascending order.</param>
    /// <param name="taken">Season points for the last card that he has taken; 0 if he hasn't taken any.</param>
    static int NextLimit(int[] limits, int taken)
    {
        if (taken == 0) return limits[0];
        var last = Array.LastIndexOf(limits, taken);
        if (last < 0) return 0;
        return last + 1 < limits.Length ? limits[last + 1] : int.MaxValue;
    }

    /// <summary>Shows a countdown on a tile. "to" is its end in Unix time, "color" the background: "bgBrown", "bgGreen" or "bgRed".</summary>
    static void CountDown(Element tile, long to, string color)
    {
        var countdown = tile.Need<TimeCoundown>("TimeCountdown");
        countdown.targetTime = CoopUtil.GetTimeFromEpoch(to);
        foreach (var background in (Element[])[countdown.bgBrown, countdown.bgGreen, countdown.bgRed]) background.SetActive(background.Name == color);
    }

    /// <summary>Creates the tiles that invite the player to test or to rate questions from the question library.</summary>
    static IEnumerable<Element> PutLibraryItems()
    {
        if (Main.myData["question_testing"] != 0)
            yield return CreateTile("libraryScrollViewItem", () => Open("library_question_testing"),
                new() { ["text"] = "@library_stat_l5", ["icon"] = "quill" });
        if (Main.myData["question_rating"] != 0)
            yield return CreateTile("libraryScrollViewItem", () => Open("library_question_rating"),
                new() { ["text"] = "@library_stat_l7", ["icon"] = "scales" });
    }
}
