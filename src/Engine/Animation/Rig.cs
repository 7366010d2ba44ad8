using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Kinds of interpolation between two poses.</summary>
public enum Blend
{
    /// <summary>Interpolation between two keyframes. Feet that move along the ground are lifted, as in a step.</summary>
    Keys,

    /// <summary>Interpolation between two keyframes. Feet slide along the ground instead of being lifted.</summary>
    Gliding,

    /// <summary>Interpolation during the transition from one clip to another.</summary>
    Fade,
}

/// <summary>
/// Defines the handles of a kind of figure: vectors that animations change, such as the position of a hand. A pose has one vector for each handle.
/// </summary>
public abstract class Rig
{
    /// <summary>Names of the handles (vectors such as a hand's position), in the order in which a pose contains their values.</summary>
    public abstract IReadOnlyList<string> Handles { get; }

    /// <summary>Interpolates between two values of a handle, such as a hand's position. "handle" is its index in <see cref="Handles"/>.</summary>
    /// <param name="amount">Position between the two values, from 0 to 1.</param>
    public virtual Vector3 Mix(int handle, Vector3 a, Vector3 b, float amount, Blend blend) => Vector3.Lerp(a, b, amount);

    /// <summary>Adjusts the old pose before the transition to a new clip. Full turns are removed, for example, or the figure would spin back.</summary>
    public virtual void PrepareTransition(Vector3[] pose, Clip next)
    {
    }

    /// <summary>
    /// Returns the index of a handle (a vector that animations change, such as a hand's position) from its name; -1 if there is none.
    /// </summary>
    internal int Find(string name)
    {
        for (var i = 0; i < Handles.Count; i++)
            if (Handles[i].Equals(name, StringComparison.OrdinalIgnoreCase)) return i;
        return -1;
    }
}
