namespace Vexillora.Client.Core;

/// <summary>Default actions of a page's back and home buttons, which open the previous screen and the home screen.</summary>
public sealed class PageFrame : Component
{
    void HistoryBack() => Main.HistoryBack();
    void HistoryHome() => Main.HistoryHome();
}

/// <summary>Animates the opening of a window whenever it is shown.</summary>
public sealed class WindowFrame : Component
{
    const double VeilSeconds = .18;

    protected override void Shown()
    {
        var veil = Node.Need<Element>("Veil");
        World.Tweens.Number(veil, 0, 1, VeilSeconds, t => veil.Opacity = t).With(Ease.Linear);
        Node.Need<Element>("Window").Open();
    }
}

/// <summary>
/// Hourglass beside a screen's title, shown while the client waits for the server. It fades in after a delay, so that it doesn't flash up
/// for quick answers.
/// </summary>
public sealed class LoadingRibbon : Component
{
    const string Id = "RIBBON_LOADING";
    const double ShowDelay = .4, FadeSeconds = .6;

    protected override void Created()
    {
        var sand = ((Element)Node).Elements.First();
        World.Tweens.Number(sand, 0, 180, .7, t => sand.Rotation = t).With(Ease.InOutCubic).After(.3).Loop();
    }

    protected override void Shown()
    {
        var seal = (Element)Node;
        seal.Opacity = 0;
        seal.FadeTo(1, FadeSeconds).After(ShowDelay);
    }

    /// <summary>Shows or hides the hourglass of the topmost screen that has one.</summary>
    public static void Show(bool on = true)
    {
        var ribbons = World.Current.Scenes.Reverse().Select(scene => scene.Root.Find(Id));
        ribbons.FirstOrDefault(ribbon => ribbon is not null)?.SetActive(on);
    }

    public static void Hide() => Show(false);
}
