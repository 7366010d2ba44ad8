using System.Globalization;

namespace Vexillora.Client.Quests;

/// <summary>
/// Part of the reward screen: the pages before and after the one with the reward's cards. They are different for each kind of reward.
/// </summary>
public sealed partial class RewardSceneV2
{
    /// <summary>
    /// Methods that draw the first page ("pre") of the reward screen, by the kind of reward. The page tells what the reward is for.
    /// </summary>
    static readonly Dictionary<string, Action<RewardSceneV2>> preDrawers = new()
    {
        ["QUEST"] = scene => scene.DrawQuestPre(),
        ["QUEST_wolforder"] = scene => scene.actPre!.SetText("info", Lang.Get("reward_scene_q_wolf_msg")),
        ["DAILYRANKLIST"] = scene => scene.DrawDailyRanklistPre(),
        ["SEASONCHANGE"] = scene => scene.DrawSeasonChangePre(),
        ["WEEKCHANGE"] = scene => scene.DrawWeekChangePre(),
        ["LEVELUP"] = scene => scene.DrawLevelUpPre(),
        ["CUSTOM"] = scene => scene.DrawCustomPre(),
        ["CLANRANKLIST"] = scene => scene.DrawClanRanklistPre(),
        ["CLANSTARS"] = scene => scene.DrawClanStarsPre(),
        ["EARLYLEAVE"] = scene => scene.ShowInfo("reward_scene_skull_info", "Annoyed Head Shake"),
        ["LIBRARY"] = scene => scene.ShowInfo("reward_scene_library_info", "Victory"),
        ["GENERAL_QUESTS_DONE"] = scene => scene.DrawGeneralQuestsDonePre(),
        ["DAILYGOLD"] = scene => scene.DrawDailyGoldPre(),
    };

    /// <summary>
    /// Methods that draw the last page ("post") of the reward screen, by the kind of reward. The page comes after the reward's cards.
    /// </summary>
    static readonly Dictionary<string, Action<RewardSceneV2>> postDrawers = new()
    {
        ["SEASONCHANGE"] = scene => scene.DrawSeasonChangePost(),
        ["WEEKCHANGE"] = scene => scene.DrawWeekChangePost(),
        ["LEVELUP"] = scene => scene.DrawLevelUpPost(),
        ["GENERAL_QUESTS_DONE"] = scene => scene.actPost!.SetText("info", Lang.Get("reward_scene_gen_qsts_done_post")),
        ["DAILYGOLD"] = scene => scene.DrawDailyGoldPost(),
    };

    /// <summary>Icons for rewards of the kind "CUSTOM" (gifts, for example for a holiday), by the icon names that the server sends.</summary>
    static readonly Dictionary<string, string> gifts = new()
    {
        [""] = "gift",
        ["event_easter_reward_icon"] = "events/easter",
        ["event_halloween_reward_icon"] = "events/halloween",
        ["event_christmas_reward_icon"] = "events/snowman",
        ["event_birthday20_reward_icon"] = "events/birthday20",
        ["event_valentine_reward_icon"] = "events/valentine",
        ["event_football_reward_icon"] = "events/football",
    };

    /// <summary>Whether the soldier repeats his victory animation.</summary>
    bool isCelebrating;

    /// <summary>Returns the soldier level for a number of season points.</summary>
    static int GetLevel(int points) => CoopUtil.GetSeasonLevel(points);

    /// <summary>Returns a value from the reward's comma-separated field "info". Its values are different for each kind of reward.</summary>
    string InfoPart(int index, string fallback = "0") => Info.ElementAtOrDefault(index) is { Length: > 0 } part ? part : fallback;

    /// <summary>Returns a number from the reward's comma-separated field "info"; 0 if it isn't a number.</summary>
    int InfoNumber(int index) => int.TryParse(InfoPart(index), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? number : 0;

    /// <summary>Shows a text about the reward, and plays an animation of the soldier.</summary>
    void ShowInfo(string key, string animation)
    {
        actPre!.SetText("info", Lang.Get(key).With("$1", reward["info"].Text));
        character.PlayAnimation(animation);
    }

    /// <summary>Shows which quest the player has completed.</summary>
    void DrawQuestPre()
    {
        var (title, info, icon) = QuestRewardTexts.Of(reward);
        actPre!.SetText("title", title);
        actPre!.SetText("info", info);
        actPre!.Need<AllQuestV2Icons>("AllQuestV2Icons").Draw(icon, false);
    }

    /// <summary>Shows the flag of the player's language if a rank counts only players of that language.</summary>
    void DrawFlag(bool isLocal)
    {
        actPre!.Show("Flags", isLocal);
        if (isLocal) actPre!.Need<Flags>("Flags").Draw(Lang.langId);
    }

    /// <summary>Shows the player's result and rank in a daily ranking.</summary>
    void DrawDailyRanklistPre()
    {
        DrawFlag(InfoPart(3, "1") == "1");
        var icon = actPre!.Need<Icon>("ICONS");
        icon.SetActive(InfoNumber(0) is >= -7 and <= 7);
        if (icon.ActiveSelf) icon.IconName = "scores/" + InfoNumber(0).ToString(CultureInfo.InvariantCulture);
        actPre.SetText("point", InfoPart(1));
        actPre.Need<TopBadge>("TopBadge").Draw(InfoNumber(2));
    }

    /// <summary>Lets a shield with a soldier level grow from zero to its normal size.</summary>
    static ShieldLvL ScaleIn(Element page, string name)
    {
        var shield = page.Need<Element>(name);
        var size = shield.Scale;
        shield.Scale = 0;
        shield.ScaleTo(size, 1).With(Ease.InOutBack);
        return shield.Get<ShieldLvL>()!;
    }

    /// <summary>
    /// Shows the player's points and rank in the finished season or week. If only players of his language are ranked, the flag of this language
    /// appears.
    /// </summary>
    void DrawResult()
    {
        DrawFlag(InfoPart(2) != "0");
        actPre!.Need<TopBadge>("TopBadge").Draw(InfoNumber(1));
        actPre!.SetText("points", InfoPart(0));
    }

    /// <summary>Shows the player's season points, rank and soldier level at the end of a season.</summary>
    void DrawSeasonChangePre()
    {
        DrawResult();
        ScaleIn(actPre!, "SHIELD_LVL").Draw(InfoNumber(0));
        isCelebrating = true;
        character.ShowFx("confetti falling");
        var isBest = InfoNumber(0) >= Scores["season_best"].Int;
        character.PlayAnimation(isBest ? "Silly dancing" : "Victory");
        actPre!.Show("paca", isBest);
    }

    /// <summary>Draws the last page about a season that has ended: the points of the player's best season.</summary>
    void DrawSeasonChangePost()
    {
        ribbonText.SetKey("reward_scene_season_post_title");
        actPost!.SetText("points", Scores["season_best"].Text);
        isCelebrating = true;
        character.ShowFx("confetti falling");
        character.CrossFadeAnimation("sword and shield idle (4)");
    }

    /// <summary>Shows the season bonus (points that each match of the season brings in addition), if the player has one.</summary>
    static void DrawSeasonBonus(Element page)
    {
        page.Show("SeasonBonus", Scores["season_bonus"].Int > 0);
        page.SetText("SeasonBonus/Text", "+" + Scores["season_bonus"].Int.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Shows the player's season points, rank and soldier level at the end of a week.</summary>
    void DrawWeekChangePre()
    {
        DrawResult();
        DrawSeasonBonus(actPre!);
        var week = GetLevel(InfoNumber(0));
        var hasRisen = GetLevel(Scores["season_points"].Int) > week;
        character.PlayAnimation(hasRisen ? "Silly dancing" : "Victory");
        DrawLeagueTitle(week, hasRisen ? "" : "_a");
        actPre!.Show("bg1", hasRisen);
        actPre!.Show("bg2", !hasRisen);
        ScaleIn(actPre!, hasRisen ? "bg1/SHIELD_LVL" : "bg2/SHIELD_LVL_CIRCLE").Draw(InfoNumber(0));
    }

    /// <summary>Shows the page's title for a soldier level from 10 to 14. Other levels don't change the title.</summary>
    /// <param name="variant">
    /// End of the title's language key: "" after a rise to a higher level, "_a" if the level is unchanged, "_b" for the player's next goal.
    /// </param>
    void DrawLeagueTitle(int level, string variant)
    {
        if (level is >= SoldierLevels.FirstOfLeague and <= SoldierLevels.FirstOfLegends) ribbonText.SetKey($"reward_scene_week_pre_title_{level}{variant}");
    }

    /// <summary>Shows the player's goal for the new week: the next soldier level (20 at most), and the season points that it requires.</summary>
    void DrawWeekChangePost()
    {
        const int Last = 20;
        var week = GetLevel(InfoNumber(0));
        var next = Math.Min(GetLevel(InfoNumber(0)) + 1, Last);
        actPost!.SetText("nextpoints", CoopUtil.seasonRewardScores[next]);
        actPost!.SetText("actstartpoints", CoopUtil.seasonRewardScores[GetLevel(Scores["season_points"].Int)]);
        ScaleIn(actPost!, "SHIELD_LVL").DrawLvL(next);
        DrawSeasonBonus(actPost!);
        DrawLeagueTitle(week, "_b");
    }

    /// <summary>Shows the soldier level that the player has reached.</summary>
    void DrawLevelUpPre()
    {
        character.PlayAnimation("idle4");
        var now = GetLevel(InfoNumber(0));
        var best = GetLevel(InfoNumber(1));
        hasPost |= now is SoldierLevels.FirstOfLeague or SoldierLevels.FirstOfLegends;
        actPre!.SetText("points", InfoPart(0));
        ScaleIn(actPre!, "SHIELD_LVL").Draw(InfoNumber(0));
        if (now > best)
        {
            character.skinSet = "";
            character.Draw();
        }
        CallLater(nameof(RiseLevel), 1);
    }

    /// <summary>Shows how the soldier rises to a new level. If he has reached this level in an earlier season, he only celebrates.</summary>
    void RiseLevel()
    {
        var now = GetLevel(InfoNumber(0));
        var best = GetLevel(InfoNumber(1));
        if (best >= now)
        {
            character.PlayAnimation("Victory");
            return;
        }
        character.skinSet = "";
        character.lvl = now;
        character.DrawLevelUp(now);
        SoundManager.Play(SoundManager.instance.szintlepes_katona_villam_fx);
    }

    /// <summary>Tells the player about the season tier (range of soldier levels) that he has reached.</summary>
    void DrawLevelUpPost()
    {
        for (var line = 1; line <= 4; line++) actPost!.SetText("Text" + line, Lang.Get($"reward_lvlup_{GetLevel(InfoNumber(0))}_{line}"));
        actPost!.Need<Icon>("picture").IconName = GetLevel(InfoNumber(0)) == SoldierLevels.FirstOfLeague ? "levels/league" : "levels/legend";
    }

    /// <summary>Shows the text and icon that the server has sent for a reward of the kind "CUSTOM" (a gift, for example for a holiday).</summary>
    void DrawCustomPre()
    {
        const string Key = "lang:";
        var message = reward["message"].Text;
        actPre!.SetText("info", message.Contains(Key) ? Lang.Get(message.Replace(Key, "").Replace("\"", "")) : message);
        var picture = actPre!.Need<Icon>("picture");
        picture.SetActive(gifts.ContainsKey(reward["icon"].Text));
        picture.IconName = gifts.GetValueOrDefault(reward["icon"].Text, "");
    }

    /// <summary>Shows the rank of the player's clan in the ranking of the last week or season.</summary>
    void DrawClanRanklistPre()
    {
        DrawClanRanklistShield();
        actPre!.Need<TopBadge>("TopBadge").DrawClan(InfoNumber(0));
    }

    /// <summary>Shows how many stars the player's clan earned last week.</summary>
    void DrawClanStarsPre()
    {
        DrawClanRanklistShield();
        foreach (var (i, star) in actPre!.Need<Element>("stars").Elements.Index()) star.SetActive(i < Math.Max(InfoNumber(0), 1));
        foreach (var star in actPre!.Need<Element>("stars").Elements.OfType<Icon>()) star.IconName = InfoNumber(0) > 0 ? "star" : "star-empty";
    }

    /// <summary>Draws the coat of arms of the player's clan. If the clan's data haven't loaded yet, requests them.</summary>
    public void DrawClanRanklistShield()
    {
        var clan = ClanV2Helper.myClanData;
        if (clan.Exists) actPre!.Need<ClanShield>("ClanShield").DrawOfClan(clan["shield"].Text, clan["gold_best"].Int);
        else if (Main.myData["clanid"].Int > 0) ClanV2Helper.LoadClanData(Main.myData["clanid"].Int, false);
    }

    void OnClanData(JsonValue clandata)
    {
        if (clandata["id"] == Main.myData["clanid"] && RewardKind is "CLANRANKLIST" or "CLANSTARS" && actPre is not null) DrawClanRanklistShield();
    }

    /// <summary>Congratulates the player on completing all general quests (long-term quests).</summary>
    void DrawGeneralQuestsDonePre()
    {
        ShowInfo("reward_scene_gen_qsts_done_pre", "Victory");
        character.ShowFx("confetti falling");
    }

    /// <summary>Shows for how many stars the player gets gold: 1, 3, 5 or 7. He wins them in today's ranked matches.</summary>
    void DrawDailyGoldPre()
    {
        DrawStars(actPre!, InfoNumber(0), mark => mark == InfoPart(0));
        actPre!.SetText("Text", Lang.Get("daily_gold_pre_" + InfoPart(0)));
    }

    /// <summary>Shows how many stars the player must win today to get the next gold reward.</summary>
    void DrawDailyGoldPost()
    {
        var goal = InfoNumber(0) switch { 3 => 5, 5 or 7 => 7, _ => 0 };
        DrawStars(actPost!, goal, mark => InfoNumber(0) == 7 || mark == goal.ToString(CultureInfo.InvariantCulture));
        actPost!.SetText("Text", Lang.Get("daily_gold_post_" + InfoPart(0)));
    }

    /// <summary>Shows seven stars, of which some are filled, and gold icons below some of them.</summary>
    /// <param name="count">Number of filled stars.</param>
    /// <param name="isMarked">Tells whether the gold icon below a star is visible. Its argument is the star's number: "1", "3", "5" or "7".</param>
    static void DrawStars(Element page, int count, Func<string, bool> isMarked)
    {
        foreach (var (i, star) in page.Need<Element>("Stars").Elements.Index())
        {
            star.Show("Filled", i < count);
            star.Show("Empty", i >= count);
        }
        foreach (var mark in page.Need<Element>("Alerts").Elements) mark.SetActive(isMarked(mark.Name));
    }
}
