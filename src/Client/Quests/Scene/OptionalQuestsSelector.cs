using Vexillora.Client.Places;

namespace Vexillora.Client.Quests;

/// <summary>Page on which the player chooses one of seven optional quests. In the 3D background, each quest is a sealed envelope on a desk.</summary>
public sealed class OptionalQuestsSelector : Component, IQuestPage
{
    /// <summary>Maximum number of optional quests to choose from. The levels of each quest form a group.</summary>
    const int Groups = 7;

    static OptionalQuestsSelector? current;

    public static OptionalQuestsSelector? instance => current is { IsDestroyed: false } ? current : null;

    /// <summary>
    /// Labels on the envelopes that stand for optional quests, pictures of a male and a female soldier, and the window in which the player confirms
    /// his choice.
    /// </summary>
    Element letters = null!, soldiersMale = null!, soldiersFemale = null!, lastCheckWindow = null!;
    Button activateBtn = null!;

    /// <summary>Sealed envelopes in the 3D background, each of which stands for an optional quest. The index is the quest's number from 1.</summary>
    readonly Node3D?[] sealedLetters = new Node3D?[Groups + 1];

    /// <summary>Level of each optional quest when its envelope in the 3D background was last drawn. The index is the quest's number from 1.</summary>
    readonly int[] drawnLevels = new int[Groups + 1];

    QuestV2HubSlotForOptionalSelector[] slots = [];
    /// <summary>Stamp in the 3D background that seals the envelope of the chosen quest.</summary>
    Signet? signet;

    /// <summary>Whether the player has confirmed his choice, and the stamp is sealing the quest's envelope in the 3D background.</summary>
    bool isSealing;

    /// <summary>The player's choice so far, which is sent to the server when he confirms it.</summary>
    public SetOptionalQuests setOptionalQuests = new();

    protected override void Created()
    {
        current = this;
        slots = [.. letters.GetAll<QuestV2HubSlotForOptionalSelector>()];
    }

    /// <summary>Draws the page again if it is open.</summary>
    public static void DrawStatic() => instance?.Draw();

    /// <summary>Returns how many optional quests a player can have at the same time.</summary>
    public static int GetOptionalQuestMax() => 1;

    public void Draw()
    {
        lastCheckWindow.SetActive(false);
        if (QuestsV2Manager.optionalQuestsDataForSelecting is null) return;
        TierFigure.Draw(soldiersMale, soldiersFemale, QuestsV2Manager.GetLevelRange(Main.myData["scores"]["season_points"].Int).id);
        for (var group = 1; group <= Groups; group++)
        {
            var quests = QuestsV2Manager.SearchOptionalQuestGroup(group);
            var chosen = setOptionalQuests.quests.FindLast(choice => QuestsV2Manager.SearchOptionalQuestFromId(choice.questid).group == group);
            var level = chosen is null ? 0 : Math.Max(0, quests.FindLastIndex(quest => quest.id == chosen.questid));
            slots[group - 1].Draw(quests.Count == 0 ? null : quests, level);
        }
    }

    /// <summary>Draws an envelope in the 3D background for each optional quest, and keeps the quest's icon on it while the camera moves.</summary>
    protected override void Frame()
    {
        activateBtn.Enabled = setOptionalQuests.quests.Count > 0 && !isSealing;
        if (QuestsV2.instance?.background is not { Place: nameof(CaptainsTable) } background) return;
        signet ??= CaptainsTable.AddSignet(background);
        for (var group = 1; group <= Groups; group++)
        {
            var slot = slots[group - 1];
            var place = CaptainsTable.LetterOnPage(background, group);
            var box = (Element)slot.Node;
            box.X = MathF.Round(place.MidX - box.Width.Units / 2);
            box.Y = MathF.Round(place.MidY - box.Height.Units / 2);
            var level = slot.Quest?.level ?? 0;
            if (drawnLevels[group] == level) continue;
            drawnLevels[group] = level;
            sealedLetters[group]?.Destroy();
            sealedLetters[group] = level == 0 ? null : CaptainsTable.AddLetter(background, group, level);
        }
    }

    /// <summary>Stores the optional quest that the player has chosen, with its level and reward.</summary>
    /// <param name="questId">Id of the quest at the chosen level. Each level of a quest has its own id.</param>
    /// <param name="rewardId">Id of the chosen reward.</param>
    /// <param name="group">Number from 1 to 7 that all levels of the quest share.</param>
    public void AddSetOptionalQuests(int questId, int rewardId, int group)
    {
        RemoveSetOptionalQuests(group);
        setOptionalQuests.quests.Add(new() { questid = questId, rewardid = rewardId, group = group });
    }

    /// <summary>Removes the optional quest with this number (1 to 7) from the player's choice.</summary>
    public void RemoveSetOptionalQuests(int group) => setOptionalQuests.quests.RemoveAll(choice => choice.group == group);

    /// <summary>Whether the player has chosen the optional quest with this number (1 to 7).</summary>
    public static bool IsBusyOptionalQuestGroup(int group) =>
        instance is { } selector && selector.setOptionalQuests.quests.Exists(choice => choice.group == group);

    void OnActivateBtnClick()
    {
        if (setOptionalQuests.quests.Count == 0) return; // clicked before the first frame disabled the button
        var quest = QuestsV2Manager.SearchOptionalQuestFromId(setOptionalQuests.quests[0].questid);
        var levels = QuestsV2Manager.SearchOptionalQuestGroup(quest.group);
        lastCheckWindow.SetActive(true);
        lastCheckWindow.SetText("task", QuestsV2Manager.GetLang("quest_info_" + quest.name, quest.target));
        lastCheckWindow.Need<Text>("field").SetKey(QuestsV2Manager.GetEndTextKey("qv2_oqh_last_check", quest.name));
        var reward = QuestsV2Manager.SearchOptionalQuestRewardFromId(setOptionalQuests.quests[0].rewardid).reward.Split(',')[0].Split(':');
        lastCheckWindow.Need<QuestV2HubSlotForOptionalSelector>("slot").Draw(levels, Math.Max(0, levels.FindLastIndex(level => level.id == quest.id)));
        lastCheckWindow.Need<Card>("Card").SetType(reward[0]).SetValue(reward.ElementAtOrDefault(1) ?? "").DrawFrontSide();
    }

    void OnLastCheckWindowOnCloseClick() => lastCheckWindow.SetActive(false);

    /// <summary>Sends the chosen optional quest to the server. In the 3D background, a stamp seals the envelope that stands for the quest.</summary>
    void OnLastCheckWindowOnOkClick()
    {
        if (isSealing) return;
        isSealing = true;
        Main.TraceLog(JsonRecord.Write(setOptionalQuests).ToString(indented: true));
        lastCheckWindow.SetActive(false);
        ConnV2.Send(setOptionalQuests);
        if (signet is null) QuestsV2.Close();
        else signet.Press(setOptionalQuests.quests[0].group, () => SoundManager.Play(SoundManager.instance.nailSound)).Then(QuestsV2.Close);
    }

    void Close() => QuestsV2.CloseOffer();
}

/// <summary>One of the seven optional quests to choose from, at the level that the player has selected.</summary>
public sealed class QuestV2HubSlotForOptionalSelector : Component
{
    /// <summary>Levels that the player can choose for the optional quest; null if there is no quest at this position.</summary>
    public List<OptionalQuestItemData>? actItem;

    /// <summary>Index of the quest level that the player has selected.</summary>
    public int lvlIndex;

    public OptionalQuestItemData? Quest => actItem?.ElementAtOrDefault(lvlIndex);

    public void Draw(List<OptionalQuestItemData>? levels, int level)
    {
        actItem = levels;
        lvlIndex = level;
        foreach (var child in ((Element)Node).Elements) child.SetActive(child.Name == "Empty" == (Quest is null));
        if (Quest is not { } quest) return;
        Node.SetText("Label/Text", QuestsV2Manager.GetLang("quest_title_" + quest.name, quest.target));
        Node.Need<AllQuestV2Icons>("AllQuestV2Icons").Draw(quest.name, OptionalQuestsSelector.IsBusyOptionalQuestGroup(quest.group));
    }

    void OnSlotClick()
    {
        if (Quest is null) return;
        QuestsV2.state = "OptionalQuestDescWindowFull";
        (OptionalQuestV2DescWindow.actItem, OptionalQuestV2DescWindow.lvlIndex) = (actItem, lvlIndex);
        QuestsV2.DrawStatic();
    }
}
