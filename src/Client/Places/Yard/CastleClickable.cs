namespace Vexillora.Client.Places.Yard;

/// <summary>A press on the player's own castle leads to what can be built there.</summary>
public sealed class CastleClickable : Component
{
    static readonly string[] scenes = ["HomeScene", "StartSelectGameScene"];

    protected override void Created()
    {
        if (Node.Get<TouchZone>() is { } zone) zone.Tapped += Press;
    }

    void Press()
    {
        if (scenes.Contains(World.ActiveScene.Name) && Main.GetUIElementUnderPointer() is null) Main.ChangeScene("BarrackV2_castle");
    }
}
