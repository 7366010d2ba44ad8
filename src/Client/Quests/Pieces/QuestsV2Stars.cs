namespace Vexillora.Client.Quests;

/// <summary>
/// Row of small medals that show the quests of a group, and whether each is completed. Layouts add it with a template, such as "queststars" (seven
/// medals) or "queststarsoptional" (three).
/// </summary>
public sealed class QuestsV2Stars : Component
{
    public AllQuestV2Icons[] stars = [];

    protected override void Created() => Collect();

    void Collect()
    {
        if (stars.Length == 0) stars = [.. ((Element)Node).Elements.Select(star => star.Get<AllQuestV2Icons>()).OfType<AllQuestV2Icons>()];
    }

    /// <summary>
    /// Shows the quests of a group from left to right, one on each medal. If the layout has fewer medals than the group has quests, the last quests
    /// are left out.
    /// </summary>
    public void Draw(GroupQuestsData? actData)
    {
        Collect();
        var quests = actData is { type: not "" } ? actData.items.Where(quest => quest.id != 0).ToArray() : [];
        for (var k = 0; k < stars.Length; k++)
        {
            var star = stars[k];
            var quest = quests.ElementAtOrDefault(k);
            star.Node.SetActive(actData is { type: not "" });
            star.Draw(quest?.name ?? (actData?.type == "optional" ? "dragon" : ""), false);
            for (var state = 1; state <= 3; state++) star.Node.Show("STATE_" + state, quest?.state == state);
            star.Node.Show("Lock", quest is { lockedGraph: true });
        }
    }
}
