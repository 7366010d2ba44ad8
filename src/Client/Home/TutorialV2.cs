namespace Vexillora.Client.Home;

/// <summary>What the advisor says, and how.</summary>
public sealed class TutorialV2DefaultData
{
    /// <summary>The page beside the message, see <see cref="TutorialV2.dynamicContents"/>.</summary>
    public string id = "ingame";

    /// <summary>The figure and its pose; a name in the layout.</summary>
    public string character = "default";

    public string message = "", picUrl = "", picId = "";

    /// <summary>Milliseconds.</summary>
    public float duration;

    /// <summary>For the page. "no" gives the player a button to close without an answer.</summary>
    public JsonValue extraData = JsonValue.Missing;
}

/// <summary>A page part that wants the extra data of whoever opened the pop-up, before its first frame.</summary>
public interface ContentExtraDataBase
{
    void InitFromJson(JsonValue json);
}

/// <summary>
/// Somebody steps forward and speaks to the player: a figure, a bubble with a message, and a page with what it is about.
/// One at a time; it belongs to the screen over which it was opened.
/// </summary>
public sealed class TutorialV2 : Component
{
    const string Figures = "Character", Bubble = "Message bubble", Closing = "TutorialV2.Closing";

    public static float fadeDuration = .3f, moveDuration = .2f, moveAmount = 50, wait = .15f;
    public static Ease moveEaseIn = Ease.InCirc, moveEaseOut = Ease.OutCirc;

    /// <summary>The layouts of the pages by their ids.</summary>
    public static readonly Dictionary<string, string> dynamicContents = new()
    {
        ["logout_lang_select"] = "LogoutLangSelectContent",
        ["wolforder_alert"] = "WolforderAlertContent",
    };

    public static TutorialV2? instance;

    /// <summary>What the open pop-up was opened with.</summary>
    public static TutorialV2DefaultData actData = new();

    /// <summary>The side on which the figure stands: "left" or "right".</summary>
    public static string layout = "left";

    static Element? popup, dynamicContent;

    protected override void Created() => instance = this;

    static Element Part(string name) => popup!.Need<Element>(name);

    public static void Show(TutorialV2DefaultData _data, bool _immediately)
    {
        Hide(true);
        Main.BroadcastToAll("ON_VXSOLDIER_ROTATE_DISABLE");
        actData = _data;
        popup = World.Current.ActiveScene.Root.Add(GameClient.Layouts.Make("AdvisorPopup"));
        foreach (var pose in Part(Figures).Elements) pose.SetActive(false);
        SetCharacter(_data.character, false);
        SetMessage(_data.message, false);
        if (!_immediately)
        {
            UniversalFader.FadeIn(Part("Bg"), fadeDuration);
            UniversalFader.FadeIn(Part(Figures), fadeDuration);
            Enter(Part(Bubble), -moveAmount, wait);
        }
        if (GetDynamicContent(_data.id) is { } page)
        {
            dynamicContent = Part("Content").Add(GameClient.Layouts.Make(page));
            PlacePage();
            if (!_immediately) Enter(dynamicContent, moveAmount, 2 * wait);
            foreach (var part in dynamicContent.Components.OfType<ContentExtraDataBase>().ToArray()) part.InitFromJson(_data.extraData);
        }
        else Main.TraceLog($"Vexillora.TutorialV2.Show: there is no page '{_data.id}'");
        Part("NoButton").Get<Button>()!.OnClick(instance!.OnNoClick);
        Part("NoButton").SetActive(_data.extraData["no"].Bool);
    }

    static void Enter(Element part, float from, float delay)
    {
        UniversalFader.FadeIn(part, fadeDuration, delay);
        part.ShiftY = from;
        part.MoveTo(0, 0, moveDuration).With(moveEaseIn).After(delay);
    }

    public static void Hide(bool _immediately)
    {
        Main.BroadcastToAll("ON_VXSOLDIER_ROTATE_ENABLE");
        if (popup == null) return;
        if (_immediately)
        {
            popup!.Destroy();
            return;
        }
        var closing = popup!;
        Leave(Part(Bubble), -moveAmount, 0);
        UniversalFader.FadeOut(Part(Figures), fadeDuration, wait, deactivateAfter: false);
        if (dynamicContent is { Destroyed: false } page) Leave(page, moveAmount, 2 * wait);
        UniversalFader.FadeOut(Part("Bg"), fadeDuration, 3 * wait, deactivateAfter: false, closing.Destroy);
    }

    static void Leave(Element part, float to, float delay)
    {
        UniversalFader.FadeOut(part, fadeDuration, delay, deactivateAfter: false);
        part.MoveTo(0, to, moveDuration).With(moveEaseOut).After(delay);
    }

    /// <summary>Another figure or pose steps forward; one that isn't there is played by the first.</summary>
    public static void SetCharacter(string _character, bool _fade)
    {
        if (popup == null) return;
        var poses = Part(Figures).Elements.ToList();
        var next = poses.Find(pose => pose.Name == _character);
        foreach (var pose in poses.Where(pose => pose != next))
        {
            if (_fade && pose.ActiveSelf) UniversalFader.FadeOut(pose, .3f);
            else pose.SetActive(false);
        }
        if (next is null) (next = poses.Find(pose => pose.Name == "default")!).SetActive(true);
        else if (_fade) UniversalFader.FadeIn(next, .3f);
        else next.SetActive(true);
        layout = next.X < 0 ? "left" : "right";
        PlacePage();
    }

    static void PlacePage()
    {
        if (dynamicContent is not { Destroyed: false } page) return;
        var anchor = Part("DynamicContent_" + layout);
        (page.At, page.X, page.Y, page.Width, page.Height) = (anchor.At, anchor.X, anchor.Y, anchor.Width, anchor.Height);
    }

    public static void SetMessage(string _msg, bool _fade)
    {
        if (popup == null) return;
        var text = Part(Bubble).Need<Text>("Message");
        text.Value = _msg;
        if (_fade) UniversalFader.FadeIn(text, .3f, .1f);
        Part("arrow_left").SetActive(layout == "left");
        Part("arrow_right").SetActive(layout == "right");
    }

    public static string? GetDynamicContent(string _key)
    {
        if (dynamicContents.TryGetValue(_key, out var page)) return page;
        Main.TraceLog($"GetDynamicContent: {_key} Not found!");
        return null;
    }

    public void OnNoClick() => Hide(true);
}
