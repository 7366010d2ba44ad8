namespace Vexillora.Client.Home;

/// <summary>What the player has reached, and what asks for him.</summary>
public static partial class HomeTiles
{
    const int FirstOfLegends = 14;

    /// <summary>A good match came too late to count; until midnight it may take the place of another one.</summary>
    static IEnumerable<Element> PutSavePoints()
    {
        if (Main.myData["scores"]["daily_season_offer"].Int > 0) yield return Tile("savePointsScrollItem", OnSavePointsListItemClick);
    }

    static void OnSavePointsListItemClick()
    {
        if (Main.myData["scores"]["daily_season_offer"].Int > 0) Main.ChangeScene("SavePointsScene");
    }

    /// <summary>Reminds guests that an account keeps their castle.</summary>
    static IEnumerable<Element> PutWolforderAlert()
    {
        if (AccountManagement_helper.GetMyAccountRank() == "fox") yield return Tile("wolforderAlertScrollItem", Main.DrawWolforderAlertWindow);
    }

    /// <summary>The cards along the legends' season: one can be taken, or a needle creeps towards the next.</summary>
    static IEnumerable<Element> PutLegendBonus()
    {
        int[] limits = [.. Main.legendBonusList["data"].Select(step => step["limit"].Int)];
        var scores = Main.myData["scores"];
        var (taken, takenVip, points) = (scores["legend_bonus_rewarded"].Int, scores["legend_bonus_vip_rewarded"].Int, scores["season_points"].Int);
        if (Main.myData["soldier"].Int < FirstOfLegends || limits.Length == 0 || taken >= limits[^1] && takenVip >= limits[^1]) yield break;

        var tile = Tile("legendBonusScrollItem", () => Main.DrawEventWindow("LegendBonusWindow"));
        var isVip = AccountManagement_helper.GetMyAccountRank() == "dragon";
        var canTake = points >= NextLimit(limits, taken) || isVip && points >= NextLimit(limits, takenVip);
        foreach (var part in (string[])["UPGRADE ALERT", "Chest"]) tile.Show(part, canTake);
        foreach (var part in (string[])["Progress", "Goal", "TimeCountdown"]) tile.Show(part, !canTake);
        if (!canTake)
        {
            CountDown(tile, Main.myData["week_close"].Long, "bgBrown");
            var from = taken == 0 ? CoopUtil.PointsOfLevel(FirstOfLegends) : taken;
            var to = limits.FirstOrDefault(limit => limit > taken || isVip && limit > takenVip);
            tile.Need<Dial>("Progress").Draw("legendbonusprogresstween", to == from ? 0 : (points - from) * 100L / (to - from) / 100f);
        }
        yield return tile;
    }

    /// <summary>The step behind the last one that was taken; none is left behind the last of all.</summary>
    static int NextLimit(int[] limits, int taken) =>
        taken == 0 ? limits[0] : Array.LastIndexOf(limits, taken) is >= 0 and var last ? last + 1 < limits.Length ? limits[last + 1] : int.MaxValue : 0;

    /// <summary>The colour tells what ends: bgBrown, bgGreen or bgRed.</summary>
    static void CountDown(Element tile, long to, string color)
    {
        var countdown = tile.Need<TimeCoundown>("TimeCountdown");
        countdown.targetTime = CoopUtil.GetTimeFromEpoch(to);
        foreach (var background in (Element[])[countdown.bgBrown, countdown.bgGreen, countdown.bgRed]) background.SetActive(background.Name == color);
    }

    /// <summary>Questions wait to be tried out, or to be compared.</summary>
    static IEnumerable<Element> PutLibraryItems()
    {
        if (Main.myData["question_testing"] != 0)
            yield return Tile("libraryScrollViewItem", () => Open("library_question_testing"), new() { ["text"] = "@library_stat_l5", ["icon"] = "quill" });
        if (Main.myData["question_rating"] != 0)
            yield return Tile("libraryScrollViewItem", () => Open("library_question_rating"), new() { ["text"] = "@library_stat_l7", ["icon"] = "scales" });
    }
}
