using System.Numerics;

namespace Vexillora.Client.Modes.Islands;

/// <summary>The endless path of islands and bridges on which the soldier runs. Sections behind him are used again in front of him.</summary>
sealed class IslandPath : Node3D
{
    /// <summary>Distance at which the soldier stops before a broken bridge, in metres.</summary>
    const float GapDistance = .42f;
    /// <summary>Distance at which the soldier stops before the harbour, in metres.</summary>
    const float HarbourDistance = 1.9f;

    /// <summary>Shortest distance in which the soldier can stop, in metres.</summary>
    const float MinBrakingDistance = 1.9f;
    /// <summary>
    /// Minimum speed for braking, in metres per second. A slower soldier speeds up to it first, so that he soon reaches the place where he stops.
    /// </summary>
    const float MinBrakingSpeed = 7;

    readonly PathSection[] sections = new PathSection[5];
    readonly IslandMeshes meshes;
    int nextIslet;
    float currentSpeed, targetSpeed;

    /// <summary>
    /// How the soldier stops: start and end of the braking distance in metres, initial speed, and seconds since he began to slow down. Null while he
    /// runs on.
    /// </summary>
    (float From, float To, float Pace, float Time)? stop;

    (PathSection Stretch, int Piece)? brokenBridge;
    bool hasHarbour;

    public IslandPath(IslandMeshes shapes) : base("way")
    {
        meshes = shapes;
        for (var i = 0; i < sections.Length; i++)
        {
            sections[i] = Add(new PathSection());
            sections[i].Rebuild(meshes, nextIslet++, i == 0 ? -12.6f : sections[i - 1].To);
        }
        UpdateSections();
    }

    /// <summary>Distance that the soldier has run, in metres.</summary>
    public float Travelled { get; private set; }

    /// <summary>Speed of the soldier in metres per second.</summary>
    public float Speed => currentSpeed;

    /// <summary>Distance that can be seen to the right of the soldier, in metres.</summary>
    public float VisibleDistance { get; set; } = 8;

    /// <summary>Sets the speed of the soldier. While he is stopping, a lower speed changes nothing, but a higher one lets him run on.</summary>
    public void SetSpeed(float metresPerSecond)
    {
        if (stop is not null && metresPerSecond > targetSpeed + .1f) RunOn();
        targetSpeed = metresPerSecond;
    }

    /// <summary>
    /// Breaks a bridge in front of the soldier and lets him stop before the gap. Returns the position of the broken piece, or null if a bridge was
    /// already broken or the soldier wasn't running.
    /// </summary>
    public Vector3? Break()
    {
        if (brokenBridge is not null) return null;
        var nearest = Travelled + MinBrakingDistance + GapDistance;
        var joints = sections.SelectMany(s => s.PieceStarts.Select(j => (j.At, s, j.Piece)));
        var (at, section, piece) = joints.Where(j => j.At > nearest).MinBy(j => j.At);
        brokenBridge = (section, piece);
        section.Break(piece);
        StopAt(at - GapDistance);
        return currentSpeed < 1 ? null : new Vector3(at - Travelled + IslandShapes.PlankLength / 2, 0, 0);
    }

    /// <summary>Adds a harbour ahead of the running soldier, and stops him there. Returns false if the harbour is already there.</summary>
    public bool AddHarbour()
    {
        if (hasHarbour) return false;
        hasHarbour = true;
        var edge = Travelled + VisibleDistance;
        var last = Array.FindIndex(sections, s => s.To > edge);
        var from = sections[last].RemovePiecesBeyond(edge);
        for (var i = last + 1; i < sections.Length; i++)
        {
            var isHarbour = i == last + 1;
            sections[i].Rebuild(meshes, isHarbour ? null : nextIslet++, from);
            from = sections[i].To;
        }
        StopAt(sections[last + 1].From - HarbourDistance);
        return true;
    }

    /// <summary>Lets the soldier slow down, so that he stops when <see cref="Travelled"/> reaches "place" (in metres).</summary>
    void StopAt(float place)
    {
        var speed = MathF.Max(currentSpeed, MinBrakingSpeed);
        stop = (Travelled, place, speed, 0);
        if (currentSpeed < 1) stop = (place, place, speed, 1); // the soldier is already there if the screen has just been opened
    }

    /// <summary>Lets the soldier run on after a stop. If a bridge is broken in front of him, it is repaired.</summary>
    void RunOn()
    {
        if (brokenBridge is var (section, piece)) section.Repair(piece);
        stop = null;
        brokenBridge = null;
        hasHarbour = false;
    }

    /// <summary>Moves the islands and bridges past the soldier, who runs on the spot. "seconds" is the time since the last frame.</summary>
    public void Advance(float seconds)
    {
        if (stop is var (from, to, speed, time))
        {
            // the soldier slows down evenly until he stands
            time += seconds;
            var before = Travelled;
            var fraction = to > from ? MathF.Min(time * speed / (2 * (to - from)), 1) : 1;
            Travelled = from + (to - from) * (1 - (1 - fraction) * (1 - fraction));
            currentSpeed = fraction < 1 && seconds > 0 ? (Travelled - before) / seconds : 0;
            stop = (from, to, speed, time);
        }
        else
        {
            currentSpeed += (targetSpeed - currentSpeed) * MathF.Min(1, seconds * 24);
            if (targetSpeed == 0 && currentSpeed < .02f) currentSpeed = 0;
            Travelled += currentSpeed * seconds;
        }
        UpdateSections();
    }

    void UpdateSections()
    {
        while (sections[0].To < Travelled - VisibleDistance - 2.5f)
        {
            var passed = sections[0];
            Array.Copy(sections, 1, sections, 0, sections.Length - 1);
            sections[^1] = passed;
            passed.Rebuild(meshes, nextIslet++, sections[^2].To);
        }
        foreach (var section in sections) section.Position = new(section.From - Travelled, 0, 0);
    }
}
