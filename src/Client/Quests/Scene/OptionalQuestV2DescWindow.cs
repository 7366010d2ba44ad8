using System.Globalization;

namespace Vexillora.Client.Quests;

/// <summary>Window that describes an optional quest. The player can choose the quest here, with its level and reward.</summary>
public sealed class OptionalQuestV2DescWindow : Component, IQuestPage
{
    /// <summary>Levels that the player can choose for the optional quest in the window; null for none.</summary>
    [ResetOn(ResetEvent.Login)] public static List<OptionalQuestItemData>? actItem;

    /// <summary>Index of the quest level that the window shows.</summary>
    public static int lvlIndex;

    /// <summary>
    /// Index of the selected kind of reward in <see cref="QuestsV2Manager.optionalQuestRewardTypes"/>. It is kept when the player opens another
    /// quest.
    /// </summary>
    public static int rewardTypeIndex;

    Text title = null!, scrollText = null!, targetText = null!;
    AllQuestV2Icons AllQuestV2Icons = null!;
    AllCardsLayout allCardsLayout = null!;
    QuestsV2ProgressTreasureChest chest = null!;
    Element selectBtn = null!, deselectBtn = null!;
    Button upLvlBtn = null!, downLvlBtn = null!, upTypeBtn = null!, downTypeBtn = null!;

    /// <summary>Reward that the window shows for the visible level of the quest.</summary>
    public OptionalQuestRewardData reward = new();

    static OptionalQuestItemData? Quest => actItem?.ElementAtOrDefault(lvlIndex);

    /// <summary>Whether the player has already chosen this quest.</summary>
    static bool IsBusy => Quest is { } quest && OptionalQuestsSelector.IsBusyOptionalQuestGroup(quest.group);

    public void Draw()
    {
        if (Quest is not { } quest) return;
        chest.Draw();
        AllQuestV2Icons.Draw(quest.name, false);
        targetText.Value = quest.target.ToString(CultureInfo.InvariantCulture);
        title.Value = QuestsV2Manager.GetLang("quest_title_" + quest.name, quest.target);
        scrollText.Value = QuestsV2Manager.GetLang("quest_info_" + quest.name, quest.target);
        if (OptionalQuestsSelector.instance?.setOptionalQuests.quests.Find(choice => choice.questid == quest.id) is { } chosen)
        {
            var kind = QuestsV2Manager.SearchOptionalQuestRewardFromId(chosen.rewardid).reward.Split(':')[0];
            var index = Array.IndexOf(QuestsV2Manager.optionalQuestRewardTypes, kind);
            if (index >= 0) rewardTypeIndex = index;
        }
        while (rewardTypeIndex > 0 && RewardFor(rewardTypeIndex).reward == "") rewardTypeIndex--; // low levels don't offer every kind
        reward = RewardFor(rewardTypeIndex);
        allCardsLayout.Draw(reward.reward, true, true);
        Frame();
    }

    /// <summary>Returns the reward of one kind for the visible level of the quest. It is empty if the level doesn't offer this kind.</summary>
    /// <param name="type">Index of the kind in <see cref="QuestsV2Manager.optionalQuestRewardTypes"/>.</param>
    static OptionalQuestRewardData RewardFor(int type) =>
        QuestsV2Manager.SearchOptionalQuestReward(QuestsV2Manager.optionalQuestRewardTypes[type], Quest!.level);

    /// <summary>Updates the buttons. The player can choose only one quest, and must deselect it before he changes its level or reward.</summary>
    protected override void Frame()
    {
        if (Quest is null) return;
        var isBusy = IsBusy;
        deselectBtn.SetActive(isBusy);
        selectBtn.SetActive(!isBusy);
        upLvlBtn.Enabled = !isBusy && lvlIndex < actItem!.Count - 1;
        downLvlBtn.Enabled = !isBusy && lvlIndex > 0;
        upTypeBtn.Enabled = !isBusy && CheckExistsNextRewardType();
        downTypeBtn.Enabled = !isBusy && rewardTypeIndex > 0;
        selectBtn.Get<Button>()!.Enabled = reward.reward != "" && OptionalQuestsSelector.instance is { setOptionalQuests.quests.Count: 0 };
    }

    /// <summary>Whether the player can page on to another kind of reward for the visible level of the quest.</summary>
    public static bool CheckExistsNextRewardType() =>
        rewardTypeIndex + 1 < QuestsV2Manager.optionalQuestRewardTypes.Length && RewardFor(rewardTypeIndex + 1).reward != "";

    /// <summary>Shows the next ("up") or previous ("down") level of the quest.</summary>
    void OnPageLvL(string direction) => StepIndex(ref lvlIndex, direction, actItem!.Count, true);

    /// <summary>Shows the next ("up") or previous ("down") kind of reward for the quest.</summary>
    void OnPageType(string direction) =>
        StepIndex(ref rewardTypeIndex, direction, QuestsV2Manager.optionalQuestRewardTypes.Length, CheckExistsNextRewardType());

    /// <summary>
    /// Selects the next or previous item of a list (quest levels, or kinds of reward), and redraws the window. Does nothing at the end of the list.
    /// </summary>
    /// <param name="index">Index of the selected item.</param>
    /// <param name="direction">"up" for the next item, "down" for the previous one.</param>
    /// <param name="count">Number of items in the list.</param>
    /// <param name="hasNext">Whether the player can select the next item.</param>
    void StepIndex(ref int index, string direction, int count, bool hasNext)
    {
        var next = index + (direction == "up" ? 1 : -1);
        if (next < 0 || next >= count || direction == "up" && !hasNext) return;
        index = next;
        Draw();
    }

    void OnSelectBtnClick()
    {
        if (OptionalQuestsSelector.instance is not { setOptionalQuests.quests.Count: 0 } selector || Quest is not { } quest) return;
        selector.AddSetOptionalQuests(quest.id, reward.id, quest.group);
        OnClose();
    }

    void OnDeselectBtnClick()
    {
        if (Quest is { } quest) OptionalQuestsSelector.instance?.RemoveSetOptionalQuests(quest.group);
        OnClose();
    }

    void OnClose()
    {
        if (QuestsV2.state == "OptionalQuestDescWindowOnly") QuestsV2.Close();
        if (QuestsV2.state != "OptionalQuestDescWindowFull") return;
        QuestsV2.state = "OpenOptionalQuestsSelector";
        Node.SetActive(false);
        OptionalQuestsSelector.DrawStatic();
    }
}
