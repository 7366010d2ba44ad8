using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Plays animation clips on a figure, cross-fades between them, and raises their events.</summary>
public sealed class Animator : Component
{
    Vector3[] previousPose = [], pose = [];
    Clip? clip;

    /// <summary>In seconds: position within the current clip, time since that clip was started, and duration of the transition to it.</summary>
    float time, fadeTime, fadeLength;
    IdleThrottle idleThrottle;

    public ClipLibrary Clips { get; set; } = null!;

    /// <summary>Factor for the speed at which clips play; 1 is normal.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>
    /// Name of the clip that plays while the figure has nothing to do. Other clips refer to it as "idle" in their list of next clips.
    /// </summary>
    public string IdleClip { get; set; } = "";

    /// <summary>Name of the current clip; empty before the first one.</summary>
    public string ClipName => clip?.Name ?? "";

    /// <summary>Whether the current clip is played once, and then another one follows.</summary>
    public bool IsPlayingOnce => clip is { Loops: false, Next.Count: > 0 };

    /// <summary>Position in the current clip, in seconds. It exceeds the clip's length once the clip repeats.</summary>
    public float Time => time;

    /// <summary>The current pose: one vector for each handle (movable point) of the <see cref="Rig"/>.</summary>
    public IReadOnlyList<Vector3> Pose => pose;

    /// <summary>Raised when the clip reaches one of its events, with the event's id.</summary>
    public event Action<string>? EventReached;

    /// <summary>Raised after the pose has changed, with the seconds since the last change.</summary>
    public event Action<float>? PoseChanged;

    /// <summary>Random number generator that chooses among the possible next clips. Tests can replace it with a seeded one.</summary>
    public Random Random { get; set; } = Random.Shared;

    /// <summary>
    /// Switches to a clip at once, without a transition. A clip that is already playing continues, unless "fraction" is greater than 0.
    /// </summary>
    /// <param name="fraction">Start position, as a fraction of the clip's length.</param>
    public void Play(string name, float fraction = 0)
    {
        if (clip?.Name == name && fraction == 0) return;
        StartClip(Clips[name]);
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
            pose.CopyTo(previousPose, 0);
            Clips.Rig.PrepareTransition(previousPose, next);
        }
        StartClip(next);
        fadeLength = first ? 0 : next.Length * fraction;
    }

    /// <summary>Advances the animation by some seconds. This happens automatically while the animator is shown.</summary>
    public void Advance(float seconds)
    {
        if (clip is null) return;
        var step = seconds * Speed;
        var earlier = time;
        time += step;
        fadeTime += step;
        if (!RaiseEvents(clip, earlier)) return;
        if (!clip.Loops && clip.Next.Count > 0 && time >= clip.Length)
        {
            UpdatePose();
            var next = clip.Next[Random.Next(clip.Next.Count)];
            CrossFade(next == ClipLibrary.Idle && IdleClip != "" ? IdleClip : next);
        }
        UpdatePose();
        PoseChanged?.Invoke(seconds);
    }

    protected override void Shown() => World.Animating += AdvanceFrame;
    protected override void Hidden() => World.Animating -= AdvanceFrame;

    void AdvanceFrame(float seconds)
    {
        // Idle clips may pause at the lowest quality, but only after the transition from the clip before.
        var isIdling = clip is { Loops: true } && clip.Name == IdleClip && fadeTime > fadeLength;
        var due = isIdling ? idleThrottle.Apply(World, seconds) : seconds;
        if (due > 0) Advance(due);
    }

    protected override void Copied()
    {
        (previousPose, pose) = ([.. previousPose], [.. pose]);
        (EventReached, PoseChanged) = (null, null);
    }

    void StartClip(Clip next)
    {
        if (pose.Length != next.Stance.Length)
        {
            previousPose = new Vector3[next.Stance.Length];
            pose = new Vector3[next.Stance.Length];
        }
        clip = next;
        time = 0;
        fadeTime = 0;
    }

    void UpdatePose()
    {
        clip!.Sample(time, pose);
        if (fadeTime >= fadeLength) return;
        var t = fadeTime / fadeLength;
        t = t * t * (3 - 2 * t);
        for (var h = 0; h < pose.Length; h++) pose[h] = Clips.Rig.Mix(h, previousPose[h], pose[h], t, Blend.Fade);
    }

    /// <summary>
    /// Raises those events of a clip whose time lies between "earlier" and the current time. Returns false if an event handler has started another
    /// clip.
    /// </summary>
    bool RaiseEvents(Clip playing, float earlier)
    {
        foreach (var e in playing.Events)
        {
            float loop = playing.Length - playing.LoopFrom, at = e.Time;
            if (playing.Loops && at >= playing.LoopFrom && earlier >= at) at += (MathF.Floor((earlier - at) / loop) + 1) * loop;
            if (at <= earlier || at > time) continue;
            EventReached?.Invoke(e.Id);
            if (clip != playing || time < earlier) return false;
        }
        return true;
    }
}
