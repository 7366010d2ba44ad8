namespace Vexillora.Client.Quests;

/// <summary>
/// Page of the advisor pop-up with the reward for reaching a new soldier level. At levels 10 and 14, several characters also congratulate the player.
/// </summary>
[AdvisorPage("soldier_normal_upgrade")]
public sealed class SoldierUpgradeContent : StepsContent
{
    /// <summary>Images of the characters who explain what is new at level 10, in the order in which they appear.</summary>
    static readonly string[] chars_lvl10 = ["ADVISOR_TALK", "ELF_WARN", "ADVISOR_TALK", "LIBRARIAN_TALK_1"];

    /// <summary>Images of the characters who congratulate the player on level 14, in the order in which they appear.</summary>
    static readonly string[] chars_lvl14 = ["ADVISOR_TALK", "MESSENGER_TALK_1", "ADVISOR_TALK", "ELF_WARN"];

    protected override IReadOnlyList<(string, int)> CardLabels => CombinedReward.CardLabels(Reward);

    protected override Action[] Steps
    {
        get
        {
            var level = int.TryParse(Reward["info"].Text.Split(',')[0], out var points) ? CoopUtil.GetSeasonLevel(points) : 0;
            string[] characters = level switch { SoldierLevels.FirstOfLeague => chars_lvl10, SoldierLevels.FirstOfLegends => chars_lvl14, _ => [] };
            return
            [
                () => ShowRewardCards("phase1", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward")),
                .. characters.Select((character, index) => (Action)(() => ShowStory(level, index + 1, character))),
            ];
        }
    }

    /// <summary>Shows a character who tells one of the things that are new at a soldier level.</summary>
    /// <param name="step">Number of the step, from 1.</param>
    /// <param name="character">Image of the character, such as "ADVISOR_TALK".</param>
    void ShowStory(int level, int step, string character) =>
        ShowStep($"lvl{level}_phase{step}", character, Lang.Get($"reward_lvlup_{level}_{step}"));

    public override void OnCloseClick()
    {
        CombinedReward.BroadcastCompletedQuests(Reward);
        base.OnCloseClick();
    }
}
