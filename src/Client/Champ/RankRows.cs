namespace Vexillora.Client.Champ;

/// <summary>
/// Fills rows in rankings of players: "dayrow" with a daily result, "seasonrow" with the player's level. Example: <c>list.Fill("dayrow",
/// rows, (row, player) => { RankRows.DrawDay(row, player, isGlobal); … })</c>
/// </summary>
public static class RankRows
{
    /// <summary>Number that stands for "worldwide" where a language is expected.</summary>
    public const int WorldwideLanguage = 99;

    /// <summary>Current day, in days since 1970. When it changes, the daily rankings start empty again.</summary>
    public static int Today => CoopUtil.GetElapsedDays(0);

    static readonly string[] medalColors = ["goldtier", "silver", "bronze"];

    /// <summary>Returns the players of a ranking, with each player's rank (from 1) as "index".</summary>
    public static List<JsonValue> AddRanks(JsonValue ranklist)
    {
        List<JsonValue> rows = [.. ranklist.Where(row => row.Kind == JsonKind.Object)];
        foreach (var (i, row) in rows.Index()) row["index"] = i + 1;
        return rows;
    }

    public static bool IsMe(JsonValue player) => player["id"].Int == Main.myData["userid"].Int;

    /// <summary>Returns the index of the current player in a ranking, or -1 if he isn't in it.</summary>
    public static int FindMe(List<JsonValue> rows) => rows.FindIndex(IsMe);

    /// <summary>
    /// Fills a row of a daily ranking. Worldwide lists ("isGlobal") show the flag of the player's language, all others his clan's coat of arms.
    /// </summary>
    public static void DrawDay(Element row, JsonValue player, bool isGlobal)
    {
        DrawPlayer(row, player, player["avgpts"]);
        DrawFlag(row, player, isGlobal);
        row.Show("ClanShield", !isGlobal);
        row.Need<ResultMark>("ICONS").Draw(player["score"].Int);
    }

    /// <summary>
    /// Fills a row of a season ranking or hall of fame, with the player's level and clan. "isGlobal" also shows the flag of his language, for
    /// worldwide lists; "isHallOfFame" reads his points from the field "avgpts".
    /// </summary>
    public static void DrawSeason(Element row, JsonValue player, bool isGlobal, bool isHallOfFame = false)
    {
        DrawPlayer(row, player, player[isHallOfFame ? "avgpts" : "score"]);
        DrawFlag(row, player, isGlobal);
        row.Need<ShieldLvL>("ShieldLvL").DrawLvL(player["soldier"].Bool ? player["soldier"].Int : CoopUtil.GetSeasonLevel(player["score"].Int));
    }

    static void DrawPlayer(Element row, JsonValue player, JsonValue points)
    {
        var rank = player["index"].Int;
        var isVip = CoopUtil.GetTimeDiff(player["vip_expire"].Long) > 0;
        row.Show("BG_VIP", isVip);
        row.Show("BG_NORMAL", !isVip);
        row.Show("BG_HI", IsMe(player));
        row.Show("BG_TOP", rank is >= 1 and <= 3);
        if (rank is >= 1 and <= 3) row.Need<Element>("BG_TOP").Tint = medalColors[rank - 1];
        row.SetText("TXT_1", rank + ".");
        row.SetText("TXT_2", player["name"].Text);
        row.SetText("TXT_3", CoopUtil.FormatNumbers(points.Long));
        var shield = row.Need<ClanShield>("ClanShield");
        shield.frame = default;
        shield.Draw(player["shield"].Text);
    }

    static void DrawFlag(Element row, JsonValue player, bool isGlobal)
    {
        row.Show("Flags", isGlobal);
        if (isGlobal) row.Need<Flags>("Flags").Draw(Lang.GetLangIdString(player["langid"].Int));
    }

    /// <summary>
    /// Opens the profile of a player in the list. If the current player is a guest, opens the registration instead, unless "forGuests" is true.
    /// </summary>
    public static void OpenProfile(JsonValue player, bool forGuests = false)
    {
        if (IsMe(player)) return;
        if (forGuests || ConnectionManager.loginAuth == "EMAIL")
        {
            ProfileV2_external.externalUserId = player["id"].Int;
            ProfileV2_external.externalUserType = "";
            Main.ChangeScene("ProfileV2_external");
        }
        else Main.ChangeScene("AccountManagement");
        SoundManager.Play(SoundManager.instance.clickListSound);
    }
}
