using System.Numerics;

namespace Vexillora.Client.Places;

/// <summary>Animates a person who blows a horn: he breathes in, leans back and blows.</summary>
public sealed class Blowing : Component
{
    /// <summary>Seconds from one blow of the horn to the next.</summary>
    const double Seconds = 5.5;

    Quaternion rest;

    protected override void Created() => rest = ((Node3D)Node).Rotation;
    protected override void Shown() => World.Animating += Advance;
    protected override void Hidden() => World.Animating -= Advance;

    void Advance(float seconds)
    {
        var now = (float)(World.Time / Seconds % 1);
        var blows = Ease.InOutQuad.At(Math.Clamp(now / .14f, 0, 1)) - Ease.InOutQuad.At(Math.Clamp((now - .66f) / .2f, 0, 1));
        var person = (Node3D)Node;
        var tremor = .0025f * (float)Math.Sin(World.Time * 38);
        person.Rotation = rest * Quaternion.CreateFromAxisAngle(Vector3.UnitX, blows * (-.055f + tremor));
        person.Scale = new(1, 1 + .014f * blows, 1);
    }
}
