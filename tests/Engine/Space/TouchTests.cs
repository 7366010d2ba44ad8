using System.Numerics;
using SkiaSharp;

namespace Vexillora.Engine.Tests.Space;

public sealed class TouchTests() : Stage("Touch")
{
    const uint Figures = 2;

    readonly List<string> heard = [];

    /// <summary>Adds a camera that looks straight down on the layers "sees". A metre is 100 pixels of the window, whose middle is at 640, 360.</summary>
    Camera3D LookDown(uint sees = Layers.Default)
    {
        var camera = new Camera3D { Position = new(0, 20, 0), HalfHeight = 3.6f, LayerMask = sees };
        camera.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, -MathF.PI / 2);
        return world.PersistentScene.Root.Add(camera);
    }

    void AddZone(string name, TouchShape shape, Vector3 at = default, uint layer = Layers.Default)
    {
        var node = new Node3D(name) { Position = at, Layer = layer };
        var zone = node.Add<TouchZone>(z => z.Shape = shape);
        zone.Pressed += _ => heard.Add(name + " pressed");
        zone.Released += _ => heard.Add(name + " released");
        zone.Tapped += () => heard.Add(name + " tapped");
        world.PersistentScene.Root.Add(node);
    }

    string[] TakeEvents()
    {
        string[] all = [.. heard];
        heard.Clear();
        return all;
    }

    void ClickWorld(float x, float z, (float X, float Z)? release = null)
    {
        SKPoint Window(float a, float b) => new(640 + a * 100, 360 + b * 100);
        PointAt(Window(x, z), down: true);
        PointAt(release is { } r ? Window(r.X, r.Z) : Window(x, z));
    }

    [Fact]
    public void Clicks_near_a_border_select_the_right_area()
    {
        LookDown();
        Vector2[] left = [new(-2, -2), new(.3f, -2), new(-.3f, 2), new(-2, 2)], right = [new(.3f, -2), new(2, -2), new(2, 2), new(-.3f, 2)];
        AddZone("left", TouchShape.Ground([left, [new(-1.5f, -.5f), new(-1, -.5f), new(-1, .5f), new(-1.5f, .5f)]], .24f));
        AddZone("right", TouchShape.Ground([right], .24f));
        ClickWorld(.26f, -1.9f);
        Assert.Equal(["left pressed", "left released", "left tapped"], TakeEvents());
        ClickWorld(-.24f, 1.9f);
        Assert.Equal(["right pressed", "right released", "right tapped"], TakeEvents());
        ClickWorld(1.9f, 0, release: (-1.9f, 0)); // released elsewhere: the pressed zone still gets the release
        Assert.Equal(["right pressed", "right released"], TakeEvents());
        ClickWorld(-1.2f, 0);                               // in the hole of the left area, such as a lake
        ClickWorld(3, 0);
        Assert.Empty(TakeEvents());
    }

    [Fact]
    public void A_click_hits_the_nearest_object_of_the_top_camera_unless_a_control_covers_it()
    {
        var main = LookDown();
        AddZone("floor", TouchShape.Box(new(-9, -1, -9), new(9, 0, 9)));
        AddZone("stone", TouchShape.Of(Meshes.Flat(1, 1, .5f)), new(1, 0, 0));
        AddZone("figure", TouchShape.Box(new(-.3f, 0, -.3f), new(.3f, 1, .3f)), new(1, -5, 0), Figures);
        ClickWorld(1, 0);
        Assert.Contains("stone tapped", TakeEvents());
        main.AddOverlay(LookDown(Figures));
        ClickWorld(1, 0);
        Assert.Contains("figure tapped", TakeEvents());
        ClickWorld(-1, 0);
        Assert.Contains("floor tapped", TakeEvents());
        PointAt(FindElement<Element>("cover").MiddleInPixels, down: true);
        PointAt(FindElement<Element>("cover").MiddleInPixels);
        PointAt(new(640, 360));
        Assert.Empty(TakeEvents());
    }

    [Fact]
    public void A_click_is_ignored_by_a_button_that_has_just_appeared_under_the_pointer()
    {
        LookDown();
        AddZone("floor", TouchShape.Box(new(-9, -1, -9), new(9, 0, 9)));
        var cover = FindElement<Element>("cover");
        var middle = cover.MiddleInPixels;
        var pressed = 0;
        cover.Add<Button>(button => button.Clicked += () => pressed++);
        cover.SetActive(false);
        void Tap()
        {
            PointAt(middle, down: true);
            PointAt(middle);
        }

        Tap();
        cover.SetActive(true);
        Run(.1);
        Tap();
        Assert.Equal((0, 3), (pressed, TakeEvents().Length)); // the first tap hit the 3D floor (pressed, released, tapped); the second one did nothing
        Run(.3);
        Tap();
        Assert.Equal(1, pressed);

        cover.SetActive(false);
        PointAt(new(900, 600));
        cover.SetActive(true);
        Tap(); // the button appeared while the pointer was elsewhere, so it accepts the click at once
        Assert.Equal(2, pressed);
    }
}
