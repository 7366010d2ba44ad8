using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Plays the clips of a rig on a node, fades from one to the next and tells their events once per loop.</summary>
public sealed class Animator : Component
{
    Vector3[] from = [], pose = [];
    Clip? clip;
    float time, fade, fadeLength;
    Breath breath;

    public ClipBook Clips { get; set; } = null!;

    /// <summary>1 is normal; slower clips also tell their events later.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>What follows after a clip that leads on to "idle".</summary>
    public string IdleClip { get; set; } = "";

    /// <summary>The clip that plays now; empty before the first.</summary>
    public string Playing => clip?.Name ?? "";

    /// <summary>Seconds since the clip began.</summary>
    public float Time => time;

    public IReadOnlyList<Vector3> Pose => pose;

    /// <summary>An event of a clip, by its own time.</summary>
    public event Action<string>? Told;

    /// <summary>The pose was renewed, with the seconds since the last one.</summary>
    public event Action<float>? Posed;

    /// <summary>For lots, so that a test can know them.</summary>
    public Random Random { get; set; } = Random.Shared;

    /// <summary>Switches at once, or from a share of the clip's length on. A clip that plays already goes on from where it is.</summary>
    public void Play(string name, float share = 0)
    {
        if (clip?.Name == name && share == 0) return;
        Begin(Clips[name]);
        time = clip!.Length * share;
        fadeLength = 0;
    }

    /// <summary>Blends from the present pose over a share of the new clip's length.</summary>
    public void CrossFade(string name, float share = .1f)
    {
        var next = Clips[name];
        var first = clip is null;
        if (!first)
        {
            pose.CopyTo(from, 0);
            Clips.Rig.Leave(from, next);
        }
        Begin(next);
        fadeLength = first ? 0 : next.Length * share;
    }

    /// <summary>Moves on; a shown animator does so by itself before every picture.</summary>
    public void Advance(float seconds)
    {
        if (clip is null) return;
        var step = seconds * Speed;
        var was = time;
        time += step;
        fade += step;
        if (!Tell(clip, was)) return;
        if (!clip.Loops && clip.Next.Count > 0 && time >= clip.Length)
        {
            Read();
            var next = clip.Next[Random.Next(clip.Next.Count)];
            CrossFade(next == ClipBook.Idle && IdleClip != "" ? IdleClip : next);
        }
        Read();
        Posed?.Invoke(seconds);
    }

    protected override void Shown() => World.Gliding += Glide;
    protected override void Hidden() => World.Gliding -= Glide;

    void Glide(float seconds)
    {
        // The first pose of a clip is always taken: nobody rests in that of the one before.
        var onlyBreathes = clip is { Loops: true } && clip.Name == IdleClip && fade > fadeLength;
        if ((onlyBreathes ? breath.Take(World, seconds) : seconds) is > 0 and var due) Advance(due);
    }

    protected override void Copied()
    {
        (from, pose) = ([.. from], [.. pose]);
        (Told, Posed) = (null, null);
    }

    void Begin(Clip next)
    {
        if (pose.Length != next.Stance.Length) (from, pose) = (new Vector3[next.Stance.Length], new Vector3[next.Stance.Length]);
        (clip, time, fade) = (next, 0, 0);
    }

    void Read()
    {
        clip!.Read(time, pose);
        if (fade >= fadeLength) return;
        var t = fade / fadeLength;
        t = t * t * (3 - 2 * t);
        for (var h = 0; h < pose.Length; h++) pose[h] = Clips.Rig.Mix(h, from[h], pose[h], t, Blend.Fade);
    }

    /// <summary>Raises the events since a moment; false when a listener has started another clip.</summary>
    bool Tell(Clip now, float was)
    {
        foreach (var e in now.Events)
        {
            float loop = now.Length - now.LoopFrom, at = e.Time;
            if (now.Loops && at >= now.LoopFrom && was >= at) at += (MathF.Floor((was - at) / loop) + 1) * loop;
            if (at <= was || at > time) continue;
            Told?.Invoke(e.Id);
            if (clip != now || time < was) return false;
        }
        return true;
    }
}
