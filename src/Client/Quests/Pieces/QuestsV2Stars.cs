namespace Vexillora.Client.Quests;

/// <summary>
/// Shows a group of quests as small medals, which also mark whether each quest is completed. Layout templates "queststars" and
/// "queststarsoptional".
/// </summary>
public sealed class QuestsV2Stars : Component
{
    public AllQuestV2Icons[] stars = [];

    protected override void Created() => Collect();

    void Collect()
    {
        if (stars.Length == 0) stars = [.. ((Element)Node).Elements.Select(star => star.Get<AllQuestV2Icons>()).OfType<AllQuestV2Icons>()];
    }

    /// <summary>Shows the group's quests from left to right, as many as fit.</summary>
    public void Draw(GroupQuestsData? actData)
    {
        Collect();
        var quests = actData is { type: not "" } ? actData.items.Where(quest => quest.id != 0).ToArray() : [];
        for (var k = 0; k < stars.Length; k++)
        {
            var (star, quest) = (stars[k], quests.ElementAtOrDefault(k));
            star.Node.SetActive(actData is { type: not "" });
            star.Draw(quest?.name ?? (actData?.type == "optional" ? "dragon" : ""), false);
            for (var state = 1; state <= 3; state++) star.Node.Show("STATE_" + state, quest?.state == state);
            star.Node.Show("Lock", quest is { lockedGraph: true });
        }
    }
}
