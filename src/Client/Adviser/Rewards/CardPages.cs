namespace Vexillora.Client.Adviser;

/// <summary>Cards with a word of thanks: OK takes them and closes.</summary>
public abstract class TakenCardsContent : StepsContent
{
    protected override Action[] Steps => [() =>
    {
        var cards = Tell("phase").GetAll<AllCardsLayout>().First();
        cards.Words = Reasons;
        TutorialV2.ShowCards(cards, Reward["description"].Text, OkButton, OnCloseClick);
    }];
}

/// <summary>A step on the legends' track.</summary>
[AdviserPage("legendbonus")]
public sealed class LegendbonusContent : TakenCardsContent;

/// <summary>Thanks for watching.</summary>
[AdviserPage("video_ad")]
public sealed class VideoAdContent : StepsContent
{
    protected override Action[] Steps => [() => Deal("phase2", "MERCHANT_TALK_1", Lang.Get("reward_scene_videoad_title"))];
}

/// <summary>What was bought from the merchant, or opened with a code. His words depend on the goods.</summary>
[AdviserPage("daily_offer")]
public sealed class DailyOfferContent : StepsContent
{
    const string Application = "vexillora.";

    protected override Action[] Steps => [() => Deal("phase2", "MERCHANT_TALK_1", Words)];

    static string Words => Lang.Get("offer_reward_" + Reward["info"].Text.Replace(Application, "")) is var words && words.Contains("missing:") ? Lang.Get("offer_reward") : words;
}

/// <summary>For testers: a word, the cards, another word. What is told stands in the reward's info.</summary>
[AdviserPage("tutorial_reward_test")]
public sealed class TutorialRewardTestContent : StepsContent
{
    protected override Action[] Steps =>
    [
        () => Append(Tell("phase1"), 0),
        () => Deal("phase2", "MERCHANT_TALK_1", Lang.Get("reward_scene_default_title")),
        () => Append(Tell("phase3", "MERCHANT_TALK_2", "Oooolyan ügyes vaaaaagy!"), 2),
    ];

    static void Append(Element phase, int field) => phase.Need<Text>("Text").Value += "\n" + Reward["info"].Text.Split(',').ElementAtOrDefault(field);
}
