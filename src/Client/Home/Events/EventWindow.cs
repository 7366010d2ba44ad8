using Vexillora.Client.Places;

namespace Vexillora.Client.Home;

/// <summary>A feast shows itself on a small stage over the home screen. When it is closed, it shrinks back into its tile.</summary>
public abstract class EventWindow : Component
{
    const float ShrinkSeconds = .3f;

    /// <summary>How long after a press the window goes: when it is closed, and when it leads somewhere.</summary>
    const double CloseSeconds = .4, LeaveSeconds = 1;

    protected Element holder = null!, content = null!;
    PlaceWindow stage = null!;

    /// <summary>The place that stands on the stage.</summary>
    protected abstract string Stage { get; }

    protected override void FirstFrame()
    {
        ((Element)Node).Need<Element>("Veil").FadeTo(1);
        holder.Open();
        Draw();
    }

    public virtual void Draw()
    {
        content.SetActive(true);
        stage.Show(Stage);
    }

    public void OnNoBtnClick()
    {
        Shrink(HomeSceneV2.instance?.SalesTile);
        After(CloseSeconds, () => HomeSceneV2.instance?.CheckReward());
    }

    /// <summary>Goes away and does something else; a second press changes nothing any more.</summary>
    protected void Leave(Action? then = null)
    {
        Shrink(null);
        After(LeaveSeconds, then);
    }

    /// <summary>Into the tile that it came from, or where it stands.</summary>
    void Shrink(Element? into)
    {
        foreach (var button in Node.GetAll<Button>()) button.Usable = false;
        Node.Need<Element>("Veil").FadeTo(0, ShrinkSeconds);
        holder.ScaleTo(0, ShrinkSeconds);
        if (into is null) return;
        var (from, to) = (holder.FromWindow(holder.Middle), holder.FromWindow(into.Middle));
        holder.MoveTo(to.X - from.X, to.Y - from.Y, ShrinkSeconds);
    }

    void After(double seconds, Action? then) => World.Tweens.Start(Node, new Sequence().Wait(seconds).Call(() =>
    {
        then?.Invoke();
        Node.Destroy();
    }));
}
