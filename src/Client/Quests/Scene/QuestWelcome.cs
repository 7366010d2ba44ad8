namespace Vexillora.Client.Quests;

/// <summary>Start page of the quest screen, with a treasure chest and a button that opens the player's quests.</summary>
public sealed class QuestWelcome : Component, IQuestPage
{
    QuestsV2ProgressTreasureChest chest = null!;

    public void Draw() => chest.Draw();

    void Open() => QuestsV2Manager.LoadAndDraw(SceneMode.OnTop, "OpenQuestHub");
    void Back() => Main.HistoryBack();
    void Home() => Main.HistoryHome();
}
