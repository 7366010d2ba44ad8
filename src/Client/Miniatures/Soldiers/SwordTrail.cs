using System.Numerics;
using System.Runtime.InteropServices;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Draws the bright trail that a fast sword leaves in the air.</summary>
sealed class SwordTrail : Component
{
    /// <summary>Seconds until the trail has faded.</summary>
    const float FadeTime = .15f;

    /// <summary>Speeds of the sword's tip at which the trail begins to be seen and is brightest, in metres per second.</summary>
    const float VisibleSpeed = 4, BrightestSpeed = 10;

    static readonly Material Paint = new(new Shading(Assets3D.File("Shaders", "arc.vert"), Assets3D.File("Shaders", "arc.frag"))
    {
        Mix = Blending.Premultiplied,
        CastsShadow = false,
    });

    /// <summary>
    /// How the trail looks along the blade: position from 0 (near the guard) to 1 (the tip), brightness there, and how white it is.
    /// </summary>
    static readonly (float At, float Strength, float White)[] Bands = [(0, 0, 0), (.40f, .38f, .10f), (.90f, .92f, .75f), (1.04f, 0, 1)];

    /// <summary>Latest positions of the blade (its lower and upper end), their age in seconds, and the speed of its tip there.</summary>
    readonly List<(Vector3 Low, Vector3 High, float Age, float Speed)> path = [];
    Model3D trail = null!;

    public SoldierFigure Figure { get; set; } = null!;
    public Vector3 Colour { get; set; } = Vector3.One;

    protected override void Created() => trail = Node.Add(new Model3D("arc") { Material = Paint });

    protected override void Shown()
    {
        path.Clear();
        World.Animating += Advance;
    }

    protected override void Hidden()
    {
        World.Animating -= Advance;
        trail.Mesh = null;
    }

    void Advance(float seconds)
    {
        if (seconds <= 0 || !Figure.IsBuilt) return;
        for (var i = path.Count - 1; i >= 0; i--)
        {
            var step = path[i];
            step.Age += seconds;
            if (step.Age > FadeTime) path.RemoveAt(i);
            else path[i] = step;
        }
        var (low, high) = (Figure.OnBlade(.18f), Figure.OnBlade(1.06f));
        path.Add((low, high, 0, path.Count == 0 ? 0 : Vector3.Distance(high, path[^1].High) / seconds));
        if (path.Exists(step => step.Speed > VisibleSpeed)) Draw();
        else trail.Mesh = null;
    }

    void Draw()
    {
        var corners = new TrailVertex[path.Count * Bands.Length];
        var triangles = new List<int>();
        for (var i = 0; i < path.Count; i++)
            for (var k = 0; k < Bands.Length; k++)
            {
                corners[i * Bands.Length + k] = Corner(path[i], path[Math.Min(i + 1, path.Count - 1)].Speed, Bands[k]);
                if (i == 0 || k == 0) continue;
                int b = i * Bands.Length + k, a = b - Bands.Length;
                triangles.AddRange([a - 1, b - 1, b, a - 1, b, a]);
            }
        if (trail.Mesh is Mesh<TrailVertex> mesh) mesh.Replace(corners, [.. triangles]);
        else trail.Mesh = new Mesh<TrailVertex>(corners, [.. triangles], isAlwaysVisible: true);
    }

    TrailVertex Corner((Vector3 Low, Vector3 High, float Age, float Speed) step, float speed, (float At, float Strength, float White) band)
    {
        var left = 1 - step.Age / FadeTime;
        var light = Math.Clamp((speed - VisibleSpeed) / (BrightestSpeed - VisibleSpeed), 0, 1) * band.Strength * left * left * (3 - 2 * left);
        return new(Vector3.Lerp(step.Low, step.High, band.At), Packed.Colour(Vector3.Lerp(Colour, Vector3.One, band.White) * light, light * .8f));
    }
}

/// <summary>Vertex of a sword's trail.</summary>
[StructLayout(LayoutKind.Sequential)]
readonly record struct TrailVertex(Vector3 At, uint Colour) : IVertex
{
    public static IReadOnlyList<VertexAttribute> Attributes { get; } = [new(3, ComponentType.Float), new(4, ComponentType.Byte, true)];
    public Vector3 Position => At;
}
