namespace Vexillora.Client.Places.Yard;

/// <summary>
/// Shows one of nine images of a chest, from the emptiest (1) to the fullest (9). In layouts: <c>&lt;box is="Chest"&gt;</c> with the nine images.
/// </summary>
public sealed class Chest : Component
{
    Element[] chests = [];

    /// <summary>Number of the image that is shown, from 1 to 9; 0 until <see cref="Draw"/> is called.</summary>
    public int lvl { get; private set; }

    protected override void Created() => chests = [.. ((Element)Node).Elements];

    /// <summary>Shows how full the chest is, from 1 to 9. Smaller and larger numbers count as 1 and 9.</summary>
    public void Draw(int score)
    {
        lvl = Math.Clamp(score, 1, 9);
        foreach (var (place, chest) in chests.Index()) chest.SetActive(lvl == place + 1);
    }
}
