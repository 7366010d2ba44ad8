using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

struct Particle
{
    public Emitter Emitter;
    public Vector3 Position, Velocity, LastPathPoint;

    /// <summary>
    /// Age and lifetime in seconds, size, rotation in radians, a random number from 0 to 1, and the position (0 to 1) on the line along which
    /// particles appear.
    /// </summary>
    public float Age, Life, Size, Rotation, Seed, PathPosition;
    public Vector4 Tint;

    /// <summary>Moves the particle for one frame.</summary>
    /// <param name="seconds">Duration of the frame.</param>
    /// <param name="time">Age of the whole effect in seconds, on which swaying depends.</param>
    /// <param name="path">Returns the point for a position (0 to 1) on the line along which particles appear.</param>
    public void Move(float seconds, float time, Func<float, Vector3> path)
    {
        var e = Emitter;
        Velocity += new Vector3(e.Wind[0], e.Wind[1] + e.Gravity, e.Wind[2]) * seconds;
        if (e.Sway > 0) Velocity += new Vector3(MathF.Sin(time * 2.1f + Seed * 40), 0, MathF.Cos(time * 1.7f + Seed * 60)) * e.Sway * seconds;
        Velocity *= MathF.Exp(-e.Drag * seconds);
        Position += Velocity * seconds;
        Rotation += e.Spin * (Seed - .5f) * 2 * MathF.Tau * seconds;
        if (e.Hold > 0 || e.Orbit != 0)
        {
            var pathPoint = path(PathPosition);
            Position += (pathPoint - LastPathPoint) * e.Hold;
            LastPathPoint = pathPoint;
            if (e.Orbit != 0) Position = pathPoint + Vector3.Transform(Position - pathPoint, Quaternion.CreateFromAxisAngle(Vector3.UnitY, e.Orbit * MathF.Tau * seconds));
        }
        if (Position.Y >= e.Floor) return;
        Position.Y = e.Floor;
        Velocity *= .2f;
        if (e.Flutter) Seed = 0; // marks paper that has landed and no longer turns over
    }

    /// <summary>Writes the particle's four vertices.</summary>
    /// <param name="path">
    /// Line along which particles appear, such as a sword's blade: returns the point for a position from 0 (start) to 1 (end).
    /// </param>
    public readonly void Draw(Span<ParticleVertex> corners, Func<float, Vector3> path)
    {
        var e = Emitter;
        var t = Age / Life;
        var colourPosition = t * (e.LifeColours.Length - 1);
        var colourIndex = Math.Min((int)colourPosition, e.LifeColours.Length - 1);
        var colour = Vector4.Lerp(e.LifeColours[colourIndex], e.LifeColours[Math.Min(colourIndex + 1, e.LifeColours.Length - 1)], colourPosition - colourIndex) * Tint;
        var half = (e.Size[0] + (e.Size[1] - e.Size[0]) * (1 - (1 - t) * (1 - t))) * Size / 2;

        // A particle is a square that faces the camera, a square on the ground, or a strip along a line in the world.
        var (x, y) = (new Vector2(half, 0), new Vector2(0, half));
        var line = Vector3.Zero;
        var speed = Velocity.Length();
        var isStretched = e.Stretch > 0 && speed > .01f;
        if (e.Along) line = (path(1) - path(0)) * .62f;
        else if (isStretched) line = Velocity / speed * (half + speed * e.Stretch);
        else
        {
            var (sin, cos) = MathF.SinCos(Rotation);
            (x, y) = (new Vector2(cos, sin) * half, new Vector2(-sin, cos) * half);
            if (e.Flutter)
            {
                var face = Seed == 0 ? .35f : MathF.Abs(MathF.Cos(Age * (5 + 9 * Seed) + Seed * 20));
                y *= .12f + .88f * face;
                colour *= new Vector4(new Vector3(.72f + .38f * face), 1);
            }
        }
        var side = e.Along || isStretched ? half : 0;
        for (var i = 0; i < 4; i++)
        {
            float u = i is 1 or 2 ? 1 : -1, v = i < 2 ? -1 : 1;
            var offset = x * u + y * v;
            var cameraOffset = e.Flat ? default : offset;
            if (side > 0) cameraOffset = new(side * u, 0);
            corners[i] = new ParticleVertex
            {
                Centre = Position + (e.Flat ? new Vector3(offset.X, 0, -offset.Y) : line * v),
                Strip = line,
                Offset = cameraOffset,
                TextureCoordinate = e.SpriteArea.Corner + e.SpriteArea.Size * new Vector2((u + 1) / 2, (1 - v) / 2),
                Colour = Packed(colour),
                Flags = Modelling.Packed.Four(e.Add, e.Lit ? 1 : 0, 0, 0),
            };
        }
        static uint Packed(Vector4 c) => Modelling.Packed.Four(c.X, c.Y, c.Z, c.W);
    }
}

[StructLayout(LayoutKind.Sequential)]
struct ParticleVertex : IVertex
{
    public Vector3 Centre, Strip; // centre of the particle; direction of a long strip, or zero for other particles
    public Vector2 Offset, TextureCoordinate; // the offset from the centre is in the camera's plane
    public uint Colour, Flags; // Flags contains two settings of the emitter: Add (adds light) and Lit (lit by the scene)

    public static IReadOnlyList<VertexAttribute> Attributes { get; } =
    [
        new(3, ComponentType.Float), new(3, ComponentType.Float), new(2, ComponentType.Float), new(2, ComponentType.Float),
        new(4, ComponentType.Byte, true), new(4, ComponentType.Byte, true),
    ];

    public readonly Vector3 Position => Centre;
}
