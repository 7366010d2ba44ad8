namespace Vexillora.Client.Map;

/// <summary>Hangs before the table while the map is still being shaped, then opens.</summary>
public sealed class MapCurtain : Component
{
    bool opening;

    protected override void Frame()
    {
        if (opening || MapArea.instance?.actMap is { Shapes.IsCompleted: false }) return;
        opening = true;
        var curtain = (Element)Node;
        World.Tweens.Number(Node, 1, 0, .35, t => curtain.Opacity = t).Then(() => curtain.SetActive(false));
    }
}
