namespace Vexillora.Client.Home;

/// <summary>Cards with a word of thanks: OK takes them and closes.</summary>
public abstract class TakenCardsContent : StepsContent
{
    protected override Action[] Steps => [() =>
    {
        var phase = Tell("phase");
        TutorialV2.ShowCards(phase.GetAll<AllCardsLayout>().First(), Reward["description"].Text, OkButton, OnCloseClick);
    }];
}

/// <summary>A step on the legends' track.</summary>
public sealed class LegendbonusContent : TakenCardsContent;

/// <summary>The card of the day, and whatever else a messenger brings.</summary>
public sealed class CardRewardContent : TakenCardsContent;

/// <summary>Thanks for watching.</summary>
public sealed class VideoAdContent : StepsContent
{
    protected override Action[] Steps => [() => Deal("phase2", "MERCHANT_TALK_1", Lang.Get("reward_scene_videoad_title"))];
}

/// <summary>What was bought from the merchant, or opened with a code. His words depend on the goods.</summary>
public sealed class DailyOfferContent : StepsContent
{
    const string Application = "vexillora.";

    protected override Action[] Steps => [() => Deal("phase2", "MERCHANT_TALK_1", Words)];

    static string Words => Lang.Get("offer_reward_" + Reward["info"].Text.Replace(Application, "")) is var words && words.Contains("missing:") ? Lang.Get("offer_reward") : words;
}

/// <summary>A finished quest: what was asked, then what it brings. The yard hears of it.</summary>
public class QuestContent : StepsContent
{
    protected override Action[] Steps => [DrawPhase1, DrawPhase2];

    protected virtual void DrawPhase1()
    {
        var (info, quest) = (Reward["info"].Text, JsonValue.TryParse(Reward["data"].Text, out var data) ? data : JsonValue.Missing);
        var phase = Tell("phase1", "ADVISOR_TALK");
        var (title, words, icon) = info == "custom"
            ? (Text(quest["title"].Text), Text(quest["description"].Text), quest["icon"].Text)
            : (QuestsV2Manager.GetLang("quest_title_" + info, quest["target"].Int), QuestsV2Manager.GetLang("quest_info_" + info, quest["target"].Int), info);
        phase.Say("title", title);
        phase.Say("info", words);
        phase.Need<AllQuestV2Icons>("AllQuestV2Icons").Draw(icon, false);

        // A quest of its own brings its words along, or keys for them.
        static string Text(string key) => Lang.Get(key) is var text && text.Contains("missing") ? key : text;
    }

    void DrawPhase2() => Deal("phase2", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward"));

    public override void OnCloseClick()
    {
        if (Reward.Exists) Main.BroadcastToAll("OnQuestRewardReceived", Reward["icon"].Text is { Length: > 0 } icon ? icon : Reward["info"].Text);
        base.OnCloseClick();
    }
}

/// <summary>The quest of registering: a fox becomes a wolf.</summary>
public sealed class QuestWolforderContent : StepsContent
{
    protected override Action[] Steps =>
    [
        () => Tell("phase1").Say("info", Lang.Get("reward_scene_q_wolf_msg")),
        () => Deal("phase2", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward")),
    ];
}

/// <summary>For testers: a word, the cards, another word. What is told stands in the reward's info.</summary>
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
