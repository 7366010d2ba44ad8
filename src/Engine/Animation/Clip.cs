using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Something that a clip says at a moment of its own time, such as that a blow lands.</summary>
public sealed record ClipEvent(float Time, string Id);

/// <summary>One animation: for every handle that moves, a row of keys with easing; all other handles keep the stance.</summary>
public sealed class Clip
{
    internal readonly record struct Key(float Time, Vector3 Value, Func<float, float> Ease);

    readonly Rig rig;
    readonly List<Key>?[] tracks;

    internal Clip(Rig rig, string name, Vector3[] stance) => (this.rig, Name, Stance, tracks) = (rig, name, stance, new List<Key>?[stance.Length]);

    public string Name { get; }
    public float Length { get; internal init; }

    /// <summary>Where the clip goes on from its end; below 0 it stays there.</summary>
    public float LoopFrom { get; internal init; } = -1;
    public bool Loops => LoopFrom >= 0;

    /// <summary>Feet on the ground slide, as while running on the spot.</summary>
    public bool Glides { get; internal init; }

    /// <summary>What follows by itself; of several one is drawn by lot.</summary>
    public IReadOnlyList<string> Next { get; internal init; } = [];

    public IReadOnlyList<ClipEvent> Events { get; internal init; } = [];

    /// <summary>Where all handles start.</summary>
    public Vector3[] Stance { get; }

    public void Read(float time, Vector3[] pose)
    {
        time = Loops && time > LoopFrom ? LoopFrom + (time - LoopFrom) % (Length - LoopFrom) : Math.Clamp(time, 0, Length);
        for (var h = 0; h < pose.Length; h++) pose[h] = tracks[h] is { } keys ? Read(keys, h, time) : Stance[h];
    }

    Vector3 Read(List<Key> keys, int handle, float time)
    {
        var next = 0;
        while (next < keys.Count && keys[next].Time <= time) next++;
        if (next == 0) return keys[0].Value;
        if (next == keys.Count) return keys[^1].Value;
        var (a, b) = (keys[next - 1], keys[next]);
        return rig.Mix(handle, a.Value, b.Value, b.Ease((time - a.Time) / (b.Time - a.Time)), Glides ? Blend.Gliding : Blend.Keys);
    }

    internal void Add(int handle, Key key)
    {
        var track = tracks[handle] ??= key.Time > 0 ? [key with { Time = 0, Value = Stance[handle] }] : [];
        track.RemoveAll(k => k.Time == key.Time);
        track.Add(key);
    }

    /// <summary>Leads every handle that has moved so far back to a stance.</summary>
    internal void Return(Vector3[] stance, float time, Func<float, float> ease)
    {
        for (var h = 0; h < tracks.Length; h++) tracks[h]?.Add(new(time, stance[h], ease));
    }
}
