using System.Reflection;

namespace Vexillora.Client.Adviser;

/// <summary>The pages, and what the advisor does for them.</summary>
public sealed partial class TutorialV2
{
    /// <summary>The layouts of the pages by their ids.</summary>
    public static readonly Dictionary<string, string> dynamicContents = Joining.Unique(
        from page in Joining.Marked<AdviserPageAttribute>() select (page.GetCustomAttribute<AdviserPageAttribute>()!.Id, (MemberInfo)page, page.Name));

    const string Illustrations = "AdvisorIllustrations";

    /// <summary>The reward that waited when the pop-up was opened: its page draws this one, whatever comes meanwhile.</summary>
    public static JsonValue rewardData = JsonValue.Missing;

    /// <summary>The layout of a page.</summary>
    public static string? GetDynamicContent(string _key)
    {
        if (dynamicContents.TryGetValue(_key, out var page)) return page;
        Main.TraceLog($"GetDynamicContent: {_key} Not found!");
        return null;
    }

    /// <summary>A new copy of an illustration.</summary>
    public static Element? GetIllustrationReference(string _key)
    {
        var all = GameClient.Layouts.Get(Illustrations);
        if (_key != "" && all.HasTemplate(_key)) return all.Make(_key);
        Main.TraceLog($"GetIllustrationReference: {_key} Not found!");
        return null;
    }

    /// <summary>Tells the server that the player has seen the reward of this page. One that came later still waits.</summary>
    public static void SendReward()
    {
        if (rewardData == null) return;
        ConnectionManager.SendReward(rewardData["id"].Int);
        if (Main.rewardData["id"].Int == rewardData["id"].Int) Main.rewardData = JsonValue.Missing;
        rewardData = JsonValue.Missing;
    }

    /// <summary>Deals the cards of a reward's description; the button then does what comes next.</summary>
    public static void ShowCards(AllCardsLayout _allCardsLayout, string _description, Button? _button, Action? _onComplete)
    {
        _allCardsLayout.Draw(RewardText.Cards(_description), true, false);
        _button?.OnClick(_onComplete ?? (() => { }));
    }

    /// <summary>Takes the cards away, then goes on.</summary>
    public static void HideCards(AllCardsLayout _allCardsLayout, Action? _onComplete)
    {
        _allCardsLayout.DrawSlideOutAnim();
        if (_onComplete is not null) Later(_allCardsLayout.currentDescription.Split(',').Length * .1 + .5, _onComplete);
    }

    /// <summary>A step that a page takes after a while, unless it is gone or going by then.</summary>
    public static void Later(double seconds, Action step)
    {
        if (dynamicContent == null) return;
        World.Current.Tweens.Start(dynamicContent, new Sequence().Wait(seconds).Call(() =>
        {
            if (!closing) step();
        }));
    }

    /// <summary>Follows the match: in the phase "TUTORIAL" he speaks, in all others he is silent.</summary>
    public static void DrawGameSateChange()
    {
        if (GameEngineV2Main.gameData is not { } game) return;
        if (game.phase == "TUTORIAL") Show(new TutorialV2DefaultData { id = "ingame", message = game.tut_msg, character = game.tut_chr, picId = game.tut_img, duration = game.duration }, false);
        else Hide(true);
    }
}
