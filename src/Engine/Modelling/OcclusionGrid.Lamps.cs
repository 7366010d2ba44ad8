using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine.Modelling;

/// <summary>A fire or candle: its position, how far it shines in metres, and its brightness.</summary>
public readonly record struct Lamp(Vector3 At, float Reach, float Strength = 1);

public sealed partial class OcclusionGrid
{
    /// <summary>The strongest light that a vertex can store, as a multiple of a normal flame's strength.</summary>
    const float MaxLight = 4;

    /// <summary>Points of a flame, relative to its centre. Several points give soft shadows.</summary>
    static readonly Vector3[] FlamePoints = [default, new(.16f, .05f, 0), new(-.16f, .05f, 0), new(0, .16f, .12f), new(0, -.08f, -.12f)];

    /// <summary>
    /// Stores in the vertices of a mesh how much light of fires and candles reaches them. Vertices that <see cref="Bake"/> has found to be hidden are
    /// skipped.
    /// </summary>
    public void Light(Mesh<SolidVertex> mesh, Matrix4x4 transform, IReadOnlyCollection<Lamp> lamps)
    {
        var cell = size / new Vector3(width, height, width);
        var step = MathF.Max(cell.X, MathF.Max(cell.Y, cell.Z));
        Parallel.For(0, mesh.VertexCount, i =>
        {
            ref var v = ref mesh.Vertices[i];
            if (Packed.Part(v.Shade, 0) < .03f) return; // hidden within other objects
            Vector3 at = Vector3.Transform(v.At, transform), normal = Vector3.Normalize(Vector3.TransformNormal(v.Normal, transform));
            var light = 0f;
            foreach (var lamp in lamps)
            {
                var toLamp = lamp.At - at;
                var distance = toLamp.Length();
                var facing = Vector3.Dot(normal, toLamp) / MathF.Max(distance, .01f) * .8f + .2f;
                if (distance >= lamp.Reach || facing <= 0) continue;
                var falloff = 1 - distance * distance / (lamp.Reach * lamp.Reach);
                var arriving = lamp.Strength * facing * falloff * falloff / (.35f + distance * distance * 6 / (lamp.Reach * lamp.Reach));
                if (arriving > .004f) light += arriving * VisibleFraction(at + normal * step * 1.5f, lamp.At, step);
            }
            light /= 1 + light * .3f; // objects right beside a flame must not look white
            v.Shade = v.Shade & 0x00FFFFFF | Packed.Byte(MathF.Sqrt(light / MaxLight)) << 24;
        });
    }

    /// <summary>
    /// Fraction of a flame that is visible from a point. Obstacles within 30 cm of the flame are ignored, because they are its own candlestick.
    /// </summary>
    /// <param name="step">Distance in metres between the points on the way to the flame that are checked for obstacles.</param>
    float VisibleFraction(Vector3 from, Vector3 lamp, float step)
    {
        var visible = 0;
        foreach (var part in FlamePoints)
            if (IsVisible(from, lamp + part, step)) visible++;
        return visible / (float)FlamePoints.Length;
    }

    bool IsVisible(Vector3 from, Vector3 to, float step)
    {
        var line = to - from;
        var length = line.Length();
        var steps = (int)((length - .3f) / step);
        var start = ToCells(from);
        var stride = ToCells(from + line / length * step) - start;
        for (var k = 0; k < steps; k++)
        {
            var p = start + stride * k;
            int x = (int)MathF.Round(p.X), y = (int)MathF.Round(p.Y), z = (int)MathF.Round(p.Z);
            if (Contains(x, y, z) && isSolid[IndexOf(x, y, z)]) return false;
        }
        return true;
    }
}
