namespace Vexillora.Client.Champ;

/// <summary>Daily ranking for beginners, with the prizes for the highest ranks.</summary>
public sealed class RanklistScene_tutorial() : SingleRanklist("rl_tutorial")
{
    /// <summary>Number of cards that show the prizes.</summary>
    const int Prizes = 4;

    /// <summary>Four explanations of the ranking, title of the player's level, and text for an empty ranking.</summary>
    Text text1 = null!, text2 = null!, text3 = null!, text4 = null!, lvlTitle = null!, emptyListText = null!;

    TopBadge tbadge1 = null!, tbadge2 = null!, tbadge3 = null!, tbadge10 = null!, tbadge20 = null!;
    Element lvlTitleBronze = null!, lvlTitleSilver = null!, lvlTitleGold = null!, emptyList = null!;
    ShieldLvL shieldLvl = null!;
    TimeCoundown tc = null!;

    protected override void Created()
    {
        tc.Node.SetActive(false);
        Draw();
        LoadData();
    }

    protected override void HandleReply(JsonValue reply)
    {
        base.HandleReply(reply);
        Draw();
    }

    void Draw()
    {
        foreach (var (i, text) in new[] { text1, text2, text3, text4 }.Index()) text.SetKey("ranklist_tutorial_t" + (i + 1));
        foreach (var (badge, place) in new[] { (tbadge1, 1), (tbadge2, 2), (tbadge3, 3), (tbadge10, 10) }) badge.Draw(place);
        tbadge20.DrawClan(20);
        var level = Main.myData["soldier"].Int;
        lvlTitle.SetKey("season_lvl_title_" + level);
        shieldLvl.DrawLvL(level);
        lvlTitleBronze.SetActive(level <= 3);
        lvlTitleSilver.SetActive(level is > 3 and < 7);
        lvlTitleGold.SetActive(level >= 7);

        var hasRows = act_data_list.Count > 0;
        emptyList.SetActive(!hasRows);
        Scroll.SetActive(hasRows);
        if (!act_data.Exists) return;
        emptyListText.SetKey("ranklist_tutorial_empty_list");
        var close = act_data["close"].Long;
        tc.Node.SetActive(close > 0);
        tc.targetTime = CoopUtil.GetTimeFromEpoch(close);
        for (var n = 1; n <= Prizes; n++)
        {
            var prize = act_data["desc" + n].Text.Replace("\"", "").Split(':');
            var card = Node.Need<Card>("card" + n).SetType(prize[0]).SetValue(prize.ElementAtOrDefault(1) ?? "");
            if (card.GetValue() == "") card.DrawBackSide();
            else card.DrawFrontSide();
        }
    }
}
