using System.Globalization;
using SkiaSharp;

namespace Vexillora.Client.Social;

/// <summary>
/// Part of the player's profile: the page that shows how well he knows each topic, and on which he can exclude a topic from his questions.
/// </summary>
public sealed partial class ProfileV2_my
{
    const int Topics = 10;

    /// <summary>Beginning of the names of all topic buttons, such as "STAT3".</summary>
    const string Stat = "STAT";

    /// <summary>Choice that excludes a topic for as long as the player is a member of the Dragon Order (paying players).</summary>
    const string ForVip = "4";

    /// <summary>Button of the topic that the player excludes from his questions: "STAT1" to "STAT10", or "STAT0" for none.</summary>
    public string choosedTopic = "";

    /// <summary>
    /// How long the player wants to exclude a topic from his questions: "1" for a day, "2" for a week, "3" for four weeks, or "4" for as long as he
    /// is a member of the Dragon Order (paying players).
    /// </summary>
    public string choosedExclusionTime = "";

    /// <summary>
    /// Number of days for which the player wants to exclude a topic from his questions: "1", "7" or "28". If he excludes it for as long as he is a
    /// paying member, a translated text that says so.
    /// </summary>
    public string choosedExclusionDay = "";

    /// <summary>Durations in days for which a topic can be excluded.</summary>
    public readonly string exclusionDay1 = "1", exclusionDay2 = "7", exclusionDay3 = "28";

    /// <summary>Number of the topic about which the player gets no questions at the moment.</summary>
    public int serverExcludedTheme;

    /// <summary>Unix time until which the player gets no questions about the topic that he has excluded.</summary>
    public int serverExclusionExpire;

    /// <summary>Unix time at which the player's membership of the Dragon Order (paying players) ends.</summary>
    public int serverVipExpire;

    VexlToggleGroup STATS = null!;
    /// <summary>The two views of the page: all topics, and the choice of how long a topic is excluded from the player's questions.</summary>
    Element statsView = null!, EXCLUSION_TIME = null!;

    /// <summary>Number of the topic that the player wants to exclude from his questions, and for how many days.</summary>
    (int Theme, int Days) confirmedExclusion;

    /// <summary>Whether a Unix time is in the future.</summary>
    static bool IsActive(long until) => CoopUtil.GetTimeDiff(until) > 0;

    void CreateTopics()
    {
        ((Element)STATS.Node).Fill("topic", [.. Enumerable.Range(1, Topics)], (gauge, topic) =>
        {
            gauge.Name = Stat + topic;
            foreach (var name in (string[])["Name", "Covered"]) gauge.SetText(name, Lang.Get($"vepscene_topic_{topic}"));
            foreach (var name in (string[])["icon", "naicon", "Shape"]) gauge.Need<Icon>(name).IconName = $"topics/{topic}";
        });
    }

    void DrawMyTopicsPage()
    {
        title.Value = Lang.Get("profile_title_stats");
        statsView.SetActive(true);
        EXCLUSION_TIME.SetActive(false);
        var powers = Main.myData["answerpowers"];
        for (var topic = 1; topic <= Topics; topic++) DrawDial(STATS.Node.Need<Element>(Stat + topic), powers[topic]);
        statsView.SetText("AVER/Label", HasValue(powers[0]) ? powers[0].Text + "%" : "N/A");
        DrawExclusion();
    }

    /// <summary>
    /// Whether to show the percentage of right answers for a topic. It is hidden at 0, such as before the player has answered any question.
    /// </summary>
    static bool HasValue(JsonValue power) => power.Kind == JsonKind.Number && power.Int >= 1;

    /// <summary>Shows on a gauge how well the player knows a topic. The scale goes from 25 to 100 percent.</summary>
    static void DrawDial(Element gauge, JsonValue power)
    {
        var hasValue = HasValue(power);
        gauge.Show("icon", hasValue);
        gauge.Show("naicon", !hasValue);
        gauge.Show("percent", hasValue);
        gauge.SetText("Label", hasValue ? power.Text + "%" : "N/A");
        gauge.Need<Element>("percent").RotateTo(Math.Max(0, power.Float - 25) * 2.4f, .7).With(Ease.OutBack);
    }

    /// <summary>Shows which topic the player has excluded from his questions, and for how much longer.</summary>
    void DrawExclusion()
    {
        var me = Main.myData;
        serverExcludedTheme = me["excluded_theme"].Int;
        serverExclusionExpire = me["exclusion_expire"].Int;
        serverVipExpire = me["vip_expire"].Int;
        choosedTopic = Stat + serverExcludedTheme;
        var exclusionEnd = IsActive(serverExclusionExpire) ? serverExclusionExpire : 0;
        var vipEnd = IsActive(serverVipExpire) ? serverVipExpire : 0;
        var until = Math.Max(exclusionEnd, vipEnd);
        var hasExclusion = serverExcludedTheme is >= 1 and <= Topics && until > 0;
        var chosen = hasExclusion ? STATS.Node.Need<Element>(choosedTopic) : null;
        STATS.allowSwitchOff = IsVip;
        STATS.active = null;
        STATS.Draw(chosen);
        var secondsLeft = CoopUtil.GetTimeDiff(until);
        if (secondsLeft >= 60) chosen?.SetText("Background/Checkmark/Text", FormatTimeLeft(TimeSpan.FromSeconds(secondsLeft)));
    }

    /// <summary>Formats a duration with its two largest units, separated by a symbol: "2☼5" means two days and five hours.</summary>
    static string FormatTimeLeft(TimeSpan time) => time switch
    {
        { Days: > 0 } => $"{time.Days}☼{time.Hours}",
        { Hours: > 0 } => $"{time.Hours}º{time.Minutes}",
        _ => $"{time.Minutes}'{time.Seconds}\"",
    };

    void OnMyTopicsSelectedClick(string topic)
    {
        SoundManager.Play(SoundManager.instance.temakor_kizarasa_fx);
        STATS.Draw(STATS.Node.Need<Element>(topic));
        if (STATS.active is null)
        {
            ConnectionManager.SendExchangeForTopicExclusion("0", "0");
            return;
        }
        choosedTopic = topic;
        if (IsVip) OnMyExclusionTimeClick(ForVip);
        else if (IsActive(serverExclusionExpire)) OnMyExclusionTimeClick("1");
        else DrawDurations(Theme);
    }

    /// <summary>Number of the chosen topic.</summary>
    int Theme => int.Parse(choosedTopic.AsSpan(Stat.Length), NumberStyles.None, CultureInfo.InvariantCulture);

    /// <summary>Shows for how many days the player can exclude this topic from his questions, and at what price.</summary>
    void DrawDurations(int theme)
    {
        statsView.SetActive(false);
        EXCLUSION_TIME.SetActive(true);
        EXCLUSION_TIME.Need<Icon>("CHOOSED/Icon").IconName = $"topics/{theme}";
        EXCLUSION_TIME.SetText("CHOOSED/Text", Lang.Get($"vepscene_topic_{theme}"));
        (string Option, string Days, int Price)[] offers =
        [
            ("1", exclusionDay1, Prices.TopicExclusion[1]),
            ("2", exclusionDay2, Prices.TopicExclusion[7]),
            ("3", exclusionDay3, Prices.TopicExclusion[28]),
            (ForVip, "", 0),
        ];
        foreach (var (option, days, price) in offers)
        {
            var time = days == ""
                ? Lang.Get("profile_scene_my_player_exclusion_4_text")
                : Lang.Get("profile_scene_my_player_exclusion_days").With("$days", days);
            EXCLUSION_TIME.SetText(option + "/time", time);
            EXCLUSION_TIME.SetText(option + "/price", price == 0 ? "" : CoopUtil.FormatNumbers(price));
            EXCLUSION_TIME.Show(option + "/coin", price > 0);
        }
    }

    void OnBackToTopics() => DrawMyTopicsPage();

    /// <summary>Excludes the chosen topic from the player's questions. If this costs gold, he must confirm it first.</summary>
    /// <param name="option">
    /// "1" for a day, "2" for a week, "3" for four weeks, or "4" for as long as he is a member of the Dragon Order (paying players).
    /// </param>
    public void OnMyExclusionTimeClick(string option)
    {
        choosedExclusionTime = option;
        choosedExclusionDay = option switch
        {
            "1" => exclusionDay1,
            "2" => exclusionDay2,
            "3" => exclusionDay3,
            _ => Lang.Get("profile_scene_my_player_exclusion_4_text"),
        };
        if (option == ForVip && !IsVip)
        {
            DrawMyPage(pages[VipPage].Name);
            return;
        }
        confirmedExclusion = (Theme, option == ForVip ? 0 : int.Parse(choosedExclusionDay, CultureInfo.InvariantCulture));
        if (IsVip || IsActive(serverExclusionExpire))
        {
            TopicExclusionAlertCallback();
            return;
        }
        var question = Lang.Get("profile_scene_my_player_exclusion_alert")
            .With("$choosed_topic", Lang.Get($"vepscene_topic_{confirmedExclusion.Theme}"))
            .With("$choosed_exclusion_time", choosedExclusionDay);
        Main.AlertDraw("", question, true, true, "PROFILE_SCENE_TOPIC_EXCLUSION_ALERT");
    }

    /// <summary>Tells the server which topic the player excludes from his questions, and for how long.</summary>
    [OnOk("PROFILE_SCENE_TOPIC_EXCLUSION_ALERT")]
    public static void TopicExclusionAlertCallback()
    {
        if (instance is not { } page) return;
        CoopUtil.DisableButtons();
        var (theme, days) = page.confirmedExclusion;
        ConnectionManager.SendExchangeForTopicExclusion(theme.ToString(CultureInfo.InvariantCulture), days.ToString(CultureInfo.InvariantCulture));
    }
}

/// <summary>Draws the background of the gauge that shows how well the player knows a topic.</summary>
[LayoutExtension]
static class TopicDial
{
    /// <summary>Number of marks on the gauge.</summary>
    const int Marks = 4;

    static void Register() => Art.Register("topicdial", (canvas, place, painter, _) => Draw(canvas, place, painter.Theme));

    static void Draw(SKCanvas canvas, SKRect place, Theme theme)
    {
        var (x, y, r) = (place.MidX, place.MidY, Math.Min(place.Width, place.Height) / 2 - 1);
        using var paint = new SKPaint { IsAntialias = true };
        foreach (var (inset, color) in new[] { (0f, "wood.deep"), (2, "gold.lo"), (5, "gold.hi"), (7, "paper.hi") })
        {
            paint.Color = theme.Color(color);
            canvas.DrawCircle(x, y, r - inset, paint);
        }
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 8;
        SKColor[] colors = [theme.Color("paper.lo"), theme.Color("gold")];
        var fromTop = SKMatrix.CreateRotationDegrees(-90, x, y);
        using (paint.Shader = SKShader.CreateSweepGradient(new(x, y), colors, null, SKShaderTileMode.Clamp, 0, 180, fromTop))
            canvas.DrawArc(SKRect.Create(x - r + 14, y - r + 14, 2 * r - 28, 2 * r - 28), -90, 180, false, paint);
        paint.Shader = null;
        paint.StrokeWidth = 2.5f;
        paint.Color = theme.Color("ink");
        for (var i = 0; i <= Marks; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * i / Marks);
            canvas.DrawLine(x + sin * (r - 9), y - cos * (r - 9), x + sin * (r - 18), y - cos * (r - 18), paint);
        }
    }
}
