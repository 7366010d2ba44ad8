namespace Vexillora.Client.Quests;

/// <summary>A quest of the player. Most fields have the names that the server uses.</summary>
public sealed class QuestItem
{
    /// <summary>Id of the quest. Its range tells the quest's group, such as 101 to 199 for general quests (long-term quests).</summary>
    public int id;

    /// <summary>Number of the quest's group on the server, such as 5 for optional quests.</summary>
    public int group;

    /// <summary>Name of the quest, which selects its texts and icon. An empty name marks a position without a quest.</summary>
    public string name = "";

    /// <summary>Whether the progress in <see cref="value"/> is a bit mask, with a bit for each task of the quest, instead of a number.</summary>
    public bool bits;

    /// <summary>Progress that the quest requires.</summary>
    public int target;

    /// <summary>The player's progress so far: a number or, if <see cref="bits"/> is true, a bit for each task that he has completed.</summary>
    public int value;

    /// <summary>The player's progress as a number for display, such as 3 for three completed tasks.</summary>
    public int extvalue;

    /// <summary>State of the quest: 1 active, 2 completed, 3 paused, 4 completed as the last quest of its series.</summary>
    public int state;

    /// <summary>Whether the quest was completed since the server's previous message.</summary>
    public bool stateFirstReadyAnim;

    /// <summary>Reward for completing the quest, such as "gold:10000" for 10,000 gold.</summary>
    public string reward = "";

    /// <summary>
    /// Name of the quest's group: "general" (long-term quests), "optional" (chosen by the player), "custom" (with texts from the server), or a season
    /// tier (a range of soldier levels) from "bronze" to "league".
    /// </summary>
    public string groupName = "";

    /// <summary>Whether the quest is shown with a lock, such as the quest to register while the player is still a guest.</summary>
    public bool lockedGraph;

    /// <summary>Level that the player has chosen for an optional quest; 0 for all other quests.</summary>
    public int level;

    /// <summary>Icon, title and description that the server sends for a custom quest. The texts can be language keys.</summary>
    public string icon = "", title = "", description = "";

    /// <summary>Levels that the player must complete for his optional quest, each with its own reward. Empty for all other quests.</summary>
    public List<OptionalQuestItemLevels> levels = [];

    /// <summary>Returns the icon name for one of the quest's levels. For the quest "coop_latewin_3", level 2 has the icon "coop_latewin_2".</summary>
    public string IconOf(int level) => name == "" ? "" : name[..^1] + level;
}

/// <summary>One level of an optional quest, with the progress that it requires and its reward.</summary>
public sealed class OptionalQuestItemLevels
{
    public int level, target;
    /// <summary>Reward for this level, such as "gold:10000" for 10,000 gold.</summary>
    public string reward = "";
}

/// <summary>The quests in a message from the server.</summary>
public sealed class QuestsData
{
    /// <summary>Type of the message; always "quests".</summary>
    public string type = "";
    public List<QuestItem> items = [];

    public QuestItem? Find(int id) => items.Find(quest => quest.id == id);
}

/// <summary>A group of up to seven quests, such as the general quests (long-term quests). Unused entries hold a quest without a name.</summary>
public sealed class GroupQuestsData
{
    /// <summary>Name of the group: "tutorial", "league", "general" or "optional"; empty for no group.</summary>
    public string type = "";

    /// <summary>Whether the player has any quest of this group.</summary>
    public bool active;

    /// <summary>Whether the quests are paused until the next season. This only happens to the group "league".</summary>
    public bool halted;

    public QuestItem[] items = [.. Enumerable.Range(0, 7).Select(_ => new QuestItem())];

    /// <summary>All quests of the group, without unused entries.</summary>
    public IEnumerable<QuestItem> Filled => items.Where(quest => quest.name != "" && quest.id != 0);
}

/// <summary>The custom quests, whose icons and texts the server sends, such as one for right answers within a week.</summary>
public sealed class CustomQuestsData
{
    public string type = "custom";
    public bool active, halted;
    public List<QuestItem> items = [];
}

/// <summary>The optional quests that the player can choose from, and the rewards that he can choose for them.</summary>
public sealed class OptionalQuestsDataForSelecting
{
    /// <summary>Type of the message; always "optional_quests".</summary>
    public string type = "";
    public List<OptionalQuestItemData> quests = [];
    public List<OptionalQuestRewardData> rewards = [];
}

/// <summary>One level of an optional quest that the player can choose. Higher levels require more.</summary>
public sealed class OptionalQuestItemData
{
    /// <summary>Id of this level of the quest, and number of the quest from 1 to 7.</summary>
    public int id, group;

    public string name = "", reward = "";

    /// <summary>Whether the quest's progress is stored as a bit for each task, instead of a number.</summary>
    public bool bits;

    /// <summary>Progress that completes the quest at this level, and number of the level from 1.</summary>
    public int target, level;

    /// <summary>Whether a lock is drawn on the quest.</summary>
    public bool lockedGraph;
}

/// <summary>A reward that the player can choose for a level of an optional quest.</summary>
public sealed class OptionalQuestRewardData
{
    /// <summary>Id of the reward, and level of the optional quest that brings it.</summary>
    public int id, level;

    /// <summary>Kind and amount of the reward, such as "gold:10000".</summary>
    public string reward = "";
}

/// <summary>Command that sends the player's choice of an optional quest to the server.</summary>
public sealed class SetOptionalQuests
{
    public string type = "command", command = "set_optional_quests";
    public List<SetOptionalQuestsItem> quests = [];
}

/// <summary>The player's choice of an optional quest, with its level and reward.</summary>
public sealed class SetOptionalQuestsItem
{
    /// <summary>Id of the quest level that the player has chosen, id of the reward, and number of the quest from 1 to 7.</summary>
    public int questid, rewardid, group;
}

/// <summary>A season tier (a range of soldier levels, such as "bronze"), with the points that it spans and the player's progress in it.</summary>
public sealed class levelRange(string id, int first, int last)
{
    public readonly string id = id;

    /// <summary>The player's current soldier level, which depends on his season points.</summary>
    public int actLevel;

    /// <summary>
    /// Season points at which this range of soldier levels begins and ends. A soldier's level depends on the player's season points.
    /// </summary>
    public readonly int min = first, max = last;

    /// <summary>
    /// The player's progress through this range of soldier levels, in percent. It is negative or above 100 if his points are outside the range.
    /// </summary>
    public float percentage;

    /// <summary>
    /// The player's progress through this range of soldier levels, as a fraction. It is negative or above 1 if his points are outside the range.
    /// </summary>
    public float barpercent;
}
