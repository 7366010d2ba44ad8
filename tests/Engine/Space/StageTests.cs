using System.Numerics;
using Vexillora.Engine.Modelling;
using Vexillora.Engine.Tests.Graphics;

namespace Vexillora.Engine.Tests.Space;

[Collection(GraphicsTests.Name)]
public sealed class StageTests(TestWindow window)
{
    const uint Figures = 2;

    static readonly Dictionary<string, Finish> Finishes = new() { ["paint"] = new(Vector3.One, Tint: 1, Glow: 1) };

    readonly World world = new();

    [Fact]
    public void CamerasSeeTheirLayersAndLieOverEachOther() => window.Run(() =>
    {
        var main = Look(new Camera3D { Sees = Layers.Default });
        var over = Look(new Camera3D { Sees = Figures });
        main.AddOverlay(over);
        Box("red", new(1, 0, 0), 0);
        Box("green", new(0, 1, 0), -3);                       // behind the red one
        Box("blue", new(0, 0, 1), -6).Layer = Figures;        // behind both, but on top of the picture
        var stage = new Stage3D(world, Quality.Middle);
        Assert.Equal("blue", Seen(stage));
        over.Enabled = false;
        Assert.Equal("red", Seen(stage));
        world.Find("red")!.SetActive(false);
        Assert.Equal("green", Seen(stage));
        world.Find<Node3D>("green")!.Position = new(50, 0, 0);
        Assert.Equal("nothing", Seen(stage));
    });

    [Theory]
    [InlineData(0), InlineData(2), InlineData(3)]
    public void APictureIsOnlyDrawnAnewWhenItWouldDiffer(int quality) => window.Run(() =>
    {
        var camera = Look(new Camera3D());
        var still = Box("red", new(1, 0, 0), 0);
        still.Still = true;
        var stage = new Stage3D(world, Quality.Of(quality));
        Assert.Equal("red", Seen(stage));
        world.Step(.03);
        Assert.False(stage.HasChanged);
        var moving = Box("blue", new(0, 0, 1), 2);
        Assert.True(stage.HasChanged);
        Assert.Equal("blue", Seen(stage));
        moving.Destroy();
        Assert.Equal("red", Seen(stage));
        still.Values.Set("tint", new Vector3(0, 1, 0));
        Assert.True(stage.HasChanged);
        Assert.Equal("green", Seen(stage));
        camera.Yaw = 90;
        Assert.Equal("nothing", Seen(stage));
    });

    [Fact]
    public void TheQualityCanChangeWhileItPlays() => window.Run(() =>
    {
        Look(new Camera3D());
        Box("red", new(1, 0, 0), 0);
        var stage = new Stage3D(world, Quality.High);
        foreach (var quality in new[] { Quality.Low, Quality.Middle, Quality.High })
        {
            Seen(stage);
            Quality.Current = quality;
            Assert.True(stage.HasChanged);
            Assert.Equal(("red", quality), (Seen(stage), stage.Quality));
        }
    });

    Camera3D Look(Camera3D camera)
    {
        camera.Position = new(0, .5f, 8);
        return world.Lasting.Root.Add(camera);
    }

    Model3D Box(string name, Vector3 tint, float z)
    {
        var mason = new Mason(Finishes);
        mason.Block("paint", Vector3.Zero, Vector3.One);
        var box = new Model3D(name, mason.Build(), Materials.Solid()) { Position = new(0, 0, z) };
        box.Values.Set("tint", tint);
        return world.Lasting.Root.Add(box);
    }

    /// <summary>The colour in the middle of the window.</summary>
    static string Seen(Stage3D stage)
    {
        stage.Draw(TestWindow.Width, TestWindow.Height);
        var shot = Raylib_cs.Raylib.LoadImageFromScreen();
        var c = Raylib_cs.Raylib.GetImageColor(shot, TestWindow.Width / 2, TestWindow.Height / 2);
        Raylib_cs.Raylib.UnloadImage(shot);
        var most = Math.Max(c.R, Math.Max(c.G, c.B));
        return most < 40 ? "nothing" : most == c.R ? "red" : most == c.G ? "green" : "blue";
    }
}
