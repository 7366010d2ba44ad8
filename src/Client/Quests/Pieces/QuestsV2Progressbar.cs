namespace Vexillora.Client.Quests;

/// <summary>
/// Progress bar of the player's season tier, from "bronze" to "legend", with one segment for each soldier level. Banners mark his
/// points and the next goal.
/// </summary>
public sealed class QuestsV2Progressbar : Component
{
    /// <summary>Seconds that each bar takes to fill, and seconds between the starts of two bars.</summary>
    public const double pDuration = .3, pDelay = .3;

    /// <summary>Largest distance on the bar at which the player's points and the season's elapsed time count as equal.</summary>
    const float Level = 10;

    const int LastWeek = 4;

    /// <summary>First level and number of segments of each season tier.</summary>
    static readonly Dictionary<string, (int First, int Segments)> tiers = new()
    {
        ["bronze"] = (1, 3), ["silver"] = (4, 3), ["gold"] = (7, 3), ["league"] = (10, 4), ["legend"] = (14, 8),
    };

    static readonly string[] roman = ["I.", "II.", "III.", "IV.", "V.", "VI.", "VII.", "VIII."];

    public levelRange actRange = QuestsV2Manager.bronzeRange;

    long seasonStart, seasonEnd;

    Bar LvlBar => Node.Need<Bar>("lvlBar");
    Element Segments => Node.Need<Element>("segments");
    TimeCoundown Tc => Node.Need<TimeCoundown>("TimeCountdown");

    static int Points => Main.myData["scores"]["season_points"].Int;

    /// <summary>Returns the player's progress from one number of points to another: 0 to 1, in steps of 1 percent.</summary>
    static float Fill(int from, int to) => to == from ? 0 : Math.Clamp((Points - from) * 100L / (to - from) / 100f, 0, 1);

    public void Draw()
    {
        actRange = QuestsV2Manager.GetLevelRange(Points);
        var league = QuestsV2Manager.leagueQuestsData;
        var isSeasonal = actRange.id is "league" or "legend";
        var isHalted = actRange.id == "league" && (!league.active || league.halted);
        Tc.Node.SetActive(isSeasonal);
        Node.Show("label", !isSeasonal);
        foreach (var part in (string[])["segments", "actBubble", "pBubble"]) Node.Show(part, !isHalted);
        Node.Show("resting", isHalted);
        Node.Show("forTreasureChestBubble", !isHalted && QuestsV2Manager.questsData is not null);

        var time = isSeasonal ? DrawSeasonTime() : 0;
        if (!isSeasonal) DrawTier();
        if (isHalted) return;
        var points = DrawSegments();
        if (actRange.id == "league") Colour(time < points ? "bgGreen" : "bgRed", MathF.Abs(points - time) < Level);
    }

    void DrawTier()
    {
        Fill(LvlBar, "lvlBar", actRange.barpercent, 0);
        Node.SetText("label", $"{CoopUtil.FormatNumbers(Points)} / {CoopUtil.FormatNumbers(actRange.max + 1)}");
    }

    void Fill(Bar bar, string id, float share, double after)
    {
        World.Tweens.Stop(id);
        bar.Value = 0;
        World.Tweens.Number(bar, 0, share, pDuration, now => bar.Value = now).After(after).Id(id);
    }

    /// <summary>Animates the season's elapsed time along the bar, and returns its final position.</summary>
    float DrawSeasonTime()
    {
        if (seasonStart == 0 || seasonEnd == 0) (seasonStart, seasonEnd) = (CoopUtil.GetSeasonStart(), CoopUtil.GetSeasonEnd());
        var passed = seasonEnd == seasonStart ? 0 : (CoopUtil.GetEpochTimeNow() - seasonStart) * 100 / (seasonEnd - seasonStart);
        Fill(LvlBar, "lvlBar", Math.Clamp(passed / 100f, 0, 1), 0);
        Tc.targetTime = CoopUtil.GetTimeFromEpoch(seasonEnd);
        Colour("bgBrown", false);
        var target = LvlBar.Width.Units * passed / 100f;
        Walk((Element)Tc.Node, "tc", 0, target, pDuration);
        return target;
    }

    void Colour(string background, bool isLevel)
    {
        foreach (var other in (Element[])[Tc.bgBrown, Tc.bgGreen, Tc.bgRed]) other.SetActive(other.Name == (isLevel ? "bgBrown" : background));
    }

    /// <summary>Animates an element from one position on the bar to another.</summary>
    void Walk(Element who, string id, float from, float to, double seconds)
    {
        World.Tweens.Stop(id);
        who.ShiftX = from;
        World.Tweens.Number(who, from, to, seconds, x => who.ShiftX = x).Id(id);
    }

    /// <summary>Draws one segment for each level and returns the final position of the player's points on the bar.</summary>
    float DrawSegments()
    {
        var (first, count) = tiers[actRange.id];
        var (wide, gap) = (LvlBar.Width.Units, Segments.Gap);
        var length = (wide - gap * (count - 1)) / count;
        float End(int segment) => segment * length + (segment - 1) * gap;

        var current = 1;
        while (current < count && Points >= CoopUtil.PointsOfLevel(first + current)) current++;
        Segments.Fill("segment", [.. Enumerable.Range(1, count)], (row, k) =>
        {
            var (from, to) = (CoopUtil.PointsOfLevel(first + k - 1), CoopUtil.PointsOfLevel(first + k));
            row.Width = length;
            row.SetText("Text", actRange.id == "legend" ? roman[k - 1] : $"{CoopUtil.FormatNumbers(from)} / {CoopUtil.FormatNumbers(to)}");
            row.Show("Text", actRange.id == "legend" || k == current); // except for legends, only the current segment has numbers
            row.Show("Pipe", actRange.id == "league" && Fill(from, to) == 1);
            row.Need<Bar>("Line").Tint = k == current ? "teal" : "gold"; // the light text is readable on teal
            Fill(row.Need<Bar>("Line"), $"lvl{k}Bar", Fill(from, to), k * pDelay);
        });

        var level = first + current;
        var place = End(current) - length + length * Fill(CoopUtil.PointsOfLevel(level - 1), CoopUtil.PointsOfLevel(level));

        var next = Math.Min(CoopUtil.GetSeasonLevel(Points) + 1, CoopUtil.seasonRewardScores.Length - 1);
        var chestPoints = actRange.id == "legend" ? CoopUtil.PointsOfLevel(next) : actRange.max + 1;
        Node.Need<QuestsV2PointBubble>("forTreasureChestBubble").Draw(chestPoints, "icon", "Key", 0, "up");
        var own = Node.Need<QuestsV2PointBubble>("actBubble");
        own.Draw(Points, "", "", 0, "up");
        Walk((Element)own.Node, "actBubble", 0, place, current * (pDuration + pDelay));
        DrawGoal(current, level, count, End);
        return place;
    }

    /// <summary>
    /// Shows a banner at the next soldier level, or at the level that the league tier requires this week. The last goal is
    /// usually marked by the chest instead.
    /// </summary>
    void DrawGoal(int current, int level, int count, Func<int, float> end)
    {
        var goal = Node.Need<QuestsV2PointBubble>("pBubble");
        var segment = current;
        var score = CoopUtil.PointsOfLevel(level);
        var isShown = actRange.id == "legend" || current < count;
        if (actRange.id == "league")
        {
            var week = CoopUtil.GetActWeekNum();
            isShown = week != LastWeek;
            if (week is >= 1 and < LastWeek) segment = week;
            if (week is >= 1 and <= LastWeek) score = CoopUtil.PointsOfLevel(tiers["league"].First + week);
        }
        goal.Draw(score, "shield", "", level, "down");
        goal.Node.SetActive(isShown);
        ((Element)goal.Node).ShiftX = end(segment);
    }
}
