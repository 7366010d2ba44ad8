using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Areas;

/// <summary>The small things that stand on every map, shaped once. A town is one unit wide.</summary>
sealed class Pieces
{
    /// <summary>How high the paving is on which towns stand.</summary>
    public const float Floor = .062f;

    static readonly Task<Pieces> Shaped = Workshop.Order("map pieces", () => new Pieces(), urgent: true);

    readonly Mesh[] towns;

    Pieces()
    {
        Patterns.Ready.Wait(); // or the first picture would
        var book = new TownBook(Assets3D.File("Buildings"));
        towns = [.. from value in new[] { 200, 300, 400 } from variant in Enumerable.Range(0, TownBook.Variants) select book.Build(value, variant)];
        Plinth = book.Build(m =>
        {
            m.Loft(Outline.Circle(.48f, 36), m.Finish("old-pavement"), 0, (.005f, 0), (-.005f, .05f), (-.035f, .052f));
            m.Loft(Outline.Circle(.445f, 36), m.Finish("pavement"), 0, (0, .05f), (-.005f, .058f), (-.445f, .058f));
            foreach (var (radius, finish) in new[] { (.36f, "old-pavement"), (.24f, "pavement"), (.12f, "old-pavement") })
                m.Loft(Outline.Circle(radius, 24), m.Finish(finish), 0, (0, .058f), (-.004f, Floor), (-.06f, Floor));
        });
        Rim = book.Build(m => m.Loft(Outline.Circle(.50f, 36), m.Finish("owner-paint"), 0, (.012f, 0), (.002f, .056f), (-.055f, .06f)));
        Groove = book.Build(m => Arc(m, "town-door", .55f, .645f, 0, 360, .006f));
        HalfRing = book.Build(m => Arc(m, "gold", .565f, .63f, 90, 270, .016f));
        Cover = book.Build(m => Arc(m, "town-door", .55f, .645f, 90, 270, .026f));
        Fort = book.Build(m => m.At(.44f, 0, .05f, 0, () => Parts.All["fort"](m, new("fort"))));
        Banner = book.Build(m => Details.Flag(m, 1.05f, .34f, "timber-pole", forked: false));
    }

    /// <summary>All of them, when they are finished.</summary>
    public static Task<Pieces> Ready => Shaped;

    public Mesh Plinth { get; }

    /// <summary>The edge of the plinth in the colour of whoever may have the land.</summary>
    public Mesh Rim { get; }
    public Mesh Banner { get; }

    /// <summary>The dial around a town: what it lies in, half a ring that turns, and what hides it behind the town.</summary>
    public Mesh Groove { get; }
    public Mesh HalfRing { get; }
    public Mesh Cover { get; }

    /// <summary>A tower beside a town.</summary>
    public Mesh Fort { get; }

    public Mesh Town(int value, int area) => towns[(value / 100 - 2) * TownBook.Variants + area % TownBook.Variants];

    /// <summary>Part of a flat ring; 0 degrees lies towards the player.</summary>
    static void Arc(Mason m, string finish, float inner, float outer, float from, float to, float height)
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
