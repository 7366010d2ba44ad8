using System.Numerics;
using SkiaSharp;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Match;

/// <summary>3D node with one player's soldier, and a pedestal that is only shown for the podium at the end of the match.</summary>
public sealed class SoldierPlace : Node3D
{
    /// <summary>Width of the pedestal, and height of the golden plate on it, in metres.</summary>
    const float Width = 1.2f, Rim = .1f;

    static readonly Lazy<Mesh> column = Build("stand-wood", new(0, -1, 0), new(Width, 1, Width));
    static readonly Lazy<Mesh> plate = Build("gold", new(0, -Rim, 0), new(Width + .12f, Rim, Width + .12f));

    readonly Node3D pedestal;
    readonly Model3D shaft;
    readonly Text3D number;

    static readonly Lazy<Texture> glow = new(() => new Texture(PaintGlow(), TextureUse.Smooth));

    public SoldierPlace(int seat) : base("p" + seat)
    {
        pedestal = Add(new Node3D("Pedestal"));
        pedestal.SetActive(false);
        shaft = pedestal.Add(new Model3D("Column", column.Value, Materials.Solid()));
        pedestal.Add(new Model3D("Plate", plate.Value, Materials.Solid()));
        number = pedestal.Add(new Text3D("Number") { LineHeight = .46f, Colour = new(0xFF, 0xDD, 0x7E), Position = new(0, -.29f, Width / 2 + .02f) });
        Highlight = Add(new Model3D("PlayerboxHighlight", Meshes.Upright(3.4f, 3.4f), Materials.Picture(glow.Value)) { Position = new(0, 1.2f, -1) });
        Highlight.SetActive(false);
        Soldier = Add(new Node3D("VxSoldier")).Add<VxSoldier>();
    }

    public VxSoldier Soldier { get; }

    /// <summary>Glow behind the soldier, shown while it is his player's turn.</summary>
    public Model3D Highlight { get; }

    public float X { get => Position.X; set => Position = Position with { X = value }; }
    public float Y { get => Position.Y; set => Position = Position with { Y = value }; }

    /// <summary>Shows a pedestal of this height (in metres) below the soldier, with the player's rank as a number on it.</summary>
    public void ShowPedestal(int place, float height)
    {
        pedestal.SetActive(true);
        shaft.Scale = new(1, height, 1);
        number.Text = place.ToString();
    }

    /// <summary>Moves the soldier up or down to this height, in metres.</summary>
    public void MoveTo(float height, double seconds)
    {
        var motion = "PlayerBox" + Name;
        World!.Tweens.Stop(motion);
        World.Tweens.Number(this, Y, height, seconds, y => Y = y).Id(motion);
    }

    static Lazy<Mesh> Build(string finish, Vector3 foot, Vector3 size) => new(() =>
    {
        var builder = new MeshBuilder(SurfaceFinish.Load(Assets3D.File("Buildings", "finishes.json")));
        builder.Block(finish, foot, size, soft: .03f);
        return builder.Build();
    });

    static SKBitmap PaintGlow()
    {
        const int size = 128;
        var bitmap = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        SKColor[] colours = [new(0xFF, 0xE9, 0xA8, 210), new(0xFF, 0xD0, 0x60, 90), SKColors.Transparent];
        using var light = SKShader.CreateRadialGradient(new(size / 2f, size / 2f), size / 2f, colours, SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = light };
        canvas.DrawPaint(paint);
        return bitmap;
    }
}
