using System.Reflection;

namespace Vexillora.Client.Adviser;

/// <summary>Part of the advisor pop-up that creates its pages.</summary>
public sealed partial class TutorialV2
{
    /// <summary>Names of the layouts of all pages, by page id.</summary>
    public static readonly Dictionary<string, string> dynamicContents = AttributeRegistry.ToUniqueDictionary(
        from page in AttributeRegistry.TypesWith<AdvisorPageAttribute>() select (page.GetCustomAttribute<AdvisorPageAttribute>()!.Id, (MemberInfo)page, page.Name));

    const string Illustrations = "AdvisorIllustrations";

    /// <summary>The reward that the open page shows. It doesn't change when another reward arrives.</summary>
    public static JsonValue rewardData = JsonValue.Missing;

    /// <summary>Returns the name of the layout for a page id, or null if there is no such page.</summary>
    public static string? GetDynamicContent(string _key)
    {
        if (dynamicContents.TryGetValue(_key, out var page)) return page;
        Main.TraceLog($"GetDynamicContent: {_key} Not found!");
        return null;
    }

    /// <summary>Creates an illustration from AdvisorIllustrations.xml by its name, such as "castle". Returns null if there is none.</summary>
    public static Element? GetIllustrationReference(string _key)
    {
        var all = GameClient.Layouts.Get(Illustrations);
        if (_key != "" && all.HasTemplate(_key)) return all.Make(_key);
        Main.TraceLog($"GetIllustrationReference: {_key} Not found!");
        return null;
    }

    /// <summary>Confirms to the server that the player has seen the current reward, so that it can send the next one.</summary>
    public static void SendReward()
    {
        if (rewardData == null) return;
        ConnectionManager.SendReward(rewardData["id"].Int);
        if (Main.rewardData["id"].Int == rewardData["id"].Int) Main.rewardData = JsonValue.Missing; // a newer reward keeps waiting
        rewardData = JsonValue.Missing;
    }

    /// <summary>Shows the cards of a reward text such as "gold:2000,ruby:1". A click on the button then runs <c>_onComplete</c>.</summary>
    public static void ShowCards(AllCardsLayout _allCardsLayout, string _description, Button? _button, Action? _onComplete)
    {
        _allCardsLayout.Draw(RewardText.WithoutSummary(_description), true, false);
        _button?.OnClick(_onComplete ?? (() => { }));
    }

    /// <summary>Makes the cards fly away, then runs <c>_onComplete</c>.</summary>
    public static void HideCards(AllCardsLayout _allCardsLayout, Action? _onComplete)
    {
        _allCardsLayout.DrawSlideOutAnim();
        if (_onComplete is not null) RunAfter(_allCardsLayout.currentDescription.Split(',').Length * .1 + .5, _onComplete);
    }

    /// <summary>Runs an action after some seconds, unless the pop-up has been closed by then.</summary>
    public static void RunAfter(double seconds, Action step)
    {
        if (dynamicContent == null) return;
        World.Current.Tweens.Start(dynamicContent, new Sequence().Wait(seconds).Call(() =>
        {
            if (!closing) step();
        }));
    }

    /// <summary>
    /// Opens the pop-up when a match is in the phase "TUTORIAL", in which a new player gets advice, and closes it in all other phases.
    /// </summary>
    public static void DrawGameSateChange()
    {
        if (GameEngineV2Main.gameData is not { } game) return;
        if (game.phase != "TUTORIAL")
        {
            Hide(true);
            return;
        }
        Show(new TutorialV2DefaultData
        {
            id = "ingame",
            message = game.tut_msg,
            character = game.tut_chr,
            picId = game.tut_img,
            duration = game.duration,
        }, false);
    }
}
