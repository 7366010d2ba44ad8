using System.Globalization;

namespace Vexillora.Client.Social;

/// <summary>Panel in a profile with the player's level, points, awards and clan.</summary>
public sealed class PersonSheet : Component
{
    const float MissingCrownOpacity = .2f;

    Element crowns = null!, levelBadge = null!, levelTexts = null!, bestDay = null!, allTime = null!, clan = null!, badges = null!, clanButton = null!;
    Text clanName = null!;
    ClanShield clanShield = null!;
    ShieldLvLStars seasonShield = null!;

    /// <summary>Shows the data of a player, as the server sends them in a profile. "games" is the number of matches that he has played.</summary>
    public void Draw(JsonValue player, int games)
    {
        var level = player["soldier"].Int;
        levelBadge.SetActive(level >= 1);
        levelTexts.Opacity = level >= 1 ? 1 : 0;
        Node.Need<ShieldLvL>("SHIELD_LVL").DrawLvL(level);
        levelTexts.SetText("Text", Lang.Get("season_lvl_title_" + Math.Clamp(level, 0, 25), Lang.langId)?.ChooseBySex(player["sex"] == 2) ?? "");
        levelTexts.SetText("Points", CoopUtil.FormatNumbers(player["season_best"].Int));

        seasonShield.DrawShield(player["season_points"].Int);
        seasonShield.DrawStars(player["daily_score"].Int);
        Node.SetText("season_points/Value", CoopUtil.FormatNumbers(player["season_points"].Int));
        Node.SetText("season_best/Value", CoopUtil.FormatNumbers(player["season_best"].Int));
        Node.SetText("games/Value", CoopUtil.FormatNumbers(games));
        Node.SetText("regtime/Value", CoopUtil.GetTimeFromEpoch(player["regtime"].Long).ToString("yyyy", CultureInfo.InvariantCulture));
        DrawCrowns(CoopUtil.GetPlayerCrown(games));

        bestDay.SetActive(bestDay.Need<TopBadge>("TopBadge").Draw(player["best_daily_rlpos"].Int) > 0);
        allTime.SetActive(allTime.Need<HallOfFameBadge>("HallOfFame").Draw(player["alltime_local_pos"].Int, player["alltime_global_pos"].Int) > 0);
        HideEmptyRow();
    }

    /// <summary>
    /// Shows the player's crowns (awards for many matches). "tier" is "s" (silver) or "g" (gold) and the number of crowns, such as "g3".
    /// </summary>
    void DrawCrowns(string tier)
    {
        foreach (var (k, crown) in crowns.Elements.OfType<Icon>().Index())
        {
            crown.IconName = $"crowns/{tier[0]}{k + 1}";
            crown.Opacity = k < tier[1] - '0' ? 1 : MissingCrownOpacity;
        }
    }

    /// <summary>Hides the row of badges if the player has none.</summary>
    void HideEmptyRow() => badges.SetActive(badges.Elements.Any(badge => badge.ActiveSelf));

    /// <summary>
    /// Shows the player's clan, or nothing if "name" is empty. "shield" is the code of its coat of arms, whose frame depends on "best", the most gold
    /// that the clan has won in a week. "open" is called on a click.
    /// </summary>
    public void DrawClan(string name, string shield, int best, Action? open)
    {
        clan.SetActive(name != "");
        HideEmptyRow();
        clanName.Value = name;
        clanShield.Draw(shield);
        clanShield.DrawFrameIndex(CoopUtil.GetClanLevel(best));
        if (open is null) clanButton.Get<Button>()?.Remove();
        else clanButton.GetOrAdd<Button>().OnClick(open);
    }
}
