using System.Globalization;

namespace Vexillora.Client.Social;

/// <summary>How far the season has come: the way to the next level, and the ranked matches of today.</summary>
public sealed class MyProgressV2 : Component
{
    const int MostADay = 30;

    /// <summary>Ranked matches of today, as drawn last.</summary>
    public static int dailyGameCount;

    Text ACT_TEXT = null!, games = null!;
    Bar BAR = null!;

    protected override void Created() => Draw();

    void OnMyDataChanged() => Draw();

    void Draw()
    {
        var scores = Main.myData["scores"];
        dailyGameCount = ((string[])["short", "long", "coop", "duel"]).Sum(rule => scores[$"daily_{rule}_games"].Int);
        games.Value = $"{dailyGameCount}/{MostADay}";
        games.Color = dailyGameCount >= MostADay ? "danger+40" : "";

        var points = scores["season_points"].Int;
        var level = CoopUtil.GetSeasonLevel(points);
        var last = CoopUtil.seasonRewardScores.Length - 1;
        Node.Need<ShieldLvL>("level").DrawLvL(level);
        Node.Need<ShieldLvL>("next").DrawLvL(level + 1);
        Node.Show("next", level < last);
        var (from, to) = (Needed(level), Needed(Math.Min(level + 1, last)));
        BAR.Value = to > from ? (points - from) / (float)(to - from) : 1;
        ACT_TEXT.Value = $"{CoopUtil.FormatNumbers(points)} / {CoopUtil.FormatNumbers(to)}";
    }

    static int Needed(int level) => int.Parse(CoopUtil.seasonRewardScores[level], CultureInfo.InvariantCulture);
}
