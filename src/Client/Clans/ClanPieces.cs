using System.Globalization;

namespace Vexillora.Client.Clans;

/// <summary>
/// Shows who can join a clan: only invited players, players whose request was accepted, or everybody. The last two kinds also have a minimum
/// level.
/// </summary>
public sealed class ClanJoinRules : Component
{
    /// <summary>Text keys for the values of a clan's "join_mode": 0 only with an invitation, 1 with a request, 2 everybody.</summary>
    public static readonly string[] Texts =
    [
        "Clan_scene_create_cond_right_3_text_1",
        "Clan_scene_create_cond_right_2_text_1",
        "Clan_scene_create_cond_right_1_text_1",
    ];

    /// <summary>Returns the title of a soldier level.</summary>
    public static string LevelTitle(int level) => Lang.Get("season_lvl_title_" + level);

    /// <summary>
    /// Shows who can join a clan. "mode" is the clan's "join_mode" (see <see cref="Texts"/>), "level" the soldier level that a player needs.
    /// </summary>
    public void Draw(int mode, int level)
    {
        if (mode is >= 0 and <= 2)
        {
            Node.SetText("ctext", Lang.Get(Texts[mode]));
            Node.Need<Icon>("door").IconName = "doors/" + mode;
        }
        Node.Show("level", mode != 0);
        Node.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(level);
        Node.SetText("lvl_name", LevelTitle(level));
    }
}

/// <summary>
/// Shows a summary of a clan: name, language, number of members, gold and points. Stars stand for this week's gold, crowns for all gold ever earned.
/// </summary>
public sealed class ClanSummary : Component
{
    const int MaxStars = 7;

    /// <summary>Gold and points of a clan: icon, text key of the label, and field of the clan's data.</summary>
    static readonly (string Sign, string Label, string Member)[] totals =
    [
        ("coin", "clan_sum_week", "gold"), ("coin", "clan_sum_week_best", "gold_best"), ("coins", "clan_sum_gold", "gold_total"),
        ("trophy", "clan_sum_season", "points"), ("trophy", "clan_sum_season_best", "points_best"),
    ];

    /// <summary>Shows a clan's data. If "isOwn" is true, they include the clan's treasury, which only members can see.</summary>
    public void Draw(JsonValue clan, bool isOwn = false)
    {
        Node.Find<ClanShield>("ClanShield")?.DrawOfClan(clan["shield"].Text, clan["gold_best"].Int);
        Node.SetText("clan_name", clan["name"].Text);
        Node.Need<Flags>("Flags").Draw(Lang.GetLangIdString(clan["langid"].Int));
        if (clan["join_mode"].Int is >= 0 and <= 2 and var mode) Node.Need<Icon>("door").IconName = "doors/" + mode;
        DrawMembers(Node.Need<Text>("cmembers"), clan);
        Node.SetText("regtime", Year(clan));

        // Stars stand for this week's gold, crowns for all gold ever earned: first silver ones, then golden ones.
        var stars = CoopUtil.GetClanLevel(clan["gold"].Int);
        var crown = CoopUtil.GetClanCrown(clan["gold_total"].Long);
        Draw("stars", number => number <= stars ? "star" : "star-empty", _ => 1);
        Draw("crowns", number => $"crowns/{crown[0]}{number}", number => number <= crown[1] - '0' ? 1 : .2f);

        (string Sign, string Label, string Member)[] all = isOwn ? [.. totals, ("chest", "treasury", "treasury")] : totals;
        Node.Need<Element>("sums").Fill("sum", all, (cell, sum) =>
        {
            cell.Need<Icon>("Sign").IconName = sum.Sign;
            cell.SetText("Label", Lang.Get(sum.Label));
            cell.SetText("Value", CoopUtil.FormatNumbers(clan[sum.Member].Long));
        });

        void Draw(string row, Func<int, string> iconName, Func<int, float> opacity)
        {
            Node.Need<Element>(row).Fill("crown", [.. Enumerable.Range(1, MaxStars)], (icon, number) =>
            {
                ((Icon)icon).IconName = iconName(number);
                icon.Opacity = opacity(number);
            });
        }
    }

    /// <summary>Returns the year in which the clan was founded.</summary>
    public static string Year(JsonValue clan) => CoopUtil.GetTimeFromEpoch(clan["founded"].Long).ToString("yyyy", CultureInfo.InvariantCulture);

    /// <summary>Shows the number of a clan's members, in red if there are more than allowed.</summary>
    public static void DrawMembers(Text text, JsonValue clan)
    {
        var count = clan["members"].Count;
        text.Value = $"{count}/{ClanV2Helper.maxClanMembers}";
        text.Color = count > ClanV2Helper.maxClanMembers ? "danger" : "ink";
    }
}

/// <summary>Fills the rows that list the members of a clan.</summary>
public static class MemberRow
{
    /// <summary>Icons for the ranks of clan members, from 0 (plain member) to 3 (leader).</summary>
    static readonly string[] ranks = ["harcos", "tiszt", "alvezer", "vezer"];

    public static bool IsMe(JsonValue member) => member["userid"] == Main.myData["userid"];

    /// <summary>Fills the elements that exist in every row for a clan member. Members beyond the allowed 40 are darkened.</summary>
    /// <param name="position">Position of the member in the list from 1, or 0 if the row must not be darkened.</param>
    public static void Draw(Element row, JsonValue member, int position)
    {
        var isVip = CoopUtil.GetTimeDiff(member["vip_expire"].Long) > 0;
        row.Show("BG_VIP", isVip);
        row.Show("BG_NORMAL", !isVip);
        row.Show("BG_HI", IsMe(member));
        row.Show("COVER", position > ClanV2Helper.maxClanMembers);
        row.Need<ShieldLvL>("SHIELD").DrawLvL(member["soldier"].Exists ? member["soldier"].Int : CoopUtil.GetSeasonLevel(member["season_best"].Int));
        row.Need<Flags>("Flags").Draw(Lang.GetLangIdString(member["langid"].Int));
        row.SetText("TXT_1", member["name"].Text);
        var rank = member["rank"].Int;
        var icon = row.Need<Icon>("Rank");
        icon.SetActive(rank is >= 0 and <= 3);
        if (rank is >= 0 and <= 3) icon.IconName = "clanranks/" + ranks[rank];
    }

    /// <summary>Shows a value of the clan member in his row, with an icon beside it.</summary>
    public static void SetValue(Element row, string icon, string value)
    {
        row.Need<Icon>("Sign").IconName = icon;
        row.SetText("TXT_2", value);
    }

    /// <summary>Sets what a click on the row does. With null, the row can't be clicked.</summary>
    public static void OnPress(Element row, Action? action)
    {
        var button = row.GetOrAdd<Button>();
        button.Enabled = action is not null;
        button.OnClick(action ?? (() => { }));
    }

    public static string FormatNumber(JsonValue value) => CoopUtil.FormatNumbers(value.Long);

    /// <summary>Opens a player's profile. "type" is "request" if he wants to join the clan, "invited" if he was invited, otherwise empty.</summary>
    public static void OpenProfile(int player, string type = "")
    {
        ProfileV2_external.externalUserId = player;
        ProfileV2_external.externalUserType = type;
        Main.ChangeScene("ProfileV2_external");
    }
}
