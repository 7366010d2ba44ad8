namespace Vexillora.Engine;

/// <summary>For elements that move on by themselves before every picture while they are shown.</summary>
interface IGlides
{
    void Glide(float seconds);
}

sealed class Glider : Component
{
    protected override void Shown() => World.Gliding += Advance;
    protected override void Hidden() => World.Gliding -= Advance;
    void Advance(float seconds) => ((IGlides)Node).Glide(seconds);
}
