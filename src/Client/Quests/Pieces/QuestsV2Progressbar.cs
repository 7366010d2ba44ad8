namespace Vexillora.Client.Quests;

/// <summary>
/// Progress bar for the player's tier in this season, such as "bronze" or "gold". Each segment stands for a soldier level, and labels show the
/// player's points and his next goal.
/// </summary>
public sealed class QuestsV2Progressbar : Component
{
    /// <summary>Seconds that a segment takes to fill.</summary>
    public const double pDuration = .3;

    /// <summary>Seconds after a segment has begun to fill until the next one begins.</summary>
    public const double pDelay = .3;

    /// <summary>
    /// Distance in layout units below which the bar's two marks count as equal. They show the player's points and the elapsed time of the season.
    /// </summary>
    const float EqualDistance = 10;

    /// <summary>Number of weeks in a season.</summary>
    const int LastWeek = 4;

    /// <summary>Tiers that players can reach in a season, each with its first soldier level and the number of segments on the progress bar.</summary>
    static readonly Dictionary<string, (int First, int Segments)> tiers = new()
    {
        ["bronze"] = (1, 3), ["silver"] = (4, 3), ["gold"] = (7, 3), ["league"] = (10, 4), ["legend"] = (14, 8),
    };

    static readonly string[] roman = ["I.", "II.", "III.", "IV.", "V.", "VI.", "VII.", "VIII."];

    /// <summary>The player's tier in this season, such as "gold".</summary>
    public levelRange actRange = QuestsV2Manager.bronzeRange;

    /// <summary>Start and end of the season, in Unix time.</summary>
    long seasonStart, seasonEnd;

    Bar LevelBar => Node.Need<Bar>("lvlBar");
    Element Segments => Node.Need<Element>("segments");
    TimeCoundown Countdown => Node.Need<TimeCoundown>("TimeCountdown");

    static int Points => Main.myData["scores"]["season_points"].Int;

    /// <summary>Returns how far the player has come from one number of points to another, from 0 to 1 in steps of 0.01.</summary>
    static float FractionBetween(int from, int to) => to == from ? 0 : Math.Clamp((Points - from) * 100L / (to - from) / 100f, 0, 1);

    public void Draw()
    {
        actRange = QuestsV2Manager.GetLevelRange(Points);
        var league = QuestsV2Manager.leagueQuestsData;
        var isSeasonal = actRange.id is "league" or "legend";
        var isHalted = actRange.id == "league" && (!league.active || league.halted);
        Countdown.Node.SetActive(isSeasonal);
        Node.Show("label", !isSeasonal);
        foreach (var part in (string[])["segments", "actBubble", "pBubble"]) Node.Show(part, !isHalted);
        Node.Show("resting", isHalted);
        Node.Show("forTreasureChestBubble", !isHalted && QuestsV2Manager.questsData is not null);

        var time = isSeasonal ? DrawSeasonTime() : 0;
        if (!isSeasonal) DrawTier();
        if (isHalted) return;
        var points = DrawSegments();
        if (actRange.id == "league") SetCountdownColor(time < points ? "bgGreen" : "bgRed", MathF.Abs(points - time) < EqualDistance);
    }

    void DrawTier()
    {
        AnimateBar(LevelBar, "lvlBar", actRange.barpercent, 0);
        Node.SetText("label", $"{CoopUtil.FormatNumbers(Points)} / {CoopUtil.FormatNumbers(actRange.max + 1)}");
    }

    void AnimateBar(Bar bar, string id, float fraction, double after)
    {
        World.Tweens.Stop(id);
        bar.Value = 0;
        World.Tweens.Number(bar, 0, fraction, pDuration, now => bar.Value = now).After(after).Id(id);
    }

    /// <summary>Animates the bar that shows how much of the season has passed, and returns the position of its end in layout units.</summary>
    float DrawSeasonTime()
    {
        if (seasonStart == 0 || seasonEnd == 0) (seasonStart, seasonEnd) = (CoopUtil.GetSeasonStart(), CoopUtil.GetSeasonEnd());
        var passed = seasonEnd == seasonStart ? 0 : (CoopUtil.GetEpochTimeNow() - seasonStart) * 100 / (seasonEnd - seasonStart);
        AnimateBar(LevelBar, "lvlBar", Math.Clamp(passed / 100f, 0, 1), 0);
        Countdown.targetTime = CoopUtil.GetTimeFromEpoch(seasonEnd);
        SetCountdownColor("bgBrown", false);
        var target = LevelBar.Width.Units * passed / 100f;
        MoveAlongBar((Element)Countdown.Node, "tc", 0, target, pDuration);
        return target;
    }

    /// <summary>Sets the background of the countdown to the end of the season.</summary>
    /// <param name="background">
    /// "bgBrown" (neutral), "bgGreen" (the player has more points than expected at this time of the season) or "bgRed" (he has fewer).
    /// </param>
    /// <param name="isEqual">
    /// Whether the player has about as many points as expected. Then "background" is ignored, and the countdown gets "bgBrown".
    /// </param>
    void SetCountdownColor(string background, bool isEqual)
    {
        if (isEqual) background = "bgBrown";
        foreach (var other in (Element[])[Countdown.bgBrown, Countdown.bgGreen, Countdown.bgRed]) other.SetActive(other.Name == background);
    }

    /// <summary>
    /// Moves an element along the bar, as an animation with the given id. "from" and "to" are distances from the bar's left end in layout units.
    /// </summary>
    void MoveAlongBar(Element element, string id, float from, float to, double seconds)
    {
        World.Tweens.Stop(id);
        element.ShiftX = from;
        World.Tweens.Number(element, from, to, seconds, x => element.ShiftX = x).Id(id);
    }

    /// <summary>
    /// Draws the bar's segments, each of which stands for a soldier level. Returns the position of the player's points on the bar, in layout units.
    /// </summary>
    float DrawSegments()
    {
        var (first, count) = tiers[actRange.id];
        var wide = LevelBar.Width.Units;
        var gap = Segments.Gap;
        var length = (wide - gap * (count - 1)) / count;
        float End(int segment) => segment * length + (segment - 1) * gap;

        var current = 1;
        while (current < count && Points >= CoopUtil.PointsOfLevel(first + current)) current++;
        Segments.Fill("segment", [.. Enumerable.Range(1, count)], (row, k) =>
        {
            var (from, to) = (CoopUtil.PointsOfLevel(first + k - 1), CoopUtil.PointsOfLevel(first + k));
            row.Width = length;
            row.SetText("Text", actRange.id == "legend" ? roman[k - 1] : $"{CoopUtil.FormatNumbers(from)} / {CoopUtil.FormatNumbers(to)}");
            // All segments of the highest tier, "legend", show their numerals. In lower tiers, only the current segment shows its points.
            row.Show("Text", actRange.id == "legend" || k == current);
            row.Show("Pipe", actRange.id == "league" && FractionBetween(from, to) == 1);
            row.Need<Bar>("Line").Tint = k == current ? "teal" : "gold"; // the light text is readable on teal
            AnimateBar(row.Need<Bar>("Line"), $"lvl{k}Bar", FractionBetween(from, to), k * pDelay);
        });

        var level = first + current;
        var position = End(current) - length + length * FractionBetween(CoopUtil.PointsOfLevel(level - 1), CoopUtil.PointsOfLevel(level));

        var next = Math.Min(CoopUtil.GetSeasonLevel(Points) + 1, CoopUtil.seasonRewardScores.Length - 1);
        var chestPoints = actRange.id == "legend" ? CoopUtil.PointsOfLevel(next) : actRange.max + 1;
        Node.Need<QuestsV2PointBubble>("forTreasureChestBubble").Draw(chestPoints, "icon", "Key", 0, "up");
        var own = Node.Need<QuestsV2PointBubble>("actBubble");
        own.Draw(Points, "", "", 0, "up");
        MoveAlongBar((Element)own.Node, "actBubble", 0, position, current * (pDuration + pDelay));
        DrawGoal(current, level, count, End);
        return position;
    }

    /// <summary>
    /// Marks the player's next goal on the progress bar: the next soldier level or, in the league, the level that he must reach this week.
    /// </summary>
    /// <param name="current">Number of the bar's segment that the player is filling, from 1.</param>
    /// <param name="level">Next soldier level.</param>
    /// <param name="count">Number of segments.</param>
    /// <param name="end">Returns the position at which a segment ends.</param>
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
