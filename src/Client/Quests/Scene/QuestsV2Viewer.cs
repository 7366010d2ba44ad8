namespace Vexillora.Client.Quests;

/// <summary>Compact list of the player's most important quests, for him to read while he waits for a match.</summary>
public sealed class QuestsV2Viewer : Component
{
    Element slots = null!, optionalSlot = null!;

    protected override void FirstFrame() => Draw();

    public void Draw()
    {
        var tutorial = QuestsV2Manager.tutorialQuestsData;
        var league = QuestsV2Manager.leagueQuestsData;
        var optional = QuestsV2Manager.optionalQuestsData;
        var general = QuestsV2Manager.generalQuestsData;
        HideSlots();
        if (tutorial.active) DrawSlots(tutorial);
        else if (league is { active: true, halted: false }) DrawSlots(league);
        else if (optional.active) DrawOptionalSlots(optional);
        else if (general.active) DrawSlots(general);
        else Node.Destroy();
    }

    public void HideSlots()
    {
        slots.SetActive(false);
        optionalSlot.SetActive(false);
    }

    public void DrawSlots(GroupQuestsData group)
    {
        slots.SetActive(true);
        foreach (var (i, slot) in slots.GetAll<QuestV2HubSlot>().ToList().Index()) // a copy, because drawing adds elements
        {
            slot.RemoveButton();
            slot.Draw(group.items.ElementAtOrDefault(i));
        }
    }

    public void DrawOptionalSlots(GroupQuestsData group)
    {
        optionalSlot.SetActive(true);
        var slot = optionalSlot.Get<QuestV2HubSlot>()!;
        slot.Draw(group.items[0]);
        slot.RemoveButton();
        if (Log.Tracing) Main.TraceLog(JsonRecord.Write(group).ToString(indented: true));
    }
}
