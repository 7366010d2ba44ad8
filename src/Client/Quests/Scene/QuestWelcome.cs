namespace Vexillora.Client.Quests;

/// <summary>Default page of the quest screen, for when it is opened without a chosen page.</summary>
public sealed class QuestWelcome : Component, IQuestPage
{
    QuestsV2ProgressTreasureChest chest = null!;

    public void Draw() => chest.Draw();

    void Open() => QuestsV2Manager.LoadAndDraw(SceneMode.OnTop, "OpenQuestHub");
    void Back() => Main.HistoryBack();
    void Home() => Main.HistoryHome();
}
