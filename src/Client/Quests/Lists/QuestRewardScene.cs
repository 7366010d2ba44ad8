using System.Globalization;

namespace Vexillora.Client.Quests;

/// <summary>
/// Developer screen that shows the gold and boosters (cards for use in matches) of a reward. A click on the button collects them.
/// </summary>
[DeveloperScreen]
public sealed class QuestRewardScene : Component
{
    /// <summary>Possible contents of a reward.</summary>
    static readonly string[] names = ["gold", .. CardKinds.Boosters];

    readonly JsonValue reward = Main.rewardData;
    Element images = null!;

    /// <summary>Whether the player has already clicked the button that collects the reward.</summary>
    public bool collecting;

    /// <summary>Sets an example reward, which the screen shows when a developer opens it directly.</summary>
    static void Sample() => Main.rewardData = JsonValue.Parse("""{"id":0,"gold":2000,"boosters":{"half":1,"answ":2,"wings":1}}""");

    protected override void FirstFrame() => Draw();

    public void Draw()
    {
        var won = names
            .Select(name => (Name: name, Count: name == "gold" ? reward["gold"].Int : reward["boosters"][name].Int))
            .Where(slot => slot.Count > 0)
            .ToList();
        images.Fill("slot", won, (slot, prize) =>
        {
            var isGold = prize.Name == "gold";
            slot.Need<Icon>("picture").IconName = isGold ? "bag" : prize.Name;
            slot.SetText("count", (isGold ? "" : "x") + prize.Count.ToString(CultureInfo.InvariantCulture));
        });
        images.AppearInTurn();
    }

    void OnButton()
    {
        if (collecting) return;
        collecting = true;
        Main.TakeReward(reward);
        images.MoveTo(0, -420, .8).With(Ease.InBack);
        CallLater(nameof(Leave), 1);
    }

    void Leave() => Main.ChangeScene("HomeScene");
}
