using System.Numerics;

namespace Vexillora.Engine;

/// <summary>
/// Kinds of interpolation: between two keyframes, between two keyframes of a clip whose feet may slide, or between the poses of two clips.
/// </summary>
public enum Blend { Keys, Gliding, Fade }

/// <summary>
/// Defines the handles of a kind of figure: named vectors that animations change, such as the position of a hand. A pose has one vector for each
/// handle.
/// </summary>
public abstract class Rig
{
    public abstract IReadOnlyList<string> Handles { get; }

    /// <summary>Interpolates between two values of a handle.</summary>
    public virtual Vector3 Mix(int handle, Vector3 a, Vector3 b, float amount, Blend blend) => Vector3.Lerp(a, b, amount);

    /// <summary>Adjusts the old pose before the transition to a new clip. Full turns are removed, for example, or the figure would spin back.</summary>
    public virtual void PrepareTransition(Vector3[] pose, Clip next)
    {
    }

    internal int Find(string name)
    {
        for (var i = 0; i < Handles.Count; i++)
            if (Handles[i].Equals(name, StringComparison.OrdinalIgnoreCase)) return i;
        return -1;
    }
}
