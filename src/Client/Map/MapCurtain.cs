namespace Vexillora.Client.Map;

/// <summary>Hangs before the table while the map is still being shaped, then opens.</summary>
public sealed class MapCurtain : Component
{
    /// <summary>By then the first picture of the map has been begun, and its camera tells when it is finished.</summary>
    const int FirstPicture = 3;

    bool opening;
    int ready;

    protected override void Frame()
    {
        if (opening || MapArea.instance?.actMap is { Shapes.IsCompleted: false }) return;
        if (++ready < FirstPicture || Area3D.instance is { mapAreaCamera: { Active: true, IsComing: true } }) return;
        opening = true;
        var curtain = (Element)Node;
        World.Tweens.Number(Node, 1, 0, .35, t => curtain.Opacity = t).Then(() => curtain.SetActive(false));
    }
}
