using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Areas;

/// <summary>Meshes that all maps share, such as towns and banners, built only once. A town is one unit wide.</summary>
sealed class MapMeshes
{
    /// <summary>Height of the paving on which towns stand, in map units.</summary>
    public const float Floor = .062f;

    static readonly Task<MapMeshes> buildTask = AssetBuilder.GetOrCreate("map pieces", () => new MapMeshes(), urgent: true);

    readonly Mesh[] towns;

    MapMeshes()
    {
        Patterns.Ready.Wait(); // here in the background, because the first frame with a town needs these textures and would wait for them
        var builder = new TownBuilder(Assets3D.File("Buildings"));
        towns = [.. from value in new[] { 200, 300, 400 } from variant in Enumerable.Range(0, TownBuilder.Variants) select builder.Build(value, variant)];
        Plinth = builder.Build(m =>
        {
            m.Loft(Outline.Circle(.48f, 36), m.Finish("old-pavement"), 0, (.005f, 0), (-.005f, .05f), (-.035f, .052f));
            m.Loft(Outline.Circle(.445f, 36), m.Finish("pavement"), 0, (0, .05f), (-.005f, .058f), (-.445f, .058f));
            foreach (var (radius, finish) in new[] { (.36f, "old-pavement"), (.24f, "pavement"), (.12f, "old-pavement") })
                m.Loft(Outline.Circle(radius, 24), m.Finish(finish), 0, (0, .058f), (-.004f, Floor), (-.06f, Floor));
        });
        Rim = builder.Build(m => m.Loft(Outline.Circle(.50f, 36), m.Finish("owner-paint"), 0, (.012f, 0), (.002f, .056f), (-.055f, .06f)));
        Groove = builder.Build(m => BuildArc(m, "town-door", .55f, .645f, 0, 360, .006f));
        HalfRing = builder.Build(m => BuildArc(m, "gold", .565f, .63f, 90, 270, .016f));
        Cover = builder.Build(m => BuildArc(m, "town-door", .55f, .645f, 90, 270, .026f));
        Fort = builder.Build(m => m.At(.44f, 0, .05f, 0, () => Parts.All["fort"](m, new("fort"))));
        Banner = builder.Build(m => Details.BuildFlag(m, 1.05f, .34f, "timber-pole", forked: false));
    }

    /// <summary>Task that completes when all meshes are built.</summary>
    public static Task<MapMeshes> Ready => buildTask;

    public Mesh Plinth { get; }

    /// <summary>Edge of a town's base. It has the colour of the player who can take the land.</summary>
    public Mesh Rim { get; }
    public Mesh Banner { get; }

    /// <summary>Dark ring around a town, below the golden half ring that shows the remaining time.</summary>
    public Mesh Groove { get; }

    /// <summary>Golden half ring that turns around a town to show the remaining time.</summary>
    public Mesh HalfRing { get; }

    /// <summary>Dark half ring around a town. It covers more and more of a golden half ring, to show how time runs out.</summary>
    public Mesh Cover { get; }

    /// <summary>Tower of a fortress, which stands beside a town.</summary>
    public Mesh Fort { get; }

    /// <summary>Returns the town for an area with this value (200, 300 or 400) and number. Neighbouring numbers get different variants.</summary>
    public Mesh Town(int value, int area) => towns[(value / 100 - 2) * TownBuilder.Variants + area % TownBuilder.Variants];

    /// <summary>
    /// Builds part of a flat ring between two angles in degrees, where 0 points towards the player. "finish" is the name of its surface, "inner" and
    /// "outer" are its radii.
    /// </summary>
    static void BuildArc(MeshBuilder m, string finish, float inner, float outer, float from, float to, float height)
    {
        const int steps = 40;
        var f = m.Finish(finish);
        int before = 0;
        for (var i = 0; i <= steps; i++)
        {
            var (sin, cos) = MathF.SinCos(float.Lerp(from, to, i / (float)steps) * MathF.PI / 180);
            var first = m.Point(new(sin * inner, height, cos * inner), Vector3.UnitY, default, f);
            m.Point(new(sin * outer, height, cos * outer), Vector3.UnitY, default, f);
            if (i > 0) m.Quad(before, before + 1, first + 1, first);
            before = first;
        }
    }
}
