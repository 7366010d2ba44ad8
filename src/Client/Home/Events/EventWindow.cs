using Vexillora.Client.Places;

namespace Vexillora.Client.Home;

/// <summary>Window for a seasonal event, with a small 3D scene. When it is closed, it shrinks into the event's tile on the home screen.</summary>
public abstract class EventWindow : Component
{
    const float ShrinkSeconds = .3f;

    /// <summary>Seconds until the window is removed after a click on its close button.</summary>
    const double CloseSeconds = .4;

    /// <summary>Seconds until the window is removed after a click on any button except the close button.</summary>
    const double LeaveSeconds = 1;

    protected Element holder = null!, content = null!;
    PlaceWindow stage = null!;

    /// <summary>Name of the 3D scene in the window.</summary>
    protected abstract string PlaceName { get; }

    protected override void FirstFrame()
    {
        ((Element)Node).Need<Element>("Veil").FadeTo(1);
        holder.Open();
        Draw();
    }

    public virtual void Draw()
    {
        content.SetActive(true);
        stage.Show(PlaceName);
    }

    public void OnNoBtnClick()
    {
        Shrink(HomeSceneV2.instance?.SalesTile);
        After(CloseSeconds, () => HomeSceneV2.instance?.CheckReward());
    }

    /// <summary>Closes the window, then runs the action. All buttons are disabled immediately.</summary>
    protected void Leave(Action? then = null)
    {
        Shrink(null);
        After(LeaveSeconds, then);
    }

    /// <summary>Shrinks the window into the given element, or towards its own centre if null.</summary>
    void Shrink(Element? into)
    {
        foreach (var button in Node.GetAll<Button>()) button.Enabled = false;
        Node.Need<Element>("Veil").FadeTo(0, ShrinkSeconds);
        holder.ScaleTo(0, ShrinkSeconds);
        if (into is null) return;
        var (from, to) = (holder.FromPixels(holder.MiddleInPixels), holder.FromPixels(into.MiddleInPixels));
        holder.MoveTo(to.X - from.X, to.Y - from.Y, ShrinkSeconds);
    }

    /// <summary>Runs the action after some seconds, and removes the window.</summary>
    void After(double seconds, Action? then) => World.Tweens.Start(Node, new Sequence().Wait(seconds).Call(() =>
    {
        then?.Invoke();
        Node.Destroy();
    }));
}
