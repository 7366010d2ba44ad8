namespace Vexillora.Client.Core;

/// <summary>Makes a button shrink a little while it is pressed.</summary>
public sealed class ButtonAnimation : Component
{
    /// <summary>The button's normal scale.</summary>
    public float os = 1;

    bool wasDown;

    protected override void FirstFrame() => os = ((Element)Node).ScaleX;

    protected override void Frame()
    {
        var down = ((Element)Node).Is("pressed");
        if (down == wasDown) return;
        wasDown = down;
        if (!down) Glide(os, Ease.InBack);
        else if (Node.Get<Button>() is { Enabled: true }) Glide(os * .9f, Ease.OutBack);
    }

    void Glide(float to, Ease ease)
    {
        var button = (Element)Node;
        World.Tweens.Number(button, button.ScaleX, to, .1, t => button.Scale = t).With(ease);
    }
}
