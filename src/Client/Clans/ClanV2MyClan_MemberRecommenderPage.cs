namespace Vexillora.Client.Clans;

/// <summary>Page on which the leader and his deputies find players without a clan, whom they can invite.</summary>
public sealed class ClanV2MyClan_MemberRecommenderPage : OwnClanPage
{
    /// <summary>Filter buttons with ranges of soldier levels, text shown while none is selected, and text shown if no players were found.</summary>
    Element toggleGroup = null!, noList = null!, nobody = null!;
    VirtualList Scroll = null!;

    /// <summary>
    /// The server's list of players without a clan; <see cref="JsonValue.Missing"/> while it loads, or if no range of levels is selected.
    /// </summary>
    JsonValue actJson = JsonValue.Missing;

    List<JsonValue> act_list = [];

    /// <summary>Id of the player who was clicked last.</summary>
    int selectedId;

    protected override void Created()
    {
        foreach (var levels in toggleGroup.GetAll<Element>().Where(part => part.Name == "levels"))
        {
            var (from, to) = LevelRange(levels);
            levels.Need<ShieldLvL>("From").DrawLvL(from);
            levels.Need<ShieldLvL>("To").DrawLvL(to);
        }
        Draw();
    }

    /// <summary>Returns the range of soldier levels that belongs to a filter button.</summary>
    static (int From, int To) LevelRange(Element levels) => levels.Argument.Split(' ') is [var from, var to] ? (int.Parse(from), int.Parse(to)) : default;

    public override void Draw()
    {
        DrawTabs("MY_CLAN_RESULT_PAGE_TOGGLE_GROUP", Recommender);
        Scroll.SetActive(actJson.Exists);
        noList.SetActive(!actJson.Exists);
        nobody.SetActive(actJson.Exists && actJson["users"].Count == 0);
        if (actJson.Exists) SetScrollView();
    }

    /// <summary>Requests players whose soldiers have certain levels. Clears the list if the player has deselected the range of levels.</summary>
    void SwitchFilter(Toggle toggle)
    {
        actJson = JsonValue.Missing;
        selectedId = 0;
        if (toggle.IsOn)
        {
            var (from, to) = LevelRange(toggle.Node.Need<Element>("levels"));
            ClanV2Helper.LoadClanMemberRecommender(from, to);
        }
        else CallLater(nameof(ClearIfNoRange), 0); // later, because a change to another range of levels first deselects this one
    }

    bool HasLevelRange => toggleGroup.GetAll<Toggle>().Any(toggle => toggle.IsOn);

    /// <summary>Clears the list of players if no range of soldier levels is selected.</summary>
    void ClearIfNoRange()
    {
        if (!HasLevelRange) Draw();
    }

    void OnClanMemberRecommenderData(JsonValue message)
    {
        if (!HasLevelRange) return;
        actJson = message;
        Draw();
    }

    /// <summary>Fills the list with the players whom the server has found.</summary>
    void SetScrollView()
    {
        act_list = [.. actJson["users"]];
        Scroll.Fill("player", act_list, (row, player) =>
        {
            var isVip = CoopUtil.GetTimeDiff(player["vip_expire"].Long) > 0;
            row.Show("BG_VIP", isVip);
            row.Show("BG_NORMAL", !isVip);
            row.Show("BG_HI", player["userid"].Int == selectedId);
            row.Need<ShieldLvL>("SHIELD").DrawLvL(player["soldier"].Int);
            row.Need<Flags>("Flags").Draw(Lang.GetLangIdString(player["langid"].Int));
            row.SetText("TXT_1", player["name"].Text);
            row.SetText("TXT_2", CoopUtil.GetTimeFromEpoch(player["regtime"].Long).Year.ToString());
            MemberRow.OnPress(row, () =>
            {
                selectedId = player["userid"].Int;
                Scroll.Refresh();
                MemberRow.OpenProfile(selectedId);
            });
        });
    }
}
