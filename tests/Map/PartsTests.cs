/*
 * Checks parts of the map beside the areas: an image fetched from an address, the dragon at a
 * castle, a ring of dots and a camera's viewport. The image tests replace WebPictures.Fetch with
 * tasks they control, so no network is used, then start a match with a "mapurl" and let Finish
 * await the loader. The ring and the camera are built directly, without a match.
 */
using System.Numerics;
using SkiaSharp;
using Vexillora.Client.Map;
using Vexillora.Client.Map.Castles;

namespace Vexillora.Client.Tests.Map;

/// <summary>Tests further parts of the map: a downloaded image, the dragon, dots that show a percentage, and a camera with a fixed aspect ratio.</summary>
public sealed class PartsTests : MapTest
{
    static byte[] Picture()
    {
        using var bitmap = new SKBitmap(32, 18);
        return bitmap.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    /// <summary>
    /// Waits for the load itself, then runs frames so that the loader can act on the result.
    /// </summary>
    void Finish(ExternalMapLoader loader, double wait = .1)
    {
        loader.Loading.Wait();
        Wait(wait);
    }

    [Fact]
    public void A_map_image_is_requested_at_most_four_times()
    {
        var asked = 0;
        WebPictures.Fetch = _ => { asked++; return Task.FromException<byte[]>(new HttpRequestException("no such picture")); };
        StartMatch(more: ""","mapurl":"https://maps.example/town.png" """);
        Assert.Equal("EXTERNAL_MAP", string.Join(' ', Map.actMap!.Children.Where(child => child.Active && child.Name.Contains("MAP")).Select(child => child.Name)));
        var loader = Map.actMap!.Need<ExternalMapLoader>("EXTERNAL_MAP");
        // Each round leaves time for a retry, and six rounds for four permitted requests would
        // reveal a fifth.
        for (var attempt = 0; attempt < 6; attempt++) Finish(loader, 3.1);
        Assert.Equal((4, 1), (asked, Trace.Count(line => line.Contains("max retry count reached"))));
    }

    [Fact]
    public void A_map_image_that_arrives_too_late_is_ignored()
    {
        var coming = new TaskCompletionSource<byte[]>();
        WebPictures.Fetch = _ => coming.Task;
        StartMatch(more: ""","mapurl":"https://maps.example/town.png" """);
        var loader = Map.actMap!.Need<ExternalMapLoader>("EXTERNAL_MAP");
        // The map changes while its image is still under way, so the old loader must not build a
        // mesh from it. The second half loads the same picture in time, which proves that it is
        // usable.
        UpdateMatch(""" "mapid":"si","mapurl":"" """);
        coming.SetResult(Picture());
        Finish(loader);
        Assert.Null(((Model3D)loader.Node).Mesh);
        WebPictures.Fetch = _ => Task.FromResult(Picture());
        UpdateMatch(""" "mapid":"hu","mapurl":"https://maps.example/town.png" """);
        loader = Map.actMap!.Need<ExternalMapLoader>("EXTERNAL_MAP");
        Finish(loader);
        Assert.NotNull(((Model3D)loader.Node).Mesh);
    }

    [Fact]
    public void The_dragon_circles_its_castle_once_it_is_built()
    {
        StartMatch("START", "INIT", areaStates: "000000000000000000000000000000");
        UpdateMatch($$""" "state":"BASES","phase":"CHANGES","areas":"{{AreaStates}}" """, .02);
        var dragon = World.All<DragonMoveAroundCastle>().Single(); // only members of the Dragon Order have a dragon
        var place = (Node3D)dragon.Node;
        Assert.Equal((new Vector3(0, 3, 0), false), (place.Position, dragon.readyToFly));
        Wait(1.05);
        Assert.True(place.Position.Y < 1.5f);
        Wait(.2);
        Assert.True(dragon.readyToFly);
        var before = place.Position;
        Wait(1);
        // This is the angle between the horizontal directions before and after: about 50 degrees
        // in a second, so a full circle takes some 7 seconds.
        var turned = MathF.Acos(Vector2.Dot(Vector2.Normalize(new(before.X, before.Z)), Vector2.Normalize(new(place.Position.X, place.Position.Z)))) * 180 / MathF.PI;
        Assert.InRange(turned, 47, 53);
    }

    /// <summary>
    /// One dot stands for one degree, so 12.5 percent give 45 of 360. A maximum of 0 must yield 0%
    /// and no dots.
    /// </summary>
    [Theory]
    [InlineData(100, 25, "25%", 90), InlineData(100, 12.5, "12%", 45), InlineData(0, 5, "0%", 0)]
    public void A_ring_of_dots_shows_a_percentage(float max, float current, string percent, int dots)
    {
        var ring = World.PersistentScene.Root.Add(new Node3D("ring")).Add<Distribution>();
        // The first drawing asks for 80 percent, or 288 dots, which the second must remove.
        ring.Draw(2, 100, 80);
        ring.Draw(2, max, current);
        Assert.Equal((percent, dots), (ring.Node.Need<Text3D>("Text").Text, ring.itemsPlace.Children.Count));
        if (dots > 0) Assert.True(Vector3.Distance(new(0, 1, 0), ((Node3D)ring.itemsPlace.Children[0]).Position) < .001f && ((Node3D)ring.itemsPlace.Children[10]).Position.X > 0);
    }

    /// <summary>
    /// The picture keeps 16:9 and is centred. In 2560 x 1080 it is 1920 wide, 0.75 of the width,
    /// which leaves 0.125 on each side; 1024 x 768 gets such bars above and below.
    /// </summary>
    [Theory]
    [InlineData(2560, 1080, .125f, 0, .75f, 1), InlineData(1024, 768, 0, .125f, 1, .75f), InlineData(1280, 720, 0, 0, 1, 1)]
    public void A_camera_can_keep_its_aspect_ratio(float width, float height, float x, float y, float wide, float high)
    {
        var camera = new Camera3D();
        camera.Add<AspectRatioCameraFitter>().CalculateCameraRect(width, height);
        Assert.True(Vector4.Distance(new(x, y, wide, high), camera.Viewport) < .001f, $"{camera.Viewport}");
    }
}
