namespace Vexillora.Client.Clans;

/// <summary>Page with the description of another clan, and its members sorted by rank.</summary>
public sealed class ClanV2ExternalClanPage : OtherClanPage
{
    Text clan_name = null!, cmembers = null!, regtime = null!, clanPageScrollViewText = null!;
    ClanJoinRules entry = null!;

    protected override void Created()
    {
        base.Created();
        if (Clan.Exists) Draw();
        else Load();
    }

    protected override Element ChooseTab(Element results, Element info) => info;

    protected override void DrawPage(JsonValue clan)
    {
        clan_name.Value = clan["name"].Text;
        clanPageScrollViewText.Value = clan["intro"].Text;
        ClanSummary.DrawMembers(cmembers, clan);
        regtime.Value = ClanSummary.Year(clan);
        entry.Draw(clan["join_mode"].Int, clan["join_level"].Int);
        FillMembers(clan, "coin", "gold", true, "rank", "gold", "season_best");
    }
}
