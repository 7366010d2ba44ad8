namespace Vexillora.Client.Quests;

/// <summary>
/// Page of the adviser pop-up with the cards for a new soldier level and the other rewards of the match. The first levels of the two highest season
/// tiers also tell a story.
/// </summary>
[AdviserPage("soldier_normal_upgrade")]
public sealed class SoldierUpgradeContent : StepsContent
{
    const int League = 10, Legends = 14;

    static readonly string[] chars_lvl10 = ["ADVISOR_TALK", "ELF_WARN", "ADVISOR_TALK", "LIBRARIAN_TALK_1"];
    static readonly string[] chars_lvl14 = ["ADVISOR_TALK", "MESSENGER_TALK_1", "ADVISOR_TALK", "ELF_WARN"];

    protected override IReadOnlyList<(string, int)> CardLabels => CombinedReward.CardLabels(Reward);

    protected override Action[] Steps
    {
        get
        {
            var level = int.TryParse(Reward["info"].Text.Split(',')[0], out var points) ? CoopUtil.GetSeasonLevel(points) : 0;
            string[] tellers = level switch { League => chars_lvl10, Legends => chars_lvl14, _ => [] };
            return
            [
                () => ShowRewardCards("phase1", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward")),
                .. tellers.Select((teller, index) => (Action)(() => ShowStep($"lvl{level}_phase{index + 1}", teller, Lang.Get($"reward_lvlup_{level}_{index + 1}")))),
            ];
        }
    }

    public override void OnCloseClick()
    {
        CombinedReward.BroadcastCompletedQuests(Reward);
        base.OnCloseClick();
    }
}
