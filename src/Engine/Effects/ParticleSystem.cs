using System.Numerics;

namespace Vexillora.Engine;

/// <summary>Simulates the particles of some emitters, without drawing them.</summary>
/// <param name="path">Line along which particles appear, such as a sword's blade: returns the point for a position from 0 (start) to 1 (end).</param>
sealed class ParticleSystem(IReadOnlyList<Emitter> emitters, Random random, Func<float, Vector3> path)
{
    sealed class Source(Emitter of)
    {
        public readonly Emitter Emitter = of;
        public float Time;

        /// <summary>Number of particles that the source must still create. A fraction remains until it has grown to a whole particle.</summary>
        public float Due;
        public bool Done;
    }

    readonly Source[] sources = [.. emitters.Select(e => new Source(e))];
    float time;

    public List<Particle> Particles { get; } = [];

    /// <summary>Direction in the world that the emitters' z axis points to. Zero leaves their directions unchanged.</summary>
    public Vector3 Aim { get; set; }

    public float Size { get; set; } = 1;
    public Vector4 Tint { get; set; } = Vector4.One;

    public bool IsOver => Particles.Count == 0 && sources.All(s => s.Done);

    public void Advance(float seconds)
    {
        time += seconds;
        foreach (var source in sources) Advance(source, seconds);
        for (var i = Particles.Count - 1; i >= 0; i--)
        {
            var p = Particles[i];
            p.Age += seconds;
            if (p.Age >= p.Life)
            {
                Particles.RemoveAt(i);
                continue;
            }
            p.Move(seconds, time, path);
            Particles[i] = p;
        }
    }

    void Advance(Source source, float seconds)
    {
        var e = source.Emitter;
        source.Time += seconds;
        if (source.Done || source.Time < e.After) return;
        if (e.Count > 0)
        {
            for (var i = 0; i < e.Count; i++) Emit(e);
            source.Done = true;
            return;
        }
        for (source.Due += e.Rate * seconds; source.Due >= 1; source.Due--) Emit(e);
        source.Done = e.For > 0 && source.Time > e.After + e.For;
    }

    void Emit(Emitter e)
    {
        var aim = Vector3.Normalize(new(e.Aim[0], e.Aim[1], e.Aim[2]));
        if (Aim != Vector3.Zero)
        {
            var ahead = Vector3.Normalize(Aim);
            var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, ahead));
            aim = right * aim.X + Vector3.Cross(ahead, right) * aim.Y + ahead * aim.Z;
        }
        // random direction, evenly distributed within the cone
        var cos = 1 - random.NextSingle() * (1 - MathF.Cos(e.Spread * MathF.PI / 180));
        var sin = MathF.Sqrt(1 - cos * cos);
        var coneAngle = random.NextSingle() * MathF.Tau;
        var side = Vector3.Normalize(Vector3.Cross(aim, MathF.Abs(aim.Y) < .9f ? Vector3.UnitY : Vector3.UnitX));
        var direction = aim * cos + (side * MathF.Cos(coneAngle) + Vector3.Cross(aim, side) * MathF.Sin(coneAngle)) * sin;

        float pathPosition = e.Along ? .5f : RandomInRange(e.Share), angle = random.NextSingle() * MathF.Tau;
        var at = path(pathPosition);
        var offset = new Vector3(e.Area[0] * RandomSide(), e.Area[1] * RandomSide(), e.Area[2] * RandomSide()) + new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle)) * e.Round;
        var isRotated = e.Spin != 0 || e.Sprite is "puff" or "star";
        Particles.Add(new Particle
        {
            Emitter = e,
            PathPosition = pathPosition,
            LastPathPoint = at,
            Position = at + offset * Size + new Vector3(0, e.Flat ? .015f : 0, 0),
            Velocity = direction * RandomInRange(e.Speed) * Size,
            Life = RandomInRange(e.Life),
            Size = (e.Along || e.Flat ? 1 : .75f + .5f * random.NextSingle()) * Size,
            Rotation = isRotated ? random.NextSingle() * MathF.Tau : 0,
            Seed = random.NextSingle(),
            Tint = PickTint(e),
        });
    }

    Vector4 PickTint(Emitter e)
    {
        if (e.MixColours.Length > 0) return e.MixColours[random.Next(e.MixColours.Length)];
        return e.Colours.Length == 1 ? Tint : Vector4.One;
    }

    float RandomInRange(float[] range) => range[0] + (range[1] - range[0]) * random.NextSingle();
    /// <summary>Returns a random number from -1 to 1.</summary>
    float RandomSide() => random.NextSingle() * 2 - 1;
}
