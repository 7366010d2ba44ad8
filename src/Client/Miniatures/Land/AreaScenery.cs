using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>Places hills and trees where an area has room for them. The area's id is the random seed, so that the area always looks the same.</summary>
sealed class AreaScenery
{
    static readonly Dictionary<string, SurfaceFinish> Paints = new()
    {
        ["trunk"] = SurfaceFinish.Read("#7a5233"),
        ["fir0"] = SurfaceFinish.Read("#41693b tint=.22 gloss=.02"), ["fir1"] = SurfaceFinish.Read("#4f7a3a tint=.22 gloss=.02"),
        ["leaf0"] = SurfaceFinish.Read("#668c42 tint=.22 gloss=.02"), ["leaf1"] = SurfaceFinish.Read("#7c9a45 tint=.22 gloss=.02"),
    };

    readonly AreaShape area;
    readonly DistanceFields map;
    readonly float pieceSize;

    /// <summary>The area's outline with the most points, usually that of its largest piece of land.</summary>
    readonly Vector2[] mainland;

    readonly Vector2 low, high;
    readonly Random random;

    /// <summary>Positions and sizes of hills and trees that were already placed.</summary>
    readonly List<(Vector2 At, float Size)> taken = [];

    /// <summary>
    /// Prepares the scenery of an area. "pieceSize" is the scale of the map's towns and castles, around which no trees and hills are placed.
    /// </summary>
    public AreaScenery(AreaShape area, DistanceFields map, float pieceSize)
    {
        this.area = area;
        this.map = map;
        this.pieceSize = pieceSize;
        mainland = area.Outlines.MaxBy(r => r.Length)!;
        low = mainland.Aggregate(Vector2.Min);
        high = mainland.Aggregate(Vector2.Max);
        random = new Random(area.Id * 31);
    }

    public void AddHills(Slab slab, bool mountains)
    {
        for (int tries = 0, hills = 0; tries < 160 && hills < 5; tries++)
        {
            var p = RandomPoint();
            var size = .16f + .16f * random.NextSingle();
            if (!IsFree(p, size * .8f)) continue;
            var sharp = mountains && area.Id % 3 != 1;
            slab.AddHill(p, size, size * (sharp ? 1.45f : .40f), sharp, random.NextSingle() * 6);
            taken.Add((p, size * .62f));
            hills++;
        }
    }

    public Mesh<SolidVertex> PlantWoods()
    {
        var trees = new MeshBuilder(Paints);
        for (int tries = 0, woods = 0; tries < 300 && woods < 3; tries++)
        {
            var middle = RandomPoint();
            if (!IsFree(middle, .1f)) continue;
            woods++;
            var firs = random.Next(2) == 0;
            for (var i = 0; i < 26; i++)
            {
                var p = middle + new Vector2(random.NextSingle() - .5f, random.NextSingle() - .5f) * new Vector2(.58f, .40f);
                var size = .17f + .08f * random.NextSingle();
                if (!IsFree(p, size * .38f)) continue;
                var shade = random.NextSingle() > .5f ? 1 : 0;
                trees.At(p.X, Slab.Height, p.Y, 0, () => BuildTree(trees, firs, shade), size);
                taken.Add((p, size * .38f));
            }
        }
        return trees.Build();
    }

    /// <summary>
    /// Builds a fir or a round tree, a little over 1 unit high and in one of two shades (0 or 1). It has few triangles, because it is seen from far
    /// away.
    /// </summary>
    static void BuildTree(MeshBuilder m, bool fir, int shade)
    {
        m.Loft(Outline.Circle(.11f, 5), m.Finish("trunk"), 0, (0, 0), (0, .45f));
        if (fir)
        {
            var needles = m.Finish($"fir{shade}");
            m.Loft(Outline.Circle(.42f, 7), needles, 0, (0, .20f), (-.30f, .80f));
            m.Loft(Outline.Circle(.30f, 7), needles, 0, (0, .65f), (-.30f, 1.3f));
        }
        else m.Loft(Outline.Circle(.42f, 8), m.Finish($"leaf{shade}"), 0, (-.06f, .42f), (0, .58f), (-.08f, .85f), (-.25f, 1.02f), (-.42f, 1.07f));
    }

    Vector2 RandomPoint() => low + (high - low) * new Vector2(random.NextSingle(), random.NextSingle());

    /// <summary>Whether a spot is clear of borders, lakes, the town and its label, hills and trees.</summary>
    bool IsFree(Vector2 p, float size)
    {
        var isOnLand = map.ToOutline(p) < 0 && map.ToBorder(p) > size + .10f && map.ToInnerLine(p) > size + .04f;
        if (!isOnLand || !IsInside(p)) return false;
        var town = area.Anchor;
        if (Vector2.Distance(p, town) <= .68f * pieceSize + size) return false;
        var isOnLabel = MathF.Abs(p.X - town.X) < .42f + size && p.Y > town.Y && p.Y < town.Y + .95f * pieceSize;
        return !isOnLabel && taken.TrueForAll(other => Vector2.Distance(other.At, p) > other.Size + size);
    }

    bool IsInside(Vector2 p) => TouchShape.Ground([mainland], 0).Hit(new(p.X, 1, p.Y), -Vector3.UnitY) is not null;
}
