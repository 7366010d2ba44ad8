namespace Vexillora.Client.Home;

/// <summary>Part of HomeTiles: the tiles for the soldier's next level and for rewarded videos (advertisements that earn a reward).</summary>
public static partial class HomeTiles
{
    /// <summary>Creates the tile for the soldier's next level, which shows the progress towards it, and whether the player can buy it now.</summary>
    static IEnumerable<Element> PutMyProgress()
    {
        var me = Main.myData;
        var level = Main.myData["soldier"].Int;
        if (level >= BarrackV2_helper.soldierMaxLvl) yield break;
        var tile = CreateTile("myProgressScrollViewItem", () => Open("profile"));
        tile.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(level + 1);

        var time = tile.Need<TimeCoundown>("TimeCountdown");
        var deadline = me["week_deadline"].Long;
        if (deadline <= 0) deadline = me[level < SoldierLevels.FirstOfLegends ? "league_deadline" : "week_close"].Long;
        time.targetTime = CoopUtil.GetTimeFromEpoch(deadline);
        var isReached = BarrackV2_helper.GetUpdateSoldierAlert(true, false);
        var isPayable = BarrackV2_helper.GetUpdateSoldierAlert(false, true);
        tile.Show("TimeCountdown", level > SoldierLevels.FirstOfLeague && !isReached);
        tile.Show("UPGRADE ALERT", level > SoldierLevels.FirstOfLeague && isReached && isPayable);
        tile.Show("GEM ALERT", level > SoldierLevels.FirstOfLeague && isReached && !isPayable);

        var (from, to) = (Points(level), Points(level + 1));
        tile.Need<Dial>("Progress").Draw("myprogresstween", (me["scores"]["season_best"].Int - from) / (float)(to - from));
        yield return tile;

        static int Points(int level) => CoopUtil.PointsOfLevel(Math.Max(0, level));
    }

    /// <summary>Creates the tile for rewarded videos, unless the player has already watched all videos of today.</summary>
    static IEnumerable<Element> PutVideoAd()
    {
        var market = Main.myData["market"];
        if (market["rewarded_used"].Int < market["rewarded_daily"].Int) yield return GameClient.Layouts.Make(nameof(VideoAd));
    }
}
