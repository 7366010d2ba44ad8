using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Draws the 3D world: into the window, behind the user interface, and into textures that elements of the interface show.</summary>
public sealed class WorldRenderer(World world, Quality quality) : IBackdrop
{
    /// <summary>Milliseconds for which the view of an unused camera is kept, such as the map of a match while a question covers it.</summary>
    const int KeptFor = 60_000;

    /// <summary>Milliseconds after which render targets that are unused, or far too large, are freed.</summary>
    const int RoomKeptFor = 2_000;

    ShaderCache programs = new(quality);
    MultisampledTarget canvas = new(quality.Samples);
    RenderTargetPool canvases = new(quality.Samples);
    readonly Dictionary<Camera3D, CameraRenderer> exposures = [];
    readonly List<Model3D> models = [];
    readonly List<Camera3D> cameras = [], expecting = [];
    Bloom? glow;
    long listed = -1;
    int look, shown, framed;
    bool hasWaited;

    /// <summary>The views that the window shows until the next ones are finished.</summary>
    List<View> window = [];
    (int Width, int Height) size;

    /// <summary>A camera's finished view, its position in the window, and the lighting settings for its final colours.</summary>
    readonly record struct View(Camera3D Camera, CameraRenderer Exposure, SKRectI Frame, Mood? Mood);

    public Quality Quality { get; private set; } = Quality.Current = quality;

    /// <summary>Updates the lists of cameras and models. Returns whether the next frame would differ from the one in the window.</summary>
    public bool DetectChanges()
    {
        FollowQuality();
        List();
        LetGo();
        var now = new HashCode();
        foreach (var camera in cameras.Where(IsOn)) now.Add(HashCode.Combine(camera.LookHash, camera.LightNow()?.Mood, camera.LightNow()?.Intensity));
        foreach (var model in models)
            if (IsSeen(model)) now.Add(model.LookHash);
        var isAnimated = Quality.AnimatesDecoration && models.Any(m => IsSeen(m) && m.Material!.Shading.IsAnimated);
        if (isAnimated) now.Add(world.Time);
        look = now.ToHashCode();
        return look != shown || !IsFinished;
    }

    /// <summary>
    /// Milliseconds per frame for drawing a new view at the lowest quality. Until it is finished, the window keeps the old one, and the user
    /// interface stays responsive.
    /// </summary>
    public double FrameTimeLimit { get; init; } = 25;

    /// <summary>Whether the window shows the current view of all cameras.</summary>
    public bool IsFinished { get; private set; } = true;

    public void Draw(int width, int height) => Draw(width, height, [new(0, 0, width, height)], mayWait: false, isLate: false);

    public void Draw(int width, int height, DirtyRegion changes, bool isLate = false)
    {
        var hasOther = size == (width, height);
        if (window.Count == 0) hasOther = cameras.Where(FillsWindow).All(camera => camera.IsCoveredUntilFinished);
        Draw(width, height, changes, mayWait: hasOther && !Quality.Shadows, isLate);
    }

    /// <summary>Prepares objects that cameras will soon show, a little in each call. The window calls it in idle moments.</summary>
    public void Preload(int width, int height)
    {
        if (expecting.Find(camera => camera.PreloadQueue.Count > 0) is not { } camera) return;
        var exposure = ExposureOf(camera);
        var frame = Frame(camera, width, height);
        exposure.LastUse = Environment.TickCount64;
        TextureUnits.Forget();
        if (exposure.Preload(camera, camera.PreloadQueue[0], frame.Width, frame.Height, new FrameBudget(0))) camera.PreloadQueue.RemoveAt(0);
        GpuState.Restore();
    }

    CameraRenderer ExposureOf(Camera3D camera)
    {
        if (exposures.TryGetValue(camera, out var known)) return known;
        return exposures[camera] = new CameraRenderer(programs, Quality, canvas, canvases);
    }

    void Draw(int width, int height, DirtyRegion changes, bool mayWait, bool isLate)
    {
        GpuDeletionQueue.Clear();
        TextureUnits.Forget();
        DrawCount.Restart();
        var changed = DetectChanges();
        shown = look;
        var ready = models.Where(IsSeen).ToList();
        // Flags and flames that don't move must look the same in each part that is drawn again.
        var time = Quality.AnimatesDecoration ? (float)(world.Time % 3600) : 0;
        var whole = new SKRectI(0, 0, width, height);
        var frames = new HashCode();
        List<View> next = [];
        IsFinished = true;
        // If this frame is late already, new views wait for the next one, but only once.
        hasWaited = isLate && !hasWaited;
        foreach (var camera in cameras.Where(IsOn))
        {
            var exposure = ExposureOf(camera);
            var frame = Frame(camera, width, height);
            var fits = exposure.Fits(frame.Width, frame.Height);
            var losesShownView = !fits && window.Exists(view => view.Exposure == exposure); // resizing discards it
            var isFree = mayWait && camera.ShownBy is null && !losesShownView;
            DirtyViewRegion? patches;
            // Without a change nothing waits: each waiting view causes another frame, so a slow screen would never come to rest.
            if (!changed && fits) patches = [];
            else if (hasWaited && isFree) patches = null;
            else
            {
                var budget = isFree ? new FrameBudget(FrameTimeLimit) : FrameBudget.Endless;
                patches = exposure.Update(camera, ready, frame.Width, frame.Height, time, budget);
            }
            camera.IsInUse = true;
            camera.IsStillDrawing = patches is null;
            if (patches is null)
            {
                IsFinished = false;
                continue;
            }
            if (camera.ShownBy is not null)
            {
                var isNew = patches.Count > 0 || camera.Texture != exposure.Picture;
                if (isNew) camera.SetTexture(exposure.Picture!); // the element that shows it is then drawn again
                continue;
            }
            next.Add(new(camera, exposure, frame, camera.LightNow()?.Mood));
            foreach (var patch in patches) changes.Add(Quality.Bloom ? frame : patch.Within(frame)); // a glow is larger than the bright part that causes it
            frames.Add(HashCode.Combine(camera, frame, camera.LightNow()?.Mood, camera.LightNow()?.Mood.Uniforms.Version));
        }
        if (IsFinished)
        {
            window = next;
            size = (width, height);
            var before = framed;
            framed = frames.ToHashCode();
            if (framed != before) changes.Add(whole);
        }
        if (!window.Exists(view => view.Frame == whole))
            foreach (var part in changes) GpuState.ClearWindow(part, height);
        foreach (var view in window) Show(view, changes, height);
        GpuState.Restore();
    }

    void LetGo()
    {
        var now = Environment.TickCount64;
        foreach (var camera in cameras)
            if (IsOn(camera) && exposures.TryGetValue(camera, out var exposure)) exposure.LastUse = now;
        var match = cameras.Find(camera => camera.IsCoveredUntilFinished && FillsWindow(camera))?.Scene;
        foreach (var (camera, exposure) in exposures)
        {
            // During a match, the views of all other scenes are freed at once: a match takes longer than they would be kept.
            var isFar = match is not null && camera.Scene != match && camera.ShownBy is null && exposure.LastUse != now;
            if (!camera.Destroyed && !isFar && now - exposure.LastUse < KeptFor) continue;
            exposure.Dispose();
            exposures.Remove(camera); // allowed while enumerating a dictionary
            window.RemoveAll(view => view.Exposure == exposure);
            if (camera.ShownBy is not null) camera.SetTexture(null);
        }
        // During a match, each question and each look at the map needs this memory again.
        if (!exposures.Keys.Any(camera => camera.IsCoveredUntilFinished)) canvas.FreeUnused(RoomKeptFor);
        canvases.LetGo(RoomKeptFor);
        GpuDeletionQueue.Clear();
    }

    /// <summary>Adopts a quality level that the player has changed. Everything is then drawn again.</summary>
    void FollowQuality()
    {
        if (Quality == Quality.Current) return;
        Quality = Quality.Current;
        programs = new(Quality);
        InvalidateAll();
    }

    public void InvalidateAll()
    {
        foreach (var (camera, exposure) in exposures)
        {
            exposure.Dispose();
            if (camera.ShownBy is not null) camera.SetTexture(null); // the element that shows it may be drawn before there is a new texture
        }
        exposures.Clear();
        window.Clear();
        canvas.Dispose();
        canvases.Dispose();
        canvas = new(Quality.Samples);
        canvases = new(Quality.Samples);
        shown = 0;
    }

    /// <summary>Texture with a camera's last finished view; null if there is none.</summary>
    public GpuTexture? PictureOf(Camera3D camera) => exposures.GetValueOrDefault(camera)?.Picture;

    /// <summary>
    /// Whether the camera draws at present. A camera for an element of the user interface draws only while the element is visible and has a size.
    /// </summary>
    static bool IsOn(Camera3D camera)
    {
        if (!camera.Enabled) return false;
        if (camera.ShownBy is null) return true;
        return camera.ShownBy.Active && camera.TextureSize is { Width: > 0, Height: > 0 };
    }

    static bool FillsWindow(Camera3D camera) => camera.ShownBy is null && IsOn(camera);

    internal static bool IsSeen(Model3D model) => model is { Mesh: not null, Material: not null, IsBroken: false };

    static SKRectI Frame(Camera3D camera, int width, int height)
    {
        if (camera is { ShownBy: not null, TextureSize: { } size }) return SKRectI.Create(size.Width, size.Height);
        var f = camera.Viewport;
        var (wide, high) = (Math.Max(1, (int)(f.Z * width)), Math.Max(1, (int)(f.W * height)));
        return SKRectI.Create((int)(f.X * width), height - (int)((1 - f.Y - f.W) * height) - high, wide, high);
    }

    /// <summary>Draws parts of a finished view into the window.</summary>
    void Show(View view, DirtyRegion parts, int height)
    {
        var picture = view.Exposure.Picture!;
        var around = Quality.Bloom ? (glow ??= new Bloom(programs)).Of(picture) : null;
        GpuState.Use2D();
        var program = around is null ? programs.Screen("window.frag") : programs.Screen("window.frag", "GLOW");
        program.Use();
        (view.Mood ?? Mood.Plain).Uniforms.Apply(program);
        program.Set("picture", picture);
        if (around is not null) program.Set("glow", around);
        foreach (var part in parts)
        {
            GpuState.ToWindow(view.Frame, part, height);
            Meshes.Screen.OnGpu.Draw();
        }
    }

    /// <summary>Updates the lists of models and cameras if the scene tree has changed.</summary>
    void List()
    {
        if (listed == world.Version) return;
        listed = world.Version;
        models.Clear();
        cameras.Clear();
        expecting.Clear();
        foreach (var scene in world.Scenes.Append(world.PersistentScene)) List(scene.Root);
        var over = cameras.SelectMany(c => c.Overlays).ToHashSet();
        cameras.RemoveAll(c => over.Contains(c));
    }

    void List(Node node)
    {
        if (node is Camera3D { Active: false, PreloadQueue.Count: > 0 } soon) expecting.Add(soon);
        if (!node.Active) return;
        if (node is Model3D model) models.Add(model);
        else if (node is Camera3D camera) cameras.Add(camera);
        foreach (var child in node.Children) List(child);
    }
}
