namespace Vexillora.Client.Places;

/// <summary>Animates the breathing of an animal: its model grows and shrinks a little, mostly in height.</summary>
public sealed class Breathing : Component
{
    /// <summary>Fraction by which the animal grows when it breathes in.</summary>
    public float Depth { get; init; } = .035f;

    /// <summary>Seconds for breathing in and out once.</summary>
    public double Seconds { get; init; } = 3.4;

    protected override void Shown() => World.Animating += Advance;
    protected override void Hidden() => World.Animating -= Advance;

    void Advance(float seconds)
    {
        var now = Depth * .5f * (1 + (float)Math.Sin(World.Time * Math.Tau / Seconds));
        ((Node3D)Node).Scale = new(1 + now * .3f, 1 + now, 1 + now * .3f);
    }
}
