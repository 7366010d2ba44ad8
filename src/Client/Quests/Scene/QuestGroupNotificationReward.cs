using Vexillora.Client.Places;

namespace Vexillora.Client.Quests;

/// <summary>Page that shows news about quests on a banner, such as that a group of quests starts or has ended.</summary>
public sealed class QuestGroupNotificationReward : Component, IQuestPage
{
    const string ClosePrefix = "QUEST-GROUP-CLOSE-";

    Element notice = null!;
    LongBanner? banner;

    /// <summary>The notice that is visible.</summary>
    Element? shown;

    public JsonValue reward = JsonValue.Missing;

    public void Draw()
    {
        reward = Main.rewardData;
        var kind = reward["reward"].Text;
        shown?.Destroy();
        if (!QuestsV2Manager.questGroups.Contains(kind)) return;
        shown = notice.Add(GameClient.Layouts.Make(kind.StartsWith(ClosePrefix, StringComparison.Ordinal) ? nameof(QuestGroupClose) : nameof(QuestGroupStart)));
        shown.Name = kind;
        foreach (var page in shown.Components.OfType<IQuestPage>()) page.Draw();
        SoundManager.Play(SoundManager.instance.hornSound);
    }

    /// <summary>Unrolls the banner as soon as the 3D background has loaded, and keeps the text on the banner while the camera moves.</summary>
    protected override void Frame()
    {
        if (QuestsV2.instance?.background is not { Place: nameof(HeraldsWall), IsReady: true } place) return;
        if (banner is null)
        {
            banner = HeraldsWall.AddBanner(place);
            Node.Show("OkButton", true);
            GameClient.Interface.IgnoreInputBriefly();
            World.Tweens.Number(Node, 0, 1, 1.8, fraction => banner.Unrolled = fraction).With(Ease.InOutQuad).After(.3);
        }
        var sheet = banner.CoveredArea;
        notice.X = MathF.Round(sheet.Left);
        notice.Y = MathF.Round(sheet.Top);
        (notice.Width, notice.Height) = (MathF.Round(sheet.Width), MathF.Round(sheet.Height));
    }

    /// <summary>Rolls up the banner, to make room for the board with the quests.</summary>
    public void RollUp()
    {
        if (banner is { } current) World.Tweens.Number(Node, current.Unrolled, 0, .7, fraction => current.Unrolled = fraction);
    }

    /// <summary>Confirms to the server that the player has seen the notice, and closes the page.</summary>
    public void SendReward()
    {
        Main.TakeReward(reward);
        Main.ChangeScene(Main.SceneAfterMatch);
    }

    /// <summary>
    /// Handles the OK button, which closes the page. If the page reports that quests have ended, the first click shows their results instead.
    /// </summary>
    void Next()
    {
        if (shown?.Get<QuestGroupClose>() is { phase: 1, HasQuests: true } closing)
        {
            RollUp();
            Node.Add(closing.GetBoard());
            closing.OnNextClick();
            Node.Need<Element>("OkButton").MoveToFront();
            GameClient.Interface.IgnoreInputBriefly(); // so that a double click doesn't also close the page with the quests
            return;
        }
        shown?.Get<QuestGroupStart>()?.OnCloseClick();
        SendReward();
    }
}

/// <summary>Notice that a group of quests starts or is paused, or that the player can choose an optional quest.</summary>
public sealed class QuestGroupStart : Component, IQuestPage
{
    const string StartPrefix = "QUEST-GROUP-START-";

    /// <summary>Images for the groups of quests that can start, by the server's number for the group.</summary>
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

    /// <summary>
    /// Makes the home screen open the list of quests if some have just started or been paused. A new player's first quests don't open it.
    /// </summary>
    public void OnCloseClick()
    {
        if (Node.Name.StartsWith(StartPrefix, StringComparison.Ordinal)) HomeSceneV2.needToOpenQuestHub = Node.Name != StartPrefix + "1";
    }
}

/// <summary>
/// Notice that a group of quests has ended. After a text, it shows the quests on a board, where those that weren't completed fall down.
/// </summary>
public sealed class QuestGroupClose : Component, IQuestPage
{
    /// <summary>The server's number for the group of optional quests.</summary>
    const int OptionalGroup = 5;

    /// <summary>State of a completed quest.</summary>
    const int Done = 2;

    /// <summary>Treasure chest icon for each group of quests. The index is the server's number for the group, from 1.</summary>
    static readonly string[] chests = ["", "bronze", "silver", "gold", "league", "optional"];

    /// <summary>The quests of the group that has ended.</summary>
    [ResetOn(ResetEvent.Login)] public static QuestsData? questsData;

    /// <summary>The text about the group that has ended, and the board with its quests, which replaces the text after a click.</summary>
    Element phase1 = null!, phase2 = null!;

    /// <summary>1 while the text is visible, 2 while the board with the quests is visible.</summary>
    public int phase = 1;

    public bool HasQuests => questsData is { items.Count: > 0 };

    /// <summary>
    /// Returns the board that shows which quests of the group were completed. The caller moves it out of the banner, which is too small for it.
    /// </summary>
    public Element GetBoard() => phase2;

    /// <summary>Shows the text about the group of quests that has ended. The board with its quests follows when the player clicks OK.</summary>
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

    /// <summary>The quests that have ended.</summary>
    List<QuestItem> groupQuests = [];

    public static QuestItem? GetQuestFromId(int id) => questsData?.Find(id);

    /// <summary>Hides the text about the group of quests that has ended, and shows the board with these quests instead.</summary>
    public void OnNextClick()
    {
        phase++;
        phase1.SetActive(false);
        phase2.SetActive(true);
        phase2.Open();
        var isOptional = groupQuests.FirstOrDefault() is { group: OptionalGroup };
        HideSlots(isOptional);
        if (isOptional) DrawOptionalSlots(groupQuests);
        else DrawSlots();
    }

    /// <summary>Shows either the elements for optional quests or those for all other quests, and hides the rest.</summary>
    /// <param name="isOptional">Whether to show the elements for optional quests.</param>
    void HideSlots(bool isOptional)
    {
        foreach (var slot in phase2.GetAll<QuestV2HubSlot>())
            slot.Node.SetActive(slot.Node.Name.StartsWith("optional", StringComparison.Ordinal) == isOptional);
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

    /// <summary>
    /// Animates the result of a quest: sparks if it was completed, otherwise its shield drops and fades. "index" is the shield's number from 0; later
    /// shields start later.
    /// </summary>
    void AnimateResult(QuestV2HubSlot slot, int index)
    {
        if (slot.actItem is not { } quest) return;
        var shield = (Element)slot.Node;
        World.Tweens.Start(shield, new Sequence().Wait(1 + index * .35).Call(() =>
        {
            SoundManager.Play(SoundManager.instance.nailSound);
            if (quest.state == Done) Particles.Play(shield, "sparks");
            else
            {
                shield.MoveTo(0, 26, .4).With(Ease.InCubic);
                shield.RotateTo(index % 2 == 0 ? 7 : -7, .4);
                shield.FadeTo(.3f, .4);
            }
        }));
    }
}
