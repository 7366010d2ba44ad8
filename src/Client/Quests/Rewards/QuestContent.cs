namespace Vexillora.Client.Quests;

/// <summary>A finished quest: what was asked, then what it brings. The yard hears of it.</summary>
[AdviserPage("quest")]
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
[AdviserPage("quest_wolforder")]
public sealed class QuestWolforderContent : StepsContent
{
    protected override Action[] Steps =>
    [
        () => Tell("phase1").Say("info", Lang.Get("reward_scene_q_wolf_msg")),
        () => Deal("phase2", "MESSENGER_TALK_1", Lang.Get("messenger_get_reward")),
    ];
}
