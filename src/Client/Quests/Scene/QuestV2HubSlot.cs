namespace Vexillora.Client.Quests;

/// <summary>Shows a quest as a round shield with its progress along the rim. Layout template "questslot".</summary>
public sealed class QuestV2HubSlot : Component
{
    /// <summary>States of a quest: completed, paused, and completed as the last quest of its series.</summary>
    const int Ready = 2, Halted = 3, Finished = 4;

    /// <summary>The visible quest, or null if there is none at this position.</summary>
    public QuestItem? actItem;

    Element OwnElement => (Element)Node;

    /// <summary>Shows a quest. With null or a quest without a name, only a nail is visible on the board.</summary>
    public void Draw(QuestItem? quest)
    {
        actItem = quest is { name: not "" } ? quest : null;
        foreach (var child in OwnElement.Elements) child.SetActive(child.Name == "Empty" == (actItem is null));
        if (Node.Get<Button>() is { } button) button.Enabled = actItem is not null && actItem.state != Finished;
        if (actItem is null) return;

        SetTitle(QuestsV2Manager.GetTexts(actItem).Title);
        var (icon, fill) = Progress(actItem);
        Node.Need<AllQuestV2Icons>("AllQuestV2Icons").Draw(icon, actItem.state == Finished);
        var line = Node.Need<Gauge>("Progress/Line");
        line.Value = 0;
        line.FillTo(fill, QuestsV2Progressbar.pDuration);
        Node.Show("Progress", actItem.state != Finished);

        var state = Node.Need<Element>("State");
        var stateName = actItem.state switch
        {
            1 => "Active",
            Ready => "Ready",
            Halted => "Halted",
            _ => "",
        };
        foreach (var mark in state.Elements) mark.SetActive(mark.Name == stateName);
        if (actItem.state == Ready) ShowRewardCard();
        Node.Show("Lock", actItem.lockedGraph);
    }

    void SetTitle(string title) => Node.SetText("Label/Text", title);

    /// <summary>Returns the icon and the progress (0 to 1) of the quest's current level, or of the whole quest if it has no levels.</summary>
    static (string Icon, float Fill) Progress(QuestItem quest)
    {
        if (quest.levels.Count == 0) return (quest.name, GetFraction(quest.extvalue, quest.target));
        var next = quest.levels.FindIndex(level => level.target > quest.value);
        if (next < 0) return (quest.IconOf(quest.levels[^1].level), 1);
        var before = next == 0 ? 0 : quest.levels[next - 1].target;
        return (quest.IconOf(quest.levels[next].level), GetFraction(quest.value - before, quest.levels[next].target - before));
    }

    /// <summary>Returns which fraction of a target is reached, from 0 to 1. If the target is 0, any progress counts as 1.</summary>
    public static float GetFraction(int done, int target)
    {
        if (target == 0) return done > 0 ? 1 : 0;
        return Math.Clamp((float)done / target, 0, 1);
    }

    /// <summary>Shows the card that the player gets for the completed quest, and hides the quest's icon and progress.</summary>
    void ShowRewardCard()
    {
        foreach (var child in OwnElement.Elements) child.SetActive(child.Name is "State" or "Label");
        var parts = actItem!.reward.Split(',')[0].Split(':');
        var card = Node.Need<Card>("State/Ready/Card").SetType(parts[0]).SetValue(parts.ElementAtOrDefault(1) ?? "");
        card.DrawBackSide();
        card.TurnFrontSide(false);
    }

    /// <summary>Shows the symbol and name of the Dragon Order (paying players) instead of a quest.</summary>
    public void DrawDragon()
    {
        actItem = null;
        foreach (var child in OwnElement.Elements) child.SetActive(child.Name is "Label" or "AllQuestV2Icons");
        SetTitle(Lang.Get("tournament_dragonorder"));
        Node.Need<AllQuestV2Icons>("AllQuestV2Icons").Draw("dragon", false);
    }

    /// <summary>Disables clicks on the quest.</summary>
    public void RemoveButton() => Node.Get<Button>()?.Remove();

    void OnSlotClick()
    {
        if (actItem is not { id: not 0 }) return;
        (QuestsV2.state, QuestV2DescWindow.actItem) = ("QuestDescWindowFull", actItem);
        QuestsV2.DrawStatic();
    }
}
