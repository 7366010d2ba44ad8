namespace Vexillora.Client.Quests;

/// <summary>One quest, with the members of the server's message.</summary>
public sealed class QuestItem
{
    /// <summary>Its range tells the group, its second digit mostly the slot.</summary>
    public int id;

    /// <summary>The server's own number of the group; 5 is the quest of one's own choice.</summary>
    public int group;

    /// <summary>Chooses texts and picture; empty in an empty slot.</summary>
    public string name = "";

    /// <summary>"value" is a set of different things, one bit each.</summary>
    public bool bits;

    public int target, value;

    /// <summary>"value" as players read it.</summary>
    public int extvalue;

    /// <summary>1 active, 2 ready, 3 halted, 4 the series is done.</summary>
    public int state;

    /// <summary>Ready since the last message.</summary>
    public bool stateFirstReadyAnim;

    public string reward = "";

    /// <summary>The word of its group, for the first steps that of the tier.</summary>
    public string groupName = "";

    public bool lockedGraph;
    public int level;

    /// <summary>Picture and words of a custom quest: keys, or the words themselves.</summary>
    public string icon = "", title = "", description = "";

    public List<OptionalQuestItemLevels> levels = [];

    /// <summary>The name that pictures of its levels share: "coop_latewin_3" gives "coop_latewin_".</summary>
    public string IconOf(int level) => name == "" ? "" : name[..^1] + level;
}

/// <summary>One level of a quest.</summary>
public sealed class OptionalQuestItemLevels
{
    public int level, target;
    public string reward = "";
}

/// <summary>All quests of a player, as the server lists them.</summary>
public sealed class QuestsData
{
    public string type = "";
    public List<QuestItem> items = [];

    public QuestItem? Find(int id) => items.Find(quest => quest.id == id);
}

/// <summary>A group of seven slots; an empty one has a quest without a name.</summary>
public sealed class GroupQuestsData
{
    public string type = "";
    public bool active;

    /// <summary>The league rests until the next season.</summary>
    public bool halted;

    public QuestItem[] items = [.. Enumerable.Range(0, 7).Select(_ => new QuestItem())];

    /// <summary>The quests without the empty slots.</summary>
    public IEnumerable<QuestItem> Filled => items.Where(quest => quest.name != "" && quest.id != 0);
}

/// <summary>Quests that the server has thought up for an occasion, any number of them.</summary>
public sealed class CustomQuestsData
{
    public string type = "custom";
    public bool active, halted;
    public List<QuestItem> items = [];
}

/// <summary>What can be chosen as a quest of one's own, and what it can pay.</summary>
public sealed class OptionalQuestsDataForSelecting
{
    public string type = "";
    public List<OptionalQuestItemData> quests = [];
    public List<OptionalQuestRewardData> rewards = [];
}

/// <summary>One level of a quest that can be chosen.</summary>
public sealed class OptionalQuestItemData
{
    /// <summary>"group" is its family, 1 to 7.</summary>
    public int id, group;

    public string name = "", reward = "";
    public bool bits;
    public int target, level;
    public bool lockedGraph;
}

/// <summary>One way to pay a level.</summary>
public sealed class OptionalQuestRewardData
{
    public int id, level;
    public string reward = "";
}

/// <summary>The choice, as it is sent.</summary>
public sealed class SetOptionalQuests
{
    public string type = "command", command = "set_optional_quests";
    public List<SetOptionalQuestsItem> quests = [];
}

public sealed class SetOptionalQuestsItem
{
    public int questid, rewardid, group;
}

/// <summary>A tier of the season: its points, and how far the player is in it.</summary>
public sealed class levelRange(string id, int first, int last)
{
    public readonly string id = id;
    public int actLevel;

    /// <summary>Season points, both inclusive.</summary>
    public readonly int min = first, max = last;

    /// <summary>In whole percent, and as a share. Points outside the tier give less than 0 or more than 100.</summary>
    public float percentage, barpercent;
}
