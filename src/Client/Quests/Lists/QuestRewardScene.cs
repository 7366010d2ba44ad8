using System.Globalization;

namespace Vexillora.Client.Quests;

/// <summary>Shows the gold and boosters of a reward, and collects them when the player clicks the button.</summary>
[DeveloperScreen]
public sealed class QuestRewardScene : Component
{
    /// <summary>Gold and the kinds of booster (cards for use in matches), as the server's message names them.</summary>
    static readonly string[] names = ["gold", "half", "answ", "aver", "rang", "build", "wings"];

    readonly JsonValue reward = Main.rewardData;
    Element images = null!;

    public bool collecting;

    static void Sample() => Main.rewardData = JsonValue.Parse("""{"id":0,"gold":2000,"boosters":{"half":1,"answ":2,"wings":1}}""");

    protected override void FirstFrame() => Draw();

    public void Draw()
    {
        var won = names
            .Select(name => (Name: name, Count: name == "gold" ? reward["gold"].Int : reward["boosters"][name].Int))
            .Where(slot => slot.Count > 0)
            .ToList();
        images.Fill("slot", won, (slot, what) =>
        {
            var isGold = what.Name == "gold";
            slot.Need<Icon>("picture").IconName = isGold ? "bag" : what.Name;
            slot.SetText("count", (isGold ? "" : "x") + what.Count.ToString(CultureInfo.InvariantCulture));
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
