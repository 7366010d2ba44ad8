using System.Numerics;

namespace Vexillora.Client.Places;

/// <summary>Moves a cloud slowly from side to side.</summary>
public sealed class Drifting : Component
{
    Vector3 from;

    /// <summary>Largest distance from the starting position, in metres.</summary>
    public float Distance { get; set; } = 3;

    /// <summary>Seconds for drifting to both sides once.</summary>
    public double Seconds { get; set; } = 150;

    protected override void Created() => from = ((Node3D)Node).Position;
    protected override void Shown() => World.Animating += Advance;
    protected override void Hidden() => World.Animating -= Advance;

    void Advance(float seconds) => ((Node3D)Node).Position = from + new Vector3(Distance * (float)Math.Sin(World.Time * Math.Tau / Seconds), 0, 0);
}
