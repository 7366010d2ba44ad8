namespace Vexillora.Engine;

/// <summary>Implemented by elements that move in every frame while they are visible, such as particles.</summary>
interface IAnimatedElement
{
    void AdvanceAnimation(float seconds);
}

/// <summary>Advances the animation of its element in every frame while the element is visible.</summary>
sealed class AnimationDriver : Component
{
    protected override void Shown() => World.Animating += Advance;
    protected override void Hidden() => World.Animating -= Advance;
    void Advance(float seconds) => ((IAnimatedElement)Node).AdvanceAnimation(seconds);
}
