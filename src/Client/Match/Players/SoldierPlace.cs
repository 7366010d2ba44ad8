using System.Numerics;
using SkiaSharp;
using Vexillora.Client.Map;
using Vexillora.Client.Map.Soldiers;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Match;

/// <summary>Where one seat's soldier stands: on a pedestal that is only seen when it has a place on the podium.</summary>
public sealed class SoldierPlace : Node3D
{
    const float Width = 1.5f, Height = 4;

    static readonly Lazy<Mesh> pedestal = new(() =>
    {
        var mason = new Mason(Finish.Load(MapAssets.File("Buildings", "finishes.json")));
        mason.Block("smooth-marble", new(0, -Height, 0), new(Width, Height - .1f, Width), soft: .04f);
        mason.Block("gold", new(0, -.1f, 0), new(Width + .12f, .1f, Width + .12f), soft: .03f);
        return mason.Build();
    });

    static readonly Lazy<Texture> glow = new(() => new Texture(PaintGlow(), TextureUse.Smooth));

    public SoldierPlace(int seat) : base("p" + seat)
    {
        Add(new Model3D("Pedestal", pedestal.Value, Materials.Solid()));
        Number = Add(new Text3D("Number") { LineHeight = .8f, Colour = new(0x8E, 0x4C, 0x12), Position = new(0, -.6f, Width / 2 + .02f) });
        Highlight = Add(new Model3D("PlayerboxHighlight", Meshes.Upright(3.4f, 3.4f), Materials.Picture(glow.Value)) { Position = new(0, 1.2f, -1) });
        Highlight.SetActive(false);
        Soldier = Add(new Node3D("VxSoldier")).Add<VxSoldier>();
    }

    public VxSoldier Soldier { get; }

    /// <summary>The number on the pedestal.</summary>
    public Text3D Number { get; }

    /// <summary>Shines behind the one whose move is awaited.</summary>
    public Model3D Highlight { get; }

    public float X { get => Position.X; set => Position = Position with { X = value }; }
    public float Y { get => Position.Y; set => Position = Position with { Y = value }; }

    public void MoveTo(float height, double seconds)
    {
        var motion = "PlayerBox" + Name;
        World!.Tweens.Stop(motion);
        World.Tweens.Number(this, Y, height, seconds, y => Y = y).Id(motion);
    }

    static SKBitmap PaintGlow()
    {
        const int size = 128;
        var picture = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(picture);
        using var light = SKShader.CreateRadialGradient(new(size / 2f, size / 2f), size / 2f, [new(0xFF, 0xE9, 0xA8, 210), new(0xFF, 0xD0, 0x60, 90), SKColors.Transparent], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light };
        canvas.DrawPaint(paint);
        return picture;
    }
}
