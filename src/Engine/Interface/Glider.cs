namespace Vexillora.Engine;

/// <summary>Lets an element move on before every picture while it is shown.</summary>
sealed class Glider(Action<float> advance) : Component
{
    protected override void Shown() => World.Gliding += advance;
    protected override void Hidden() => World.Gliding -= advance;
}
