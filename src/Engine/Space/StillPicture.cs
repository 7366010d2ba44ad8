using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Part of a picture, from -1 to 1.</summary>
readonly record struct Patch(Vector2 Low, Vector2 High)
{
    public static readonly Patch Whole = new(-Vector2.One, Vector2.One);

    public bool IsEmpty => Low.X >= High.X || Low.Y >= High.Y;
    public float Area => (High.X - Low.X) * (High.Y - Low.Y);
    public bool Meets(Patch p) => p.Low.X < High.X && p.High.X > Low.X && p.Low.Y < High.Y && p.High.Y > Low.Y;
    public Patch With(Patch p) => new(Vector2.Min(Low, p.Low), Vector2.Max(High, p.High));
    public Patch Visible => new(Vector2.Max(Low, -Vector2.One), Vector2.Min(High, Vector2.One));
}

/// <summary>
/// Remembers what a kept picture shows, and tells which patches of it must be drawn anew when something in it has changed.
/// </summary>
sealed class StillPicture
{
    readonly Dictionary<Model3D, (int Look, Patch Place)> shown = [];
    readonly HashSet<Model3D> gone = [];
    readonly List<Patch> patches = [];
    int surroundings;

    /// <summary>What differs from the last time.</summary>
    /// <param name="now">Changes with all that the whole picture depends on, such as the view and the light.</param>
    public IReadOnlyList<Patch> Changes(Shot shot, List<Model3D> things, int now)
    {
        patches.Clear();
        gone.Clear();
        gone.UnionWith(shown.Keys);
        var isNew = now != surroundings;
        surroundings = now;
        foreach (var thing in things)
        {
            gone.Remove(thing);
            var look = thing.Look;
            var known = shown.TryGetValue(thing, out var before);
            if (known && before.Look == look && !isNew) continue;
            if (known) Add(before.Place);
            shown[thing] = (look, shot.Place(thing));
            Add(shown[thing].Place);
        }
        foreach (var thing in gone)
        {
            Add(shown[thing].Place);
            shown.Remove(thing);
        }
        if (isNew || patches.Sum(p => p.Area) > Patch.Whole.Area * .7f)
        {
            patches.Clear();
            patches.Add(Patch.Whole);
        }
        return patches;
    }

    public IReadOnlyCollection<Model3D> Within(Patch patch, List<Model3D> things) => [.. things.Where(t => shown[t].Place.Meets(patch))];

    /// <summary>Patches never overlap: what is drawn twice costs twice.</summary>
    void Add(Patch patch)
    {
        patch = patch.Visible;
        if (patch.IsEmpty) return;
        while (patches.FindIndex(patch.Meets) is >= 0 and var other)
        {
            patch = patch.With(patches[other]);
            patches.RemoveAt(other);
        }
        patches.Add(patch);
    }
}
