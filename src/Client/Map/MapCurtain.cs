namespace Vexillora.Client.Map;

/// <summary>Covers the match screen until the map is built and drawn, then fades out.</summary>
public sealed class MapCurtain : Component
{
    /// <summary>
    /// Number of frames to wait after the map is built, before asking whether the camera has finished drawing it. Earlier, the camera may not even
    /// have begun.
    /// </summary>
    const int FramesToWait = 3;

    bool isOpening;
    int framesSinceBuilt;

    protected override void Frame()
    {
        if (isOpening || MapArea.instance?.actMap is { MeshTask.IsCompleted: false }) return;
        if (++framesSinceBuilt < FramesToWait || Area3D.instance is { mapAreaCamera: { Active: true, IsStillDrawing: true } }) return;
        isOpening = true;
        var curtain = (Element)Node;
        World.Tweens.Number(Node, 1, 0, .35, t => curtain.Opacity = t).Then(() => curtain.SetActive(false));
    }
}
