using System.Numerics;

namespace Vexillora.Engine;

/// <summary>An event that a clip raises at a certain time (in seconds), for example when a sword hits.</summary>
public sealed record ClipEvent(float Time, string Id);

/// <summary>
/// An animation clip: keyframes for the figure's handles (vectors such as a hand's position). Handles without keyframes keep the initial pose.
/// </summary>
public sealed class Clip
{
    internal readonly record struct Key(float Time, Vector3 Value, Func<float, float> Ease);

    readonly Rig rig;
    readonly List<Key>?[] tracks;

    internal Clip(Rig rig, string name, Vector3[] stance)
    {
        this.rig = rig;
        Name = name;
        Stance = stance;
        tracks = new List<Key>?[stance.Length];
    }

    public string Name { get; }
    public float Length { get; internal init; }

    /// <summary>Start of the part that the clip repeats endlessly, in seconds; negative if the clip doesn't loop.</summary>
    public float LoopFrom { get; internal init; } = -1;
    public bool Loops => LoopFrom >= 0;

    /// <summary>Whether the figure's feet may slide over the ground, as when running on the spot. Otherwise they are lifted for each step.</summary>
    public bool AllowsFootSliding { get; internal init; }

    /// <summary>Names of the clips that can follow automatically; one is chosen at random.</summary>
    public IReadOnlyList<string> Next { get; internal init; } = [];

    public IReadOnlyList<ClipEvent> Events { get; internal init; } = [];

    /// <summary>Initial pose of the figure: one vector for each handle (movable point).</summary>
    public Vector3[] Stance { get; }

    public void Sample(float time, Vector3[] pose)
    {
        time = Loops && time > LoopFrom ? LoopFrom + (time - LoopFrom) % (Length - LoopFrom) : Math.Clamp(time, 0, Length);
        for (var h = 0; h < pose.Length; h++) pose[h] = tracks[h] is { } keys ? Sample(keys, h, time) : Stance[h];
    }

    Vector3 Sample(List<Key> keys, int handle, float time)
    {
        var next = 0;
        while (next < keys.Count && keys[next].Time <= time) next++;
        if (next == 0) return keys[0].Value;
        if (next == keys.Count) return keys[^1].Value;
        var (previous, following) = (keys[next - 1], keys[next]);
        var progress = (time - previous.Time) / (following.Time - previous.Time);
        return rig.Mix(handle, previous.Value, following.Value, following.Ease(progress), AllowsFootSliding ? Blend.Gliding : Blend.Keys);
    }

    /// <summary>Adds a keyframe for the handle (such as a hand's position) with this index, or replaces the keyframe at the same time.</summary>
    internal void Add(int handle, Key key)
    {
        var track = tracks[handle] ??= key.Time > 0 ? [key with { Time = 0, Value = Stance[handle] }] : [];
        track.RemoveAll(k => k.Time == key.Time);
        track.Add(key);
    }

    /// <summary>
    /// Adds a keyframe for each handle (such as a hand's position) that the clip has moved so far. Its value comes from "targetPose".
    /// </summary>
    internal void AddPoseKeys(Vector3[] targetPose, float time, Func<float, float> ease)
    {
        for (var h = 0; h < tracks.Length; h++) tracks[h]?.Add(new(time, targetPose[h], ease));
    }
}
