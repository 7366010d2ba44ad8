namespace Vexillora.Tour;

/// <summary>Every place there is to see, in the order of a first evening with the game. A new screen joins by one line.</summary>
public static class Stops
{
    public static readonly (string Name, Action<Guide> Visit)[] All =
    [
        ("WaitingScene", g => g.Photograph("WaitingScene", 1.5)),
        ("Gallery", g => { if (g.Open("Gallery")) g.Photograph("Gallery"); }),
    ];
}
