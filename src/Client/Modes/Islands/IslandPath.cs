using System.Numerics;

namespace Vexillora.Client.Modes.Islands;

/// <summary>The endless path of islands and bridges on which the soldier runs. Sections behind him are used again in front of him.</summary>
sealed class IslandPath : Node3D
{
    /// <summary>Distances at which the soldier stops before a broken bridge and before the harbour, in metres.</summary>
    const float GapDistance = .42f, HarbourDistance = 1.9f;

    /// <summary>Shortest distance in which the soldier can stop, in metres, and lowest speed at which he starts to slow down, in metres per second.</summary>
    const float Braking = 1.9f, LeastPace = 7;

    readonly PathSection[] sections = new PathSection[5];
    readonly IslandMeshes kit;
    int laid;
    float pace, wanted;
    (float From, float To, float Pace, float Time)? halt;
    (PathSection Stretch, int Piece)? gap;
    bool isInHarbour;

    public IslandPath(IslandMeshes shapes) : base("way")
    {
        kit = shapes;
        for (var i = 0; i < sections.Length; i++)
        {
            sections[i] = Add(new PathSection());
            sections[i].Rebuild(kit, laid++, i == 0 ? -12.6f : sections[i - 1].To);
        }
        Arrange();
    }

    /// <summary>Distance that the soldier has run, in metres.</summary>
    public float Travelled { get; private set; }

    /// <summary>Speed of the soldier in metres per second.</summary>
    public float Pace => pace;

    /// <summary>Distance that can be seen to the right of the soldier, in metres.</summary>
    public float Sight { get; set; } = 8;

    /// <summary>Sets the speed of the soldier. While he is stopping, a lower speed changes nothing, but a higher one lets him run on.</summary>
    public void SetSpeed(float metresASecond)
    {
        if (halt is not null && metresASecond > wanted + .1f) Leave();
        wanted = metresASecond;
    }

    /// <summary>
    /// Breaks the next bridge before which the soldier can stop, and stops him there. Returns the position of the broken piece, or null if he already
    /// stands.
    /// </summary>
    public Vector3? Break()
    {
        if (gap is not null) return null;
        var nearest = Travelled + Braking + GapDistance;
        var joints = sections.SelectMany(s => s.Joints.Select(j => (j.At, s, j.Piece)));
        var (at, section, piece) = joints.Where(j => j.At > nearest).MinBy(j => j.At);
        gap = (section, piece);
        section.Break(piece);
        HaltAt(at - GapDistance);
        return pace < 1 ? null : new Vector3(at - Travelled + IslandShapes.Plank / 2, 0, 0);
    }

    /// <summary>Adds the harbour in front of the soldier, where he stops. Returns false if the harbour is already there.</summary>
    public bool AddHarbour()
    {
        if (isInHarbour) return false;
        isInHarbour = true;
        var edge = Travelled + Sight;
        var last = Array.FindIndex(sections, s => s.To > edge);
        var from = sections[last].CutAt(edge);
        for (var i = last + 1; i < sections.Length; i++)
        {
            var isHarbour = i == last + 1;
            sections[i].Rebuild(kit, isHarbour ? null : laid++, from);
            from = sections[i].To;
        }
        HaltAt(sections[last + 1].From - HarbourDistance);
        return true;
    }

    void HaltAt(float place)
    {
        var speed = MathF.Max(pace, LeastPace);
        halt = (Travelled, place, speed, 0);
        if (pace < 1) halt = (place, place, speed, 1); // the soldier is already there if the screen has just been opened
    }

    void Leave()
    {
        if (gap is var (section, piece)) section.Mend(piece);
        halt = null;
        gap = null;
        isInHarbour = false;
    }

    /// <summary>Moves the path by the time since the last frame.</summary>
    public void Advance(float seconds)
    {
        if (halt is var (from, to, speed, time))
        {
            // he slows down evenly until he stands
            time += seconds;
            var before = Travelled;
            var share = to > from ? MathF.Min(time * speed / (2 * (to - from)), 1) : 1;
            Travelled = from + (to - from) * (1 - (1 - share) * (1 - share));
            pace = share < 1 && seconds > 0 ? (Travelled - before) / seconds : 0;
            halt = (from, to, speed, time);
        }
        else
        {
            pace += (wanted - pace) * MathF.Min(1, seconds * 24);
            if (wanted == 0 && pace < .02f) pace = 0;
            Travelled += pace * seconds;
        }
        Arrange();
    }

    void Arrange()
    {
        while (sections[0].To < Travelled - Sight - 2.5f)
        {
            var passed = sections[0];
            Array.Copy(sections, 1, sections, 0, sections.Length - 1);
            sections[^1] = passed;
            passed.Rebuild(kit, laid++, sections[^2].To);
        }
        foreach (var section in sections) section.Position = new(section.From - Travelled, 0, 0);
    }
}
