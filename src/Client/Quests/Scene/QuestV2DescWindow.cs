namespace Vexillora.Client.Quests;

/// <summary>Window with a quest's task, progress and reward.</summary>
public sealed class QuestV2DescWindow : Component, IQuestPage
{
    /// <summary>State of a quest that is completed and was the last one of its series.</summary>
    const int Finished = 4;

    /// <summary>The quest that the window shows. Must be set before the window opens.</summary>
    [ResetOn(ResetEvent.Login)] public static QuestItem? actItem;

    /// <summary>Title, description and progress of the quest. The progress is a text such as "3 / 5".</summary>
    Text title = null!, scrollText = null!, plabel = null!;
    AllCardsLayout allCardsLayout = null!;
    Bar pBar = null!;
    Element progress = null!, allReady = null!, chestGroup = null!, cards = null!, Lock = null!;
    AllQuestV2Icons AllQuestV2Icons = null!;
    QuestsV2ProgressTreasureChest chest = null!;

    public void Draw()
    {
        if (actItem is not { } quest) return;
        var isFinished = quest.state == Finished;
        chest.Draw();
        Lock.SetActive(quest is { state: 1, lockedGraph: true });
        foreach (var part in (Element[])[cards, progress, chestGroup]) part.SetActive(!isFinished);
        allReady.SetActive(isFinished);
        if (!isFinished)
        {
            allCardsLayout.Draw(quest.reward, true, true);
            DrawProgress(quest);
        }
        if (quest.groupName == "custom")
        {
            AllQuestV2Icons.Draw(quest.icon, quest.state == 2);
            (title.Value, scrollText.Value) = (TextOrKey(quest.title), TextOrKey(quest.description));
        }
        else
        {
            AllQuestV2Icons.Draw(quest.name, false);
            (title.Value, scrollText.Value) = QuestsV2Manager.GetTexts(quest);
        }
    }

    void DrawProgress(QuestItem quest)
    {
        var isCounted = quest.extvalue != 0 || quest.target != 0;
        plabel.Value = isCounted ? $"{CoopUtil.FormatNumbers(quest.extvalue)} / {CoopUtil.FormatNumbers(quest.target)}" : "1 / 1";
        pBar.Value = 0;
        pBar.FillTo(isCounted ? QuestV2HubSlot.GetFraction(quest.extvalue, quest.target) : 1, QuestsV2Progressbar.pDuration);
    }

    /// <summary>
    /// Returns the text for a language key. If there is no such key, returns the parameter unchanged, because custom quests can contain the text
    /// itself.
    /// </summary>
    public static string TextOrKey(string key) => QuestsV2Manager.IsMissing(key) ? key : Lang.Get(key);

    void OnClose()
    {
        if (QuestsV2.state == "QuestDescWindowFull")
        {
            QuestsV2.state = "QuestHub";
            Node.SetActive(false);
        }
        else if (QuestsV2.state == "QuestDescWindowOnly") QuestsV2.Close();
    }
}
