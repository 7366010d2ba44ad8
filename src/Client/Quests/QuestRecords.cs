namespace Vexillora.Client.Quests;

/// <summary>One quest. Most fields are named as in the server's message.</summary>
public sealed class QuestItem
{
    /// <summary>
    /// Quest id. Its range tells the group of quests, such as 101 to 199 for general quests, and in most groups its second digit tells the
    /// slot.
    /// </summary>
    public int id;

    /// <summary>The server's number for the group; 5 stands for optional quests.</summary>
    public int group;

    /// <summary>Name that selects the texts and the icon; empty in an empty slot.</summary>
    public string name = "";

    /// <summary>Whether <see cref="value"/> has one bit for each thing that was done, instead of being a count.</summary>
    public bool bits;

    public int target, value;

    /// <summary>The player's progress as a number, for display: <see cref="value"/> itself, or the number of bits that are set in it.</summary>
    public int extvalue;

    /// <summary>State of the quest: 1 active, 2 completed, 3 paused, 4 completed and the last of its series.</summary>
    public int state;

    /// <summary>Whether the server's last message has changed the quest from active to completed.</summary>
    public bool stateFirstReadyAnim;

    public string reward = "";

    /// <summary>Name of the group: "general", "optional", "custom", or a season tier from "bronze" to "league".</summary>
    public string groupName = "";

    public bool lockedGraph;
    public int level;

    /// <summary>Icon, title and description of a custom quest. The texts are language keys or the texts themselves.</summary>
    public string icon = "", title = "", description = "";

    public List<OptionalQuestItemLevels> levels = [];

    /// <summary>Icon name of one of the quest's levels: for "coop_latewin_3", level 2 has "coop_latewin_2".</summary>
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

/// <summary>A quest group with seven slots; an empty slot holds a quest without a name.</summary>
public sealed class GroupQuestsData
{
    public string type = "";
    public bool active;

    /// <summary>Whether the league's quests are paused until the next season.</summary>
    public bool halted;

    public QuestItem[] items = [.. Enumerable.Range(0, 7).Select(_ => new QuestItem())];

    /// <summary>The quests without the empty slots.</summary>
    public IEnumerable<QuestItem> Filled => items.Where(quest => quest.name != "" && quest.id != 0);
}

/// <summary>Quests that the server adds for special occasions, in any number.</summary>
public sealed class CustomQuestsData
{
    public string type = "custom";
    public bool active, halted;
    public List<QuestItem> items = [];
}

/// <summary>The optional quests that the player can choose from, and their possible rewards.</summary>
public sealed class OptionalQuestsDataForSelecting
{
    public string type = "";
    public List<OptionalQuestItemData> quests = [];
    public List<OptionalQuestRewardData> rewards = [];
}

/// <summary>One level of an optional quest that the player can choose.</summary>
public sealed class OptionalQuestItemData
{
    /// <summary>Id of the level, and number of the optional quest that it belongs to (1 to 7).</summary>
    public int id, group;

    public string name = "", reward = "";
    public bool bits;
    public int target, level;
    public bool lockedGraph;
}

/// <summary>A possible reward for one level.</summary>
public sealed class OptionalQuestRewardData
{
    public int id, level;
    public string reward = "";
}

/// <summary>The command that sends the player's choice of optional quests.</summary>
public sealed class SetOptionalQuests
{
    public string type = "command", command = "set_optional_quests";
    public List<SetOptionalQuestsItem> quests = [];
}

public sealed class SetOptionalQuestsItem
{
    public int questid, rewardid, group;
}

/// <summary>A tier of the season, from "bronze" to "legend", with its points and the player's progress in it.</summary>
public sealed class levelRange(string id, int first, int last)
{
    public readonly string id = id;
    public int actLevel;

    /// <summary>Range of season points, both ends inclusive.</summary>
    public readonly int min = first, max = last;

    /// <summary>The player's progress in the tier, in percent and as a fraction. Points outside the tier give less than 0 or more than 100 percent.</summary>
    public float percentage, barpercent;
}
