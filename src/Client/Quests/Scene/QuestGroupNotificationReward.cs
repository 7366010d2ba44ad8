using Vexillora.Client.Places;

namespace Vexillora.Client.Quests;

/// <summary>
/// The herald blows his horn, and a banner tells that a row of quests begins or is over. The notice stays with the reward that
/// it was opened for; a newer one waits.
/// </summary>
public sealed class QuestGroupNotificationReward : Component, IQuestPage
{
    const string Closes = "QUEST-GROUP-CLOSE-";

    Element notice = null!;
    LongBanner? banner;
    Element? shown;

    public JsonValue reward = JsonValue.Missing;

    public void Draw()
    {
        reward = Main.rewardData;
        var word = reward["reward"].Text;
        shown?.Destroy();
        if (!QuestsV2Manager.questGroups.Contains(word)) return;
        shown = notice.Add(GameClient.Layouts.Make(word.StartsWith(Closes, StringComparison.Ordinal) ? nameof(QuestGroupClose) : nameof(QuestGroupStart)));
        shown.Name = word;
        foreach (var page in shown.Components.OfType<IQuestPage>()) page.Draw();
        SoundManager.Play(SoundManager.instance.hornSound);
    }

    /// <summary>What stands on the banner comes down with it, once there is a wall for it; before that there is nothing to say OK to.</summary>
    protected override void Frame()
    {
        if (QuestsV2.instance?.background is not { Place: nameof(HeraldsWall), IsReady: true } place) return;
        if (banner is null)
        {
            banner = HeraldsWall.Hang(place);
            Node.Show("OkButton", true);
            GameClient.Interface.LetRead();
            World.Tweens.Number(Node, 0, 1, 1.8, share => banner.Unrolled = share).With(Ease.InOutQuad).After(.3);
        }
        var sheet = banner.Sheet;
        (notice.X, notice.Y) = (MathF.Round(sheet.Left), MathF.Round(sheet.Top));
        (notice.Width, notice.Height) = (MathF.Round(sheet.Width), MathF.Round(sheet.Height));
    }

    /// <summary>The banner makes room for what is shown in front of it.</summary>
    public void RollUp()
    {
        if (banner is { } cloth) World.Tweens.Number(Node, cloth.Unrolled, 0, .7, share => cloth.Unrolled = share);
    }

    public void SendReward()
    {
        Main.TakeReward(reward);
        Main.ChangeScene(Main.LandingScene);
    }

    /// <summary>The one button: goes on while there is more to see.</summary>
    void Next()
    {
        if (shown?.Get<QuestGroupClose>() is { phase: 1, HasQuests: true } closing)
        {
            RollUp();
            Node.Add(closing.TakeBoard());
            closing.OnNextClick();
            Node.Need<Element>("OkButton").MoveToFront();
            GameClient.Interface.LetRead(); // a double click doesn't take the board away at once
            return;
        }
        shown?.Get<QuestGroupStart>()?.OnCloseClick();
        SendReward();
    }
}

/// <summary>Tells of a new row of quests, or that one's own can be chosen.</summary>
public sealed class QuestGroupStart : Component, IQuestPage
{
    const string Starts = "QUEST-GROUP-START-";

    static readonly Dictionary<char, string> pictures = new() { ['0'] = "chests/general", ['1'] = "levels/bronze", ['2'] = "levels/silver", ['3'] = "levels/gold", ['4'] = "levels/league" };

    public void Draw()
    {
        Node.Need<Icon>("picture").Picture = pictures.GetValueOrDefault(Node.Name[^1], "chests/optional");
        for (var line = 1; line <= 4; line++) Node.Say("text " + line, Lang.Get($"{Node.Name}_{line}"));
    }

    /// <summary>The new quests are shown at once; only who has just begun sees his castle first.</summary>
    public void OnCloseClick()
    {
        if (Node.Name.StartsWith(Starts, StringComparison.Ordinal)) HomeSceneV2.needToOpenQuestHub = Node.Name != Starts + "1";
    }
}

/// <summary>Tells that a row of quests is over: first in words, then with its shields, which are taken down one by one.</summary>
public sealed class QuestGroupClose : Component, IQuestPage
{
    const int OwnChoice = 5, Done = 2;

    /// <summary>By the last digit of the notice.</summary>
    static readonly string[] chests = ["", "bronze", "silver", "gold", "league", "optional"];

    /// <summary>The quests of the row, as they ended.</summary>
    [Belongs(Of.Login)] public static QuestsData? questsData;

    Element phase1 = null!, phase2 = null!;

    public int phase = 1;

    public bool HasQuests => questsData is { items.Count: > 0 };

    /// <summary>The board is as large as the page, not as the banner.</summary>
    public Element TakeBoard() => phase2;

    public void Draw()
    {
        var reward = Main.rewardData;
        questsData = JsonValue.TryParse(reward["data"].Text, out var data) ? JsonRecord.Read<QuestsData>(data) : null;
        phase2.SetActive(false);
        phase1.SetActive(true);
        phase1.Need<Icon>("picture").Picture = "chests/" + chests[Node.Name[^1] - '0'];
        phase1.Say("text 1", Lang.Get(Node.Name.ToLowerInvariant() + "_p1"));
        named = [.. reward["info"].Text.Split(',').Select(id => int.TryParse(id, out var number) ? GetQuestFromId(number) : null).OfType<QuestItem>()];
    }

    List<QuestItem> named = [];

    public static QuestItem? GetQuestFromId(int id) => questsData?.Find(id);

    public void OnNextClick()
    {
        phase++;
        phase1.SetActive(false);
        phase2.SetActive(true);
        phase2.Open();
        var isOwn = named.FirstOrDefault() is { group: OwnChoice };
        HideSlots(isOwn);
        if (isOwn) DrawOptionalSlots(named);
        else DrawSlots();
    }

    void HideSlots(bool isOwn)
    {
        foreach (var slot in phase2.GetAll<QuestV2HubSlot>()) slot.Node.SetActive(slot.Node.Name.StartsWith("optional", StringComparison.Ordinal) == isOwn);
    }

    IEnumerable<QuestV2HubSlot> Hanging => phase2.GetAll<QuestV2HubSlot>().Where(slot => slot.Node.ActiveSelf).ToArray();

    public void DrawSlots()
    {
        foreach (var (i, slot) in Hanging.Index())
        {
            slot.RemoveButton();
            slot.Draw(questsData?.items.ElementAtOrDefault(i));
            TakeDown(slot, i);
        }
    }

    public void DrawOptionalSlots(List<QuestItem> quests)
    {
        foreach (var (i, slot) in Hanging.Index())
        {
            slot.RemoveButton();
            if (i < quests.Count) slot.Draw(quests[i]); else slot.DrawDragon();
            TakeDown(slot, i);
        }
    }

    /// <summary>What was done shines, the rest leaves its nail.</summary>
    void TakeDown(QuestV2HubSlot slot, int place)
    {
        if (slot.actItem is not { } quest) return;
        var shield = (Element)slot.Node;
        World.Tweens.Start(shield, new Sequence().Wait(1 + place * .35).Call(() =>
        {
            SoundManager.Play(SoundManager.instance.nailSound);
            if (quest.state == Done) Particles.Play(shield, "sparks");
            else
            {
                shield.MoveTo(0, 26, .4).With(Ease.InCubic);
                shield.TurnTo(place % 2 == 0 ? 7 : -7, .4);
                shield.FadeTo(.3f, .4);
            }
        }));
    }
}
