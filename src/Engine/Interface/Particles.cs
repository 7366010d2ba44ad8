using System.Numerics;
using SkiaSharp;

namespace Vexillora.Engine;

/// <summary>
/// Shows a particle effect from Particles.json, such as confetti, around the centre of the element. The effect's lengths are in layout units, and y
/// points up.
/// </summary>
public class Particles : Element, IAnimatedElement
{
    ParticleSystem? particles;

    public Particles(string name = "") : base(name)
    {
        Floats = true;
        IsHitTestVisible = false;
        Add<AnimationDriver>();
    }

    /// <summary>Name of the effect in Particles.json.</summary>
    public string Kind { get; set; } = "";

    /// <summary>Whether the element is destroyed when the effect ends. Otherwise it is hidden.</summary>
    public bool Once { get; set; }

    public Random Random { get; set; } = new();

    /// <summary>Plays an effect from Particles.json, such as "confetti", around the centre of an element.</summary>
    /// <param name="tint">Colour of the particles, as a name or #hex value; empty for gold. Effects with several colours ignore it.</param>
    public static Particles Play(Element over, string effect, string tint = "")
    {
        var ui = UserInterface.Current!;
        var at = over.MiddleInPixels;
        return (over.Scene?.Root ?? ui.World.ActiveScene.Root).Add(new Particles
        {
            Kind = effect,
            Tint = tint,
            Once = true,
            Layer = 900,
            Anchor = "left top",
            X = at.X / ui.Scale,
            Y = at.Y / ui.Scale,
            Width = 0,
            Height = 0,
        });
    }

    protected internal override bool SetAttribute(string attribute, string value)
    {
        if (attribute != "effect") return base.SetAttribute(attribute, value);
        Kind = value;
        return true;
    }

    protected internal override void Check(Painter painter)
    {
        // If Particles.json is damaged, there are no effects at all, and the screen is shown without them.
        if (painter.Theme.Particles.Count > 0 && !painter.Theme.Particles.ContainsKey(Kind)) throw new KeyNotFoundException($"there is no effect '{Kind}'");
    }

    void IAnimatedElement.AdvanceAnimation(float seconds)
    {
        if (DrawnBy is null) return;
        particles ??= new ParticleSystem(DrawnBy.Painter.Theme.Particles.GetValueOrDefault(Kind) ?? [], Random, _ => Vector3.Zero);
        particles.Advance(seconds);
        Redraw();
        if (!particles.IsOver) return;
        if (Once) Destroy();
        else SetActive(false);
    }

    protected internal override float DrawMargin(Painter painter) => 5000; // particles can fly anywhere in the window

    protected internal override void Draw(SKCanvas canvas, Painter painter, InheritedLook inherited)
    {
        if (particles is null) return;
        var tint = painter.Theme.Color("tint", inherited.Tint);
        particles.Tint = new Vector4(tint.Red, tint.Green, tint.Blue, tint.Alpha) / 255;
        canvas.Translate(Bounds.MidX, Bounds.MidY);
        foreach (var group in particles.Particles.GroupBy(p => (p.Emitter.Icon, Shines: p.Emitter.Add > .5f)))
            if (group.Key.Icon == "") DrawSprites(canvas, [.. group], group.Key.Shines);
            else
                foreach (var particle in group) DrawIcon(canvas, painter, particle);
    }

    static void DrawSprites(SKCanvas canvas, Particle[] particles, bool shine)
    {
        var corners = new ParticleVertex[4];
        var positions = new SKPoint[particles.Length * 4];
        var textureCoordinates = new SKPoint[particles.Length * 4];
        var colors = new SKColor[particles.Length * 4];
        var triangles = new ushort[particles.Length * 6];
        var sheet = SpriteSheet.Image;
        for (var i = 0; i < particles.Length; i++)
        {
            particles[i].Draw(corners, _ => default);
            for (var k = 0; k < 4; k++)
            {
                var c = corners[k];
                var side = c.Strip == default ? c.Offset : Vector2.Normalize(new(c.Strip.Y, -c.Strip.X)) * c.Offset.X;
                positions[i * 4 + k] = new(c.Centre.X + side.X, -c.Centre.Y - side.Y);
                textureCoordinates[i * 4 + k] = new(c.TextureCoordinate.X * sheet.Width, c.TextureCoordinate.Y * sheet.Height);
                colors[i * 4 + k] = new((byte)c.Colour, (byte)(c.Colour >> 8), (byte)(c.Colour >> 16), (byte)(c.Colour >> 24));
            }
            ReadOnlySpan<int> quad = [0, 1, 2, 0, 2, 3];
            for (var k = 0; k < 6; k++) triangles[i * 6 + k] = (ushort)(i * 4 + quad[k]);
        }
        using var vertices = SKVertices.CreateCopy(SKVertexMode.Triangles, positions, textureCoordinates, colors, triangles);
        using var shader = sheet.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear));
        using var paint = new SKPaint { Shader = shader, BlendMode = shine ? SKBlendMode.Plus : SKBlendMode.SrcOver };
        canvas.DrawVertices(vertices, SKBlendMode.Modulate, paint);
    }

    static void DrawIcon(SKCanvas canvas, Painter painter, Particle p)
    {
        var size = (p.Emitter.Size[0] + (p.Emitter.Size[1] - p.Emitter.Size[0]) * p.Age / p.Life) * p.Size;
        canvas.Save();
        canvas.Translate(p.Position.X, -p.Position.Y);
        canvas.RotateRadians(p.Rotation);
        if (p.Emitter.Flutter) canvas.Scale(MathF.Abs(MathF.Cos(p.Age * (5 + 9 * p.Seed) + p.Seed * 20)) * .9f + .1f, 1);
        painter.Icons.Draw(canvas, p.Emitter.Icon, new(-size / 2, -size / 2, size / 2, size / 2), null, Math.Min(1, (p.Life - p.Age) * 5));
        canvas.Restore();
    }

    protected override void Copied()
    {
        base.Copied();
        particles = null;
    }
}
