using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Plays animation clips on a figure, cross-fades between them, and raises their events.</summary>
public sealed class Animator : Component
{
    Vector3[] from = [], pose = [];
    Clip? clip;
    float time, fade, fadeLength;
    IdleThrottle idleThrottle;

    public ClipBook Clips { get; set; } = null!;

    /// <summary>Playback speed, also for the events; 1 is normal.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>Name of the figure's idle clip. It follows clips that have "idle" in their list of next clips.</summary>
    public string IdleClip { get; set; } = "";

    /// <summary>Name of the current clip; empty before the first one.</summary>
    public string ClipName => clip?.Name ?? "";

    /// <summary>Seconds for which the current clip has played, including all repetitions.</summary>
    public float Time => time;

    /// <summary>The current pose: one vector for each handle of the <see cref="Rig"/>.</summary>
    public IReadOnlyList<Vector3> Pose => pose;

    /// <summary>Raised when the clip reaches one of its events, with the event's id.</summary>
    public event Action<string>? EventReached;

    /// <summary>Raised after the pose has changed, with the seconds since the last change.</summary>
    public event Action<float>? Posed;

    /// <summary>Random number generator that chooses among the possible next clips. Tests can replace it with a seeded one.</summary>
    public Random Random { get; set; } = Random.Shared;

    /// <summary>
    /// Switches to a clip at once, without a transition. A call without <paramref name="fraction"/> doesn't restart a clip that is already playing.
    /// </summary>
    /// <param name="fraction">Start position, as a fraction of the clip's length.</param>
    public void Play(string name, float fraction = 0)
    {
        if (clip?.Name == name && fraction == 0) return;
        Begin(Clips[name]);
        time = clip!.Length * fraction;
        fadeLength = 0;
    }

    /// <summary>Switches to a clip with a gradual transition from the current pose.</summary>
    /// <param name="fraction">Duration of the transition, as a fraction of the new clip's length.</param>
    public void CrossFade(string name, float fraction = .1f)
    {
        var next = Clips[name];
        var first = clip is null;
        if (!first)
        {
            pose.CopyTo(from, 0);
            Clips.Rig.PrepareTransition(from, next);
        }
        Begin(next);
        fadeLength = first ? 0 : next.Length * fraction;
    }

    /// <summary>Advances the animation by some seconds. This happens automatically before each drawn frame while the animator is shown.</summary>
    public void Advance(float seconds)
    {
        if (clip is null) return;
        var step = seconds * Speed;
        var was = time;
        time += step;
        fade += step;
        if (!RaiseEvents(clip, was)) return;
        if (!clip.Loops && clip.Next.Count > 0 && time >= clip.Length)
        {
            Read();
            var next = clip.Next[Random.Next(clip.Next.Count)];
            CrossFade(next == ClipBook.Idle && IdleClip != "" ? IdleClip : next);
        }
        Read();
        Posed?.Invoke(seconds);
    }

    protected override void Shown() => World.Animating += Glide;
    protected override void Hidden() => World.Animating -= Glide;

    void Glide(float seconds)
    {
        // Idle clips may pause at the lowest quality, but only after the transition from the clip before.
        var onlyBreathes = clip is { Loops: true } && clip.Name == IdleClip && fade > fadeLength;
        var due = onlyBreathes ? idleThrottle.Apply(World, seconds) : seconds;
        if (due > 0) Advance(due);
    }

    protected override void Copied()
    {
        (from, pose) = ([.. from], [.. pose]);
        (EventReached, Posed) = (null, null);
    }

    void Begin(Clip next)
    {
        if (pose.Length != next.Stance.Length)
        {
            from = new Vector3[next.Stance.Length];
            pose = new Vector3[next.Stance.Length];
        }
        clip = next;
        time = 0;
        fade = 0;
    }

    void Read()
    {
        clip!.Sample(time, pose);
        if (fade >= fadeLength) return;
        var t = fade / fadeLength;
        t = t * t * (3 - 2 * t);
        for (var h = 0; h < pose.Length; h++) pose[h] = Clips.Rig.Mix(h, from[h], pose[h], t, Blend.Fade);
    }

    /// <summary>Raises the clip's events between an earlier time and the current one. Returns false if an event handler has started another clip.</summary>
    bool RaiseEvents(Clip now, float was)
    {
        foreach (var e in now.Events)
        {
            float loop = now.Length - now.LoopFrom, at = e.Time;
            if (now.Loops && at >= now.LoopFrom && was >= at) at += (MathF.Floor((was - at) / loop) + 1) * loop;
            if (at <= was || at > time) continue;
            EventReached?.Invoke(e.Id);
            if (clip != now || time < was) return false;
        }
        return true;
    }
}
