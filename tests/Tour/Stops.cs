namespace Vexillora.Tour;

/// <summary>Every place there is to see. A new screen joins by one line.</summary>
public static class Stops
{
    public static readonly (string Name, Action<Guide> Visit)[] All =
    [
        ("Gallery", g => { if (g.Open("Gallery")) g.Photograph("Gallery"); }),
    ];
}
