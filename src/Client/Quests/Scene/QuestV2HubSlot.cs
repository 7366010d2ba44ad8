namespace Vexillora.Client.Quests;

/// <summary>Shows a quest as a round shield, with its progress along the rim. Layout template "questslot".</summary>
public sealed class QuestV2HubSlot : Component
{
    const int Ready = 2, Halted = 3, Finished = 4;

    /// <summary>The quest that is shown; null in an empty slot.</summary>
    public QuestItem? actItem;

    Element OwnElement => (Element)Node;

    /// <summary>Shows a quest, or only the nail in the wood if there is none.</summary>
    public void Draw(QuestItem? quest)
    {
        actItem = quest is { name: not "" } ? quest : null;
        foreach (var child in OwnElement.Elements) child.SetActive(child.Name == "Empty" == (actItem is null));
        if (Node.Get<Button>() is { } button) button.Enabled = actItem is not null && actItem.state != Finished;
        if (actItem is null) return;

        Say(QuestsV2Manager.TextsOf(actItem).Title);
        var (icon, fill) = Progress(actItem);
        Node.Need<AllQuestV2Icons>("AllQuestV2Icons").Draw(icon, actItem.state == Finished);
        var line = Node.Need<Gauge>("Progress/Line");
        line.Value = 0;
        line.FillTo(fill, QuestsV2Progressbar.pDuration);
        Node.Show("Progress", actItem.state != Finished);

        var state = Node.Need<Element>("State");
        var shown = actItem.state switch
        {
            1 => "Active",
            Ready => "Ready",
            Halted => "Halted",
            _ => "",
        };
        foreach (var mark in state.Elements) mark.SetActive(mark.Name == shown);
        if (actItem.state == Ready) ShowRewardCard();
        Node.Show("Lock", actItem.lockedGraph);
    }

    void Say(string title) => Node.SetText("Label/Text", title);

    /// <summary>Returns icon and progress of the current level, or of the quest itself if it has no levels.</summary>
    static (string Icon, float Fill) Progress(QuestItem quest)
    {
        if (quest.levels.Count == 0) return (quest.name, Fraction(quest.extvalue, quest.target));
        var next = quest.levels.FindIndex(level => level.target > quest.value);
        if (next < 0) return (quest.IconOf(quest.levels[^1].level), 1);
        var before = next == 0 ? 0 : quest.levels[next - 1].target;
        return (quest.IconOf(quest.levels[next].level), Fraction(quest.value - before, quest.levels[next].target - before));
    }

    /// <summary>Returns the fraction that is done, from 0 to 1. Without a target it is 1 as soon as anything is done.</summary>
    public static float Fraction(int done, int whole)
    {
        if (whole == 0) return done > 0 ? 1 : 0;
        return Math.Clamp((float)done / whole, 0, 1);
    }

    /// <summary>Replaces the shield with the card that the quest has earned.</summary>
    void ShowRewardCard()
    {
        foreach (var child in OwnElement.Elements) child.SetActive(child.Name is "State" or "Label");
        var parts = actItem!.reward.Split(',')[0].Split(':');
        var card = Node.Need<Card>("State/Ready/Card").SetType(parts[0]).SetValue(parts.ElementAtOrDefault(1) ?? "");
        card.DrawBackSide();
        card.TurnFrontSide(false);
    }

    /// <summary>Shows the sign of the Dragon Order (paying players), in a slot that stayed empty because only its members could fill it.</summary>
    public void DrawDragon()
    {
        actItem = null;
        foreach (var child in OwnElement.Elements) child.SetActive(child.Name is "Label" or "AllQuestV2Icons");
        Say(Lang.Get("tournament_dragonorder"));
        Node.Need<AllQuestV2Icons>("AllQuestV2Icons").Draw("dragon", false);
    }

    /// <summary>Makes the slot read-only.</summary>
    public void RemoveButton() => Node.Get<Button>()?.Remove();

    void OnSlotClick()
    {
        if (actItem is not { id: not 0 }) return;
        (QuestsV2.state, QuestV2DescWindow.actItem) = ("QuestDescWindowFull", actItem);
        QuestsV2.DrawStatic();
    }
}
