/*
 * Shows a dragon made of one body and two wings, whose meshes are built once and shared by all
 * figures. The constructor adds the three models and a Flight component, which turns the wings and
 * moves the figure in each frame. Tint colours the three models together.
 */
using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Castles;

/// <summary>A small dragon that looks along -z and beats its wings.</summary>
sealed class DragonFigure : Node3D
{
    static readonly Dictionary<string, SurfaceFinish> Paints = new()
    {
        ["scales"] = SurfaceFinish.Read("#f2e6da tint=.85 gloss=.3"),
        ["belly"] = SurfaceFinish.Read("#e8c98a gloss=.2"),
        ["horn"] = SurfaceFinish.Read("#f4ecdc gloss=.4"),
        ["wing"] = SurfaceFinish.Read("#f2d6a8 tint=.45 gloss=.1"),
        ["eye"] = SurfaceFinish.Read("#ffcf3a glow=.9"),
    };

    static readonly Material Paint = Materials.Solid(.9f);

    /// <summary>
    /// Lazy is needed for the order of static fields: Spine is declared below and would still be
    /// null if the body were built right here. The first figure triggers the building.
    /// </summary>
    static readonly Lazy<(Mesh Body, Mesh Wing)> Shape = new(() => (Build(BuildBody), Build(BuildWing)));

    /// <summary>Points of the dragon's spine from the tip of the tail to the snout: position and radius.</summary>
    static readonly (float Y, float Z, float Thick)[] Spine =
    [
        (.05f, .50f, .002f),
        (.01f, .36f, .013f),
        (-.01f, .20f, .028f),
        (0, .06f, .050f),
        (.015f, -.09f, .058f),
        (.06f, -.19f, .034f),
        (.11f, -.25f, .026f),
        (.12f, -.31f, .034f),
        (.10f, -.39f, .015f),
    ];

    readonly Model3D body, left, right;

    public DragonFigure() : base("Figure")
    {
        body = Add(new Model3D("Body", Shape.Value.Body, Paint));
        (left, right) = (Wing(-1), Wing(1));
        Add<Flight>();

        // A scale of -1 along x mirrors the right wing's mesh for the left side. Flight reads both
        // wing fields, so they are set before it is added.
        Model3D Wing(int side) => Add(new Model3D("Wing", Shape.Value.Wing, Paint) { Position = new(side * .035f, .045f, -.06f), Scale = new(side, 1, 1) });
    }

    public Vector3 Tint
    {
        set
        {
            foreach (var part in (Model3D[])[body, left, right]) part.Uniforms.Set("tint", value);
        }
    }

    static Mesh Build(Action<MeshBuilder> build)
    {
        var builder = new MeshBuilder(Paints);
        build(builder);
        return builder.Build();
    }

    static void BuildBody(MeshBuilder m)
    {
        // Nine points give eight tapered pieces. Each starts with the radius at which the one
        // before ended, so the body has no steps.
        for (var i = 1; i < Spine.Length; i++)
        {
            var (a, b) = (Spine[i - 1], Spine[i]);
            m.Pole("scales", new(0, a.Y, a.Z), new(0, b.Y, b.Z), a.Thick, b.Thick, 9);
        }
        m.Ball("scales", new(0, .118f, -.305f), .036f, .9f, 8);
        m.Ball("belly", new(0, -.012f, -.05f), .052f, .9f, 8);
        // Seven spikes run from the tail towards the neck, with tips .03 further back than their
        // feet.
        for (var i = 0; i < 7; i++) m.Pole("horn", new(0, .035f + i * .004f, .24f - i * .07f), new(0, .085f, .27f - i * .07f), .010f, .001f, 4);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            m.Pole("horn", new(side * .018f, .145f, -.285f), new(side * .032f, .185f, -.20f), .009f, .001f, 5);
            m.Ball("eye", new(side * .026f, .130f, -.330f), .007f, 1, 5);
            m.Pole("scales", new(side * .035f, -.02f, .05f), new(side * .045f, -.085f, .10f), .018f, .008f, 6);
        }
    }

    /// <summary>Builds the right wing, attached at the origin; the left wing is its mirror image.</summary>
    static void BuildWing(MeshBuilder m)
    {
        Vector3 wrist = new(.20f, .05f, -.10f);
        // The order runs from the wing's tip back to the body, and the skin below depends on it.
        // Bones lead to points 0, 2 and 4; points 1 and 3 lie further in, which makes the edge
        // scalloped.
        Vector3[] rim = [new(.47f, 0, .02f), new(.36f, -.01f, .06f), new(.30f, .01f, .14f), new(.20f, 0, .11f), new(.13f, .01f, .17f), new(.02f, 0, .12f)];
        m.Pole("scales", default, wrist, .014f, .011f, 6);
        foreach (var tip in (Vector3[])[rim[0], rim[2], rim[4]]) m.Pole("scales", wrist, tip, .008f, .002f, 5);
        var skin = m.Finish("wing");
        Vector3[] edge = [wrist, .. rim, default];
        // The skin is a fan around the wrist, six triangles for each side. The two sheets lie .004
        // apart with opposite normals, so the wing is shaded from above and below.
        foreach (var up in (ReadOnlySpan<int>)[-1, 1])
            for (var i = 2; i < edge.Length; i++)
                m.Triangle(Point(edge[0], up), Point(edge[i - 1], up), Point(edge[i], up));

        int Point(Vector3 at, int up) => m.Point(at + new Vector3(0, up * .002f, 0), new(0, up, 0), default, skin);
    }

    sealed class Flight : Component
    {
        protected override void Frame()
        {
            var figure = (DragonFigure)Node;
            // The remainder is taken before the cast to float, which keeps the motion smooth when
            // the time grows large. The angle swings between -.43 and .67 radians, further up than
            // down.
            var beat = MathF.Sin((float)(World.Time * 7 % MathF.Tau)) * .55f + .12f;
            // The wings point in opposite directions, so they need opposite angles to rise
            // together.
            figure.left.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -beat);
            figure.right.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, beat);
            // The body sinks as the wings rise, by up to .034. This overwrites Position in each
            // frame, so place the dragon through a parent node.
            figure.Position = new(0, -beat * .05f, 0);
        }
    }
}
