namespace Vexillora.Client.Adviser;

/// <summary>Base class of pages in the advisor pop-up that show the cards of a reward. OK collects them and closes the page.</summary>
public abstract class RewardCardsContent : StepsContent
{
    protected override Action[] Steps => [() =>
    {
        var cards = ShowStep("phase").GetAll<AllCardsLayout>().First();
        cards.Labels = CardLabels;
        TutorialV2.ShowCards(cards, Reward["description"].Text, OkButton, OnCloseClick);
    }];
}

/// <summary>Page of the advisor pop-up with a "legend bonus": a reward that players from level 14 on earn with season points.</summary>
[AdvisorPage("legendbonus")]
public sealed class LegendbonusContent : RewardCardsContent;

/// <summary>Page of the advisor pop-up with the reward for watching a video advertisement.</summary>
[AdvisorPage("video_ad")]
public sealed class VideoAdContent : StepsContent
{
    protected override Action[] Steps => [() => ShowRewardCards("phase2", "MERCHANT_TALK_1", Lang.Get("reward_scene_videoad_title"))];
}

/// <summary>Page of the advisor pop-up with what the player has bought from the merchant or received for a gift code.</summary>
[AdvisorPage("daily_offer")]
public sealed class DailyOfferContent : StepsContent
{
    /// <summary>Prefix of all product ids. The keys of the products' texts don't contain it.</summary>
    const string ProductPrefix = "vexillora.";

    protected override Action[] Steps => [() => ShowRewardCards("phase2", "MERCHANT_TALK_1", Words)];

    /// <summary>What the merchant says about the product that the player has received.</summary>
    static string Words
    {
        get
        {
            var words = Lang.Get("offer_reward_" + Reward["info"].Text.Replace(ProductPrefix, ""));
            return words.Contains("missing:") ? Lang.Get("offer_reward") : words;
        }
    }
}

/// <summary>Test page of the advisor pop-up, with a text, the cards of a reward, and another text. The reward's "info" contains the texts.</summary>
[AdvisorPage("tutorial_reward_test")]
public sealed class TutorialRewardTestContent : StepsContent
{
    protected override Action[] Steps =>
    [
        () => Append(ShowStep("phase1"), 0),
        () => ShowRewardCards("phase2", "MERCHANT_TALK_1", Lang.Get("reward_scene_default_title")),
        () => Append(ShowStep("phase3", "MERCHANT_TALK_2", "Oooolyan ügyes vaaaaagy!"), 2),
    ];

    /// <summary>Appends one of the texts in the reward's "info", a comma-separated list, to the text in an element.</summary>
    /// <param name="phase">Element that contains the text.</param>
    /// <param name="field">Index of the text to append, from 0.</param>
    static void Append(Element phase, int field) => phase.Need<Text>("Text").Value += "\n" + Reward["info"].Text.Split(',').ElementAtOrDefault(field);
}
