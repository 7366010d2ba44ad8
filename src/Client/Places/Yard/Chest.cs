namespace Vexillora.Client.Places.Yard;

/// <summary>One of nine chests, the fuller the better the score. In layouts: <c>&lt;box is="Chest"&gt;</c> with a picture for each.</summary>
public sealed class Chest : Component
{
    Element[] chests = [];

    /// <summary>The one that is shown, from 1 on.</summary>
    public int lvl { get; private set; }

    protected override void Created() => chests = [.. ((Element)Node).Elements];

    public void Draw(int score)
    {
        lvl = Math.Clamp(score, 1, 9);
        foreach (var (place, chest) in chests.Index()) chest.SetActive(lvl == place + 1);
    }
}
