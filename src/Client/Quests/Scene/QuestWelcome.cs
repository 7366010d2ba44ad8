namespace Vexillora.Client.Quests;

/// <summary>What the quest screen shows when nobody has said what it was opened for.</summary>
public sealed class QuestWelcome : Component, IQuestPage
{
    QuestsV2ProgressTreasureChest chest = null!;

    public void Draw() => chest.Draw();

    void Open() => QuestsV2Manager.LoadAndDraw(SceneMode.OnTop, "OpenQuestHub");
    void Back() => Main.HistoryBack();
    void Home() => Main.HistoryHome();
}
