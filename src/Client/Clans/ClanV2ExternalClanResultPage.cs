namespace Vexillora.Client.Clans;

/// <summary>Page with the results of another clan, and its members sorted by season points.</summary>
public sealed class ClanV2ExternalClanResultPage : OtherClanPage
{
    ClanSummary head = null!;

    protected override void Created()
    {
        base.Created();
        Load();
    }

    protected override Element ChooseTab(Element results, Element info) => results;

    protected override void DrawPage(JsonValue clan)
    {
        head.Draw(clan);
        FillMembers(clan, "trophy", "points", false, "points", "gold", "rank");
    }
}
