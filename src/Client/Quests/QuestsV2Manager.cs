namespace Vexillora.Client.Quests;

/// <summary>The player's quests, as the server tells them.</summary>
public static class QuestsV2Manager
{
    /// <summary>Rewards of these kinds are announced on the quest screen.</summary>
    public static readonly string[] questGroups =
    [
        "QUEST-OPTIONAL-AVAILABLE", "QUEST-GROUP-START-0", "QUEST-GROUP-START-1", "QUEST-GROUP-START-2", "QUEST-GROUP-START-3", "QUEST-GROUP-START-4",
        "QUEST-GROUP-CLOSE-1", "QUEST-GROUP-CLOSE-2", "QUEST-GROUP-CLOSE-3", "QUEST-GROUP-CLOSE-4", "QUEST-GROUP-CLOSE-5",
    ];

    public static JsonValue questsData = JsonValue.Missing, optionalQuestsDataForSelecting = JsonValue.Missing;

    /// <summary>The quests that go on from season to season, one on each spot of the castle yard.</summary>
    public static GroupQuestsData generalQuestsData = new() { type = "general" };

    /// <summary>The last quest of each series: it stands for a series that is done.</summary>
    static readonly string[] generalEnds = ["logindays100", "rewardedvideo1000k", "10tourtop1", "clangold63k", "dailytop1", "collect10000stars", "season6400pts"];

    [Belongs(Of.Login)]
    public static void Reset()
    {
        questsData = optionalQuestsDataForSelecting = JsonValue.Missing;
        generalQuestsData = new() { type = "general" };
    }

    public static void OnQuestsChanged(JsonValue message)
    {
        questsData = message;
        generalQuestsData = GeneralGroup(message["items"].Select(JsonRecord.Read<QuestItem>));
    }

    /// <summary>The tens of a quest's number tell its slot.</summary>
    static GroupQuestsData GeneralGroup(IEnumerable<QuestItem> quests)
    {
        var group = new GroupQuestsData { type = "general" };
        foreach (var quest in quests)
        {
            if (quest.id is not (> 110 and < 180) || quest.id % 10 == 0) continue;
            quest.groupName = group.type;
            group.items[SlotOf(quest)] = quest;
            group.active = true;
        }
        for (var slot = 0; slot < group.items.Length && group.active; slot++)
            if (group.items[slot].name == "") group.items[slot] = new() { id = 117 + slot * 10, name = generalEnds[slot], groupName = group.type, state = 4 };
        return group;
    }

    static int SlotOf(QuestItem quest) => quest.id / 10 % 10 - 1;

    /// <summary>Opens the quest screen in one of its views, as soon as there are quests.</summary>
    public static void LoadAndDraw(SceneMode mode, string state)
    {
        if (questsData == null) return;
        QuestsV2.state = state;
        World.Current.Load("QuestsV2", mode);
    }

    public static void OnOptionalQuestsLoaded(JsonValue message)
    {
        optionalQuestsDataForSelecting = message;
        QuestsV2.state = "OpenOptionalQuestsSelector";
        Main.LoadScene("QuestsV2");
    }
}

/// <summary>One quest.</summary>
public sealed class QuestItem
{
    public int id, group;
    public string name = "";
    public bool bits;
    public int target, value, extvalue;

    /// <summary>1 active, 2 ready, 3 halted, 4 the series is done.</summary>
    public int state;

    public string reward = "", groupName = "";
    public int level;
}

/// <summary>A group of quests; an empty slot has a quest without a name.</summary>
public sealed class GroupQuestsData
{
    public string type = "";
    public bool active;
    public QuestItem[] items = [.. Enumerable.Range(0, 7).Select(_ => new QuestItem())];
}

/// <summary>The window that describes a quest.</summary>
public static class QuestV2DescWindow
{
    public static QuestItem? actItem;
}

/// <summary>The quest screen.</summary>
public static class QuestsV2
{
    /// <summary>The view with which it opens.</summary>
    public static string state = "";
}

/// <summary>The screen that announces a reward.</summary>
public static class RewardSceneV2
{
    /// <summary>Where the player goes from there.</summary>
    public static string landingScene = "HomeScene";
}
