namespace Vexillora.Client.Core;

/// <summary>
/// Hands over any reward whose own screen isn't there: one that can't be taken would come back at every visit of the home
/// screen, and keep all later ones waiting.
/// </summary>
public sealed class RewardPage : Component
{
    Text Words = null!;
    Element Cards = null!;
    AllCardsLayout allCardsLayout = null!;
    Button OkButton = null!;

    readonly JsonValue reward = Main.rewardData;

    /// <summary>The page in place of a screen that announces rewards; none when the screen was opened for something else.</summary>
    public static Element? MakeFor(string scene)
    {
        if (!Main.rewardData.Exists || !(scene == "RewardSceneV2" || scene == "QuestsV2" && QuestsV2.state == "QUEST_GROUP")) return null;
        var page = GameClient.Layouts.Make(nameof(RewardPage));
        page.Name = scene;
        return page;
    }

    protected override void Created()
    {
        if (reward["message"].Text is { Length: > 0 } message) Words.Value = message;
        var cards = RewardText.Cards(reward["description"].Text);
        Cards.SetActive(cards != "");
        allCardsLayout.Draw(cards, true, false);
    }

    void Take()
    {
        OkButton.Usable = false;
        ConnectionManager.SendReward(reward["id"].Int);
        if (Main.rewardData["id"].Int == reward["id"].Int) Main.rewardData = JsonValue.Missing;
        Main.ChangeScene(RewardSceneV2.landingScene);
    }
}
