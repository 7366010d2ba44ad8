using Vexillora.Client.Places;

namespace Vexillora.Client.Quests;

/// <summary>Announces on a banner that a quest group begins or has ended. A reward that arrives meanwhile waits.</summary>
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

    /// <summary>
    /// Unrolls the banner and shows the OK button once the 3D background has loaded. Then keeps the notice on the banner, because the camera always
    /// moves a little.
    /// </summary>
    protected override void Frame()
    {
        if (QuestsV2.instance?.background is not { Place: nameof(HeraldsWall), IsReady: true } place) return;
        if (banner is null)
        {
            banner = HeraldsWall.Hang(place);
            Node.Show("OkButton", true);
            GameClient.Interface.IgnoreInputBriefly();
            World.Tweens.Number(Node, 0, 1, 1.8, share => banner.Unrolled = share).With(Ease.InOutQuad).After(.3);
        }
        var sheet = banner.Sheet;
        (notice.X, notice.Y) = (MathF.Round(sheet.Left), MathF.Round(sheet.Top));
        (notice.Width, notice.Height) = (MathF.Round(sheet.Width), MathF.Round(sheet.Height));
    }

    /// <summary>Rolls up the banner to make room for what is shown in front of it.</summary>
    public void RollUp()
    {
        if (banner is { } cloth) World.Tweens.Number(Node, cloth.Unrolled, 0, .7, share => cloth.Unrolled = share);
    }

    public void SendReward()
    {
        Main.TakeReward(reward);
        Main.ChangeScene(Main.SceneAfterMatch);
    }

    /// <summary>Handles the OK button: shows the quests of an ended group first, then takes the reward and closes.</summary>
    void Next()
    {
        if (shown?.Get<QuestGroupClose>() is { phase: 1, HasQuests: true } closing)
        {
            RollUp();
            Node.Add(closing.GetBoard());
            closing.OnNextClick();
            Node.Need<Element>("OkButton").MoveToFront();
            GameClient.Interface.IgnoreInputBriefly(); // so that a double click doesn't take the board away at once
            return;
        }
        shown?.Get<QuestGroupStart>()?.OnCloseClick();
        SendReward();
    }
}

/// <summary>Notice that a quest group begins, or that an optional quest can be chosen.</summary>
public sealed class QuestGroupStart : Component, IQuestPage
{
    const string Starts = "QUEST-GROUP-START-";

    static readonly Dictionary<char, string> pictures = new()
    {
        ['0'] = "chests/general",
        ['1'] = "levels/bronze",
        ['2'] = "levels/silver",
        ['3'] = "levels/gold",
        ['4'] = "levels/league",
    };

    public void Draw()
    {
        Node.Need<Icon>("picture").IconName = pictures.GetValueOrDefault(Node.Name[^1], "chests/optional");
        for (var line = 1; line <= 4; line++) Node.SetText("text " + line, Lang.Get($"{Node.Name}_{line}"));
    }

    /// <summary>Lets the home screen open the quests next, so that the player sees the new ones. Only new players see their castle first.</summary>
    public void OnCloseClick()
    {
        if (Node.Name.StartsWith(Starts, StringComparison.Ordinal)) HomeSceneV2.needToOpenQuestHub = Node.Name != Starts + "1";
    }
}

/// <summary>Notice that a quest group has ended: first a text, then its quests as shields, which are taken down one by one.</summary>
public sealed class QuestGroupClose : Component, IQuestPage
{
    const int OptionalGroup = 5, Done = 2;

    /// <summary>Names of the chest icons. The index is the last digit of the reward's kind, such as 2 for "QUEST-GROUP-CLOSE-2".</summary>
    static readonly string[] chests = ["", "bronze", "silver", "gold", "league", "optional"];

    /// <summary>The quests of the group in their final state.</summary>
    [ResetOn(ResetEvent.Login)] public static QuestsData? questsData;

    Element phase1 = null!, phase2 = null!;

    public int phase = 1;

    public bool HasQuests => questsData is { items.Count: > 0 };

    /// <summary>Returns the board with the quests. The caller moves it out of the banner, because it needs the whole page.</summary>
    public Element GetBoard() => phase2;

    public void Draw()
    {
        var reward = Main.rewardData;
        questsData = JsonValue.TryParse(reward["data"].Text, out var data) ? JsonRecord.Read<QuestsData>(data) : null;
        phase2.SetActive(false);
        phase1.SetActive(true);
        phase1.Need<Icon>("picture").IconName = "chests/" + chests[Node.Name[^1] - '0'];
        phase1.SetText("text 1", Lang.Get(Node.Name.ToLowerInvariant() + "_p1"));
        var quests = reward["info"].Text.Split(',').Select(id => int.TryParse(id, out var number) ? GetQuestFromId(number) : null);
        groupQuests = [.. quests.OfType<QuestItem>()];
    }

    List<QuestItem> groupQuests = [];

    public static QuestItem? GetQuestFromId(int id) => questsData?.Find(id);

    public void OnNextClick()
    {
        phase++;
        phase1.SetActive(false);
        phase2.SetActive(true);
        phase2.Open();
        var isOwn = groupQuests.FirstOrDefault() is { group: OptionalGroup };
        HideSlots(isOwn);
        if (isOwn) DrawOptionalSlots(groupQuests);
        else DrawSlots();
    }

    void HideSlots(bool isOwn)
    {
        foreach (var slot in phase2.GetAll<QuestV2HubSlot>()) slot.Node.SetActive(slot.Node.Name.StartsWith("optional", StringComparison.Ordinal) == isOwn);
    }

    IEnumerable<QuestV2HubSlot> VisibleSlots => phase2.GetAll<QuestV2HubSlot>().Where(slot => slot.Node.ActiveSelf).ToArray();

    public void DrawSlots()
    {
        foreach (var (i, slot) in VisibleSlots.Index())
        {
            slot.RemoveButton();
            slot.Draw(questsData?.items.ElementAtOrDefault(i));
            AnimateResult(slot, i);
        }
    }

    public void DrawOptionalSlots(List<QuestItem> quests)
    {
        foreach (var (i, slot) in VisibleSlots.Index())
        {
            slot.RemoveButton();
            if (i < quests.Count) slot.Draw(quests[i]); else slot.DrawDragon();
            AnimateResult(slot, i);
        }
    }

    /// <summary>Lets a completed quest sparkle; any other drops and fades.</summary>
    void AnimateResult(QuestV2HubSlot slot, int place)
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
                shield.RotateTo(place % 2 == 0 ? 7 : -7, .4);
                shield.FadeTo(.3f, .4);
            }
        }));
    }
}
