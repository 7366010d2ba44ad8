using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Between what a value travels: keys of a clip, keys of one whose feet slide, or two clips.</summary>
public enum Blend { Keys, Gliding, Fade }

/// <summary>
/// What an animator moves: a row of short vectors with names. A pose is one value for each; blending two poses is blending
/// the vectors.
/// </summary>
public abstract class Rig
{
    public abstract IReadOnlyList<string> Handles { get; }

    /// <summary>The way from one value of a handle to the next.</summary>
    public virtual Vector3 Mix(int handle, Vector3 a, Vector3 b, float amount, Blend blend) => Vector3.Lerp(a, b, amount);

    /// <summary>Prepares an old pose for fading into a clip, such as taking off whole turns that must not unwind.</summary>
    public virtual void Leave(Vector3[] pose, Clip next)
    {
    }

    internal int Find(string name)
    {
        for (var i = 0; i < Handles.Count; i++)
            if (Handles[i].Equals(name, StringComparison.OrdinalIgnoreCase)) return i;
        return -1;
    }
}
