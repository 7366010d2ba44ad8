namespace Vexillora.Client.Quests;

/// <summary>Page that the quest screen shows if no other page was chosen.</summary>
public sealed class QuestWelcome : Component, IQuestPage
{
    QuestsV2ProgressTreasureChest chest = null!;

    public void Draw() => chest.Draw();

    void Open() => QuestsV2Manager.LoadAndDraw(SceneMode.OnTop, "OpenQuestHub");
    void Back() => Main.HistoryBack();
    void Home() => Main.HistoryHome();
}
