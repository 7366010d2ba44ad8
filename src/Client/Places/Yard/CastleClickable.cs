namespace Vexillora.Client.Places.Yard;

/// <summary>Opens the barracks page for buying castles when the player clicks the castle in his own yard.</summary>
public sealed class CastleClickable : Component
{
    /// <summary>Screens on which the castle reacts to clicks.</summary>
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
