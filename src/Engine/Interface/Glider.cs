namespace Vexillora.Engine;

/// <summary>Implemented by elements that move in every frame while they are visible, such as particles.</summary>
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
