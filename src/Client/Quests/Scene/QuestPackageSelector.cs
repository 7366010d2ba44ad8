namespace Vexillora.Client.Quests;

/// <summary>Page on which the player chooses one of his groups of quests. A treasure chest represents each group.</summary>
public sealed class QuestPackageSelector : Component, IQuestPage
{
    Element generalPanel = null!, leaguePanel = null!, leaguePanelHalted = null!, optionalPanel = null!, availableOptionalPanel = null!;

    protected override void Created() => Node.Show("progress/medals", false); // the chests below lead to the same quests

    public void Draw()
    {
        var league = QuestsV2Manager.leagueQuestsData;
        generalPanel.SetActive(true);
        leaguePanel.SetActive(league is { active: true, halted: false });
        leaguePanelHalted.SetActive(league is { active: true, halted: true });
        optionalPanel.SetActive(!league.active && QuestsV2Manager.optionalQuestsData.active);
        availableOptionalPanel.SetActive(Main.HasFlag(Main.MyDataFlags64.OPTIONAL_QUESTS_AVAILABLE));
    }

    /// <summary>Opens the clicked group of quests, such as "league". With "optional_available", the player chooses a new optional quest.</summary>
    public void OnSelectClick(string id)
    {
        if (id == "optional_available")
        {
            QuestsV2.instance?.RequestOptionalQuests();
            return;
        }
        QuestsV2.state = "QuestHub";
        QuestsV2.questHubSelected = id;
        QuestsV2.DrawStatic();
    }

    void Close() => QuestsV2.Close();
}

/// <summary>Animates the lid of a treasure chest, which opens while the pointer is over it. Locked chests stay closed.</summary>
public sealed class ChestLid : Component
{
    /// <summary>How far the lid is open, from 0 to 1.</summary>
    float open;

    protected override void Frame()
    {
        var button = (Element)Node;
        var target = (button.Is("hover") || button.Is("pressed")) && Node.Find("Chains") is null ? 1f : 0;
        if (open == target) return;
        open = Math.Abs(open - target) < .02f ? target : open + (target - open) * .25f;
        var lid = Node.Need<Element>("Lid");
        lid.ShiftY = -26 * open;
        lid.Rotation = -7 * open;
        Node.Need<Element>("Light").Opacity = open;
    }
}
