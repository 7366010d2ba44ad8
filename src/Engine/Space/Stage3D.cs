using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Draws what the cameras of a world see: into the window behind the interface, and into the pictures that pages show.</summary>
public sealed class Stage3D(World world, Quality quality) : IBackdrop
{
    Programs programs = new(quality);
    readonly Dictionary<Camera3D, Exposure> exposures = [];
    readonly List<Model3D> models = [];
    readonly List<Camera3D> cameras = [];
    Glow? glow;
    long listed = -1;
    int look, shown;

    public Quality Quality { get; private set; } = Quality.Current = quality;

    /// <summary>Whether the next picture would differ from the one in the window.</summary>
    public bool HasChanged
    {
        get
        {
            FollowQuality();
            List();
            var now = new HashCode();
            foreach (var camera in cameras.Where(IsOn)) now.Add(HashCode.Combine(camera.Look, camera.LightNow()?.Mood, camera.LightNow()?.Intensity));
            foreach (var model in models)
                if (IsSeen(model)) now.Add(model.Look);
            if (Quality.MovesByItself && models.Any(m => IsSeen(m) && m.Material!.Shading.Moves)) now.Add(world.Time);
            look = now.ToHashCode();
            return look != shown;
        }
    }

    public void Draw(int width, int height)
    {
        GpuWaste.Clear();
        TextureUnits.Forget();
        DrawCount.Restart();
        var changed = HasChanged;
        shown = look;
        var ready = models.Where(IsSeen).ToList();
        foreach (var camera in cameras.Where(IsOn))
        {
            if (!exposures.TryGetValue(camera, out var exposure)) exposures[camera] = exposure = new Exposure(programs, Quality);
            var (x, y, wide, high) = Frame(camera, width, height);
            if (changed || !exposure.Fits(wide, high)) exposure.Take(camera, ready, wide, high, (float)(world.Time % 3600));
            if (camera.Page is null) Show(camera, exposure.Picture!, x, y, wide, high);
            else if (changed) camera.Develop(exposure.Picture!);
        }
        foreach (var gone in exposures.Keys.Where(c => c.Destroyed).ToList())
        {
            exposures[gone].Dispose();
            exposures.Remove(gone);
        }
        GpuState.Restore();
    }

    /// <summary>The player may choose another one at any time; then all pictures are taken anew.</summary>
    void FollowQuality()
    {
        if (Quality == Quality.Current) return;
        Quality = Quality.Current;
        programs = new(Quality);
        foreach (var exposure in exposures.Values) exposure.Dispose();
        exposures.Clear();
        shown = 0;
    }

    /// <summary>What a camera showed last, for pictures that are saved.</summary>
    public GpuTexture? PictureOf(Camera3D camera) => exposures.GetValueOrDefault(camera)?.Picture;

    /// <summary>A picture for a page is only taken while that is shown and knows its size.</summary>
    static bool IsOn(Camera3D camera) => camera.Enabled && (camera.Page is null || camera.Page.Active && camera.PictureSize is not null);

    static bool IsSeen(Model3D model) => model is { Mesh: not null, Material: not null, IsBroken: false };

    static (int X, int Y, int Width, int Height) Frame(Camera3D camera, int width, int height)
    {
        if (camera is { Page: not null, PictureSize: { } size }) return (0, 0, size.Width, size.Height);
        var f = camera.Frame;
        return ((int)(f.X * width), (int)((1 - f.Y - f.W) * height), Math.Max(1, (int)(f.Z * width)), Math.Max(1, (int)(f.W * height)));
    }

    /// <summary>Brings a finished picture into the window.</summary>
    void Show(Camera3D camera, GpuTexture picture, int x, int y, int width, int height)
    {
        var around = Quality.Glow ? (glow ??= new Glow(programs)).Of(picture) : null;
        GpuState.ToWindow(x, y, width, height);
        GpuState.Flat();
        var program = around is null ? programs.Screen("window.frag") : programs.Screen("window.frag", "GLOW");
        program.Use();
        (camera.LightNow()?.Mood ?? Mood.Plain).Values.Apply(program);
        program.Set("picture", picture);
        if (around is not null) program.Set("glow", around);
        Meshes.Screen.OnCard.Draw();
    }

    /// <summary>Finds all that can be seen; only when the tree has changed.</summary>
    void List()
    {
        if (listed == world.Version) return;
        listed = world.Version;
        models.Clear();
        cameras.Clear();
        foreach (var scene in world.Scenes.Append(world.Lasting)) List(scene.Root);
        var over = cameras.SelectMany(c => c.Overlays).ToHashSet();
        cameras.RemoveAll(c => over.Contains(c));
    }

    void List(Node node)
    {
        if (!node.Active) return;
        if (node is Model3D model) models.Add(model);
        else if (node is Camera3D camera) cameras.Add(camera);
        foreach (var child in node.Children) List(child);
    }
}
