using SkiaSharp;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Draws the 3D world: into the window, behind the user interface, and into textures that elements of the interface show.</summary>
public sealed class WorldRenderer(World world, Quality quality) : IBackdrop
{
    /// <summary>Milliseconds for which the view of an unused camera is kept, such as the map of a match while a question covers it.</summary>
    const int UnusedViewLifetime = 60_000;

    /// <summary>Milliseconds after which render targets that are unused, or far too large, are freed.</summary>
    const int UnusedTargetLifetime = 2_000;

    ShaderCache shaders = new(quality);
    MultisampledTarget sharedTarget = new(quality.Samples);
    RenderTargetPool targetPool = new(quality.Samples);
    readonly Dictionary<Camera3D, CameraRenderer> renderers = [];
    readonly List<Model3D> models = [];
    readonly List<Camera3D> cameras = [], preloadingCameras = [];
    Bloom? bloom;
    long listedVersion = -1;
    /// <summary>
    /// Hashes of the world's look now, of its look when it was last drawn, and of the position and light of the camera views in the window.
    /// </summary>
    int lookHash, shownHash, framesHash;

    /// <summary>Whether drawing of changed views was put off to the next frame, because this frame had no time left.</summary>
    bool hasWaited;

    /// <summary>The views that the window shows until the next ones are finished.</summary>
    List<View> shownViews = [];
    (int Width, int Height) windowSize;

    /// <summary>A camera's finished view, its position in the window, and the lighting settings for its final colours.</summary>
    readonly record struct View(Camera3D Camera, CameraRenderer Renderer, SKRectI Frame, LightingSettings? Lighting);

    /// <summary>Quality level at which this renderer draws. The constructor also makes it the game's level, Quality.Current.</summary>
    public Quality Quality { get; private set; } = Quality.Current = quality;

    /// <summary>Updates the lists of cameras and models. Returns whether the next frame would differ from the one in the window.</summary>
    public bool DetectChanges()
    {
        ApplyQuality();
        UpdateLists();
        FreeUnused();
        var now = new HashCode();
        foreach (var camera in cameras.Where(IsDrawing)) now.Add(HashCode.Combine(camera.LookHash, camera.GetCurrentLight()?.Lighting, camera.GetCurrentLight()?.Intensity));
        foreach (var model in models)
            if (IsDrawable(model)) now.Add(model.LookHash);
        var isAnimated = Quality.AnimatesDecoration && models.Any(m => IsDrawable(m) && m.Material!.Shading.IsAnimated);
        if (isAnimated) now.Add(world.Time);
        lookHash = now.ToHashCode();
        return lookHash != shownHash || !IsFinished;
    }

    /// <summary>
    /// Maximum milliseconds per frame for drawing the 3D scene at the lowest quality. A view that needs more time is drawn over several frames, so
    /// that the user interface stays responsive.
    /// </summary>
    public double FrameTimeLimit { get; init; } = 25;

    /// <summary>Whether the 3D scene in the window is up to date. It isn't while a changed view is drawn over several frames.</summary>
    public bool IsFinished { get; private set; } = true;

    public void Draw(int width, int height) => Draw(width, height, [new(0, 0, width, height)], mayWait: false, isLate: false);

    /// <summary>Redraws the given parts of the window, and those where the scene has changed.</summary>
    /// <param name="changes">Parts of the window to redraw. The method adds the parts where the scene has changed.</param>
    /// <param name="isLate">Whether this frame has already taken too long, so that changed views may wait for the next one.</param>
    public void Draw(int width, int height, DirtyRegion changes, bool isLate = false)
    {
        var hasOldView = windowSize == (width, height);
        if (shownViews.Count == 0) hasOldView = cameras.Where(FillsWindow).All(camera => camera.IsCoveredUntilFinished);
        Draw(width, height, changes, mayWait: hasOldView && !Quality.Shadows, isLate);
    }

    /// <summary>Prepares objects that cameras will soon show, a little in each call. The window calls it in idle moments.</summary>
    public void Preload(int width, int height)
    {
        if (preloadingCameras.Find(camera => camera.PreloadQueue.Count > 0) is not { } camera) return;
        var renderer = GetRenderer(camera);
        var frame = GetFrame(camera, width, height);
        renderer.LastUse = Environment.TickCount64;
        TextureUnits.Reset();
        if (renderer.Preload(camera, camera.PreloadQueue[0], frame.Width, frame.Height, new FrameBudget(0))) camera.PreloadQueue.RemoveAt(0);
        GpuState.Restore();
    }

    CameraRenderer GetRenderer(Camera3D camera)
    {
        if (renderers.TryGetValue(camera, out var known)) return known;
        return renderers[camera] = new CameraRenderer(shaders, Quality, sharedTarget, targetPool);
    }

    /// <summary>Updates the views of all cameras, and draws the finished ones into the window.</summary>
    /// <param name="mayWait">
    /// Whether changed views can be finished in later frames. Until then, the window shows the old views, or an element covers them.
    /// </param>
    /// <param name="isLate">Whether this frame has already taken too long. Views that can wait are then drawn in the next frame.</param>
    void Draw(int width, int height, DirtyRegion changes, bool mayWait, bool isLate)
    {
        GpuDeletionQueue.Clear();
        TextureUnits.Reset();
        DrawCount.Restart();
        var changed = DetectChanges();
        shownHash = lookHash;
        var drawableModels = models.Where(IsDrawable).ToList();
        // Flags and flames that don't move must look the same in each part that is drawn again.
        var time = Quality.AnimatesDecoration ? (float)(world.Time % 3600) : 0;
        var wholeWindow = new SKRectI(0, 0, width, height);
        var frames = new HashCode();
        List<View> nextViews = [];
        IsFinished = true;
        // If this frame is late already, new views wait for the next one, but only once.
        hasWaited = isLate && !hasWaited;
        foreach (var camera in cameras.Where(IsDrawing))
        {
            var renderer = GetRenderer(camera);
            var frame = GetFrame(camera, width, height);
            var fits = renderer.HasSize(frame.Width, frame.Height);
            var losesShownView = !fits && shownViews.Exists(view => view.Renderer == renderer); // resizing discards it
            var canSpread = mayWait && camera.DisplayElement is null && !losesShownView;
            DirtyViewRegion? changedParts;
            // An unchanged view is never postponed, because that would cause another frame, although there is nothing new to draw.
            if (!changed && fits) changedParts = [];
            else if (hasWaited && canSpread) changedParts = null;
            else
            {
                var budget = canSpread ? new FrameBudget(FrameTimeLimit) : FrameBudget.Endless;
                changedParts = renderer.Update(camera, drawableModels, frame.Width, frame.Height, time, budget);
            }
            camera.IsInUse = true;
            camera.IsStillDrawing = changedParts is null;
            if (changedParts is null)
            {
                IsFinished = false;
                continue;
            }
            if (camera.DisplayElement is not null)
            {
                var isNew = changedParts.Count > 0 || camera.Texture != renderer.Texture;
                if (isNew) camera.SetTexture(renderer.Texture!); // the element that shows it is then drawn again
                continue;
            }
            nextViews.Add(new(camera, renderer, frame, camera.GetCurrentLight()?.Lighting));
            foreach (var changedPart in changedParts) changes.Add(Quality.Bloom ? frame : changedPart.ToWindowPixels(frame)); // a glow is larger than the bright part that causes it
            frames.Add(HashCode.Combine(camera, frame, camera.GetCurrentLight()?.Lighting, camera.GetCurrentLight()?.Lighting.Uniforms.Version));
        }
        if (IsFinished)
        {
            shownViews = nextViews;
            windowSize = (width, height);
            var before = framesHash;
            framesHash = frames.ToHashCode();
            if (framesHash != before) changes.Add(wholeWindow);
        }
        if (!shownViews.Exists(view => view.Frame == wholeWindow))
            foreach (var part in changes) GpuState.ClearWindow(part, height);
        foreach (var view in shownViews) DrawView(view, changes, height);
        GpuState.Restore();
    }

    void FreeUnused()
    {
        var now = Environment.TickCount64;
        foreach (var camera in cameras)
            if (IsDrawing(camera) && renderers.TryGetValue(camera, out var renderer)) renderer.LastUse = now;
        var match = cameras.Find(camera => camera.IsCoveredUntilFinished && FillsWindow(camera))?.Scene;
        foreach (var (camera, renderer) in renderers)
        {
            // During a match, the views of all other scenes are freed at once: a match takes longer than they would be kept.
            var isOfOtherScene = match is not null && camera.Scene != match && camera.DisplayElement is null && renderer.LastUse != now;
            if (!camera.IsDestroyed && !isOfOtherScene && now - renderer.LastUse < UnusedViewLifetime) continue;
            renderer.Dispose();
            renderers.Remove(camera); // allowed while enumerating a dictionary
            shownViews.RemoveAll(view => view.Renderer == renderer);
            if (camera.DisplayElement is not null) camera.SetTexture(null);
        }
        // During a match, the shared target keeps unused memory, because the map needs it again after each question. Only the map's camera has
        // IsCoveredUntilFinished.
        if (!renderers.Keys.Any(camera => camera.IsCoveredUntilFinished)) sharedTarget.FreeUnused(UnusedTargetLifetime);
        targetPool.FreeUnused(UnusedTargetLifetime);
        GpuDeletionQueue.Clear();
    }

    /// <summary>Adopts a quality level that the player has changed. Everything is then drawn again.</summary>
    void ApplyQuality()
    {
        if (Quality == Quality.Current) return;
        Quality = Quality.Current;
        shaders = new(Quality);
        InvalidateAll();
    }

    public void InvalidateAll()
    {
        foreach (var (camera, renderer) in renderers)
        {
            renderer.Dispose();
            if (camera.DisplayElement is not null) camera.SetTexture(null); // the element that shows it may be drawn before there is a new texture
        }
        renderers.Clear();
        shownViews.Clear();
        sharedTarget.Dispose();
        targetPool.Dispose();
        sharedTarget = new(Quality.Samples);
        targetPool = new(Quality.Samples);
        shownHash = 0;
    }

    /// <summary>Texture with a camera's last finished view; null if there is none.</summary>
    public GpuTexture? GetTexture(Camera3D camera) => renderers.GetValueOrDefault(camera)?.Texture;

    /// <summary>
    /// Whether the camera draws at present. A camera for an element of the user interface draws only while the element is visible and has a size.
    /// </summary>
    static bool IsDrawing(Camera3D camera)
    {
        if (!camera.Enabled) return false;
        if (camera.DisplayElement is null) return true;
        return camera.DisplayElement.Active && camera.TextureSize is { Width: > 0, Height: > 0 };
    }

    static bool FillsWindow(Camera3D camera) => camera.DisplayElement is null && IsDrawing(camera);

    internal static bool IsDrawable(Model3D model) => model is { Mesh: not null, Material: not null, IsBroken: false };

    static SKRectI GetFrame(Camera3D camera, int width, int height)
    {
        if (camera is { DisplayElement: not null, TextureSize: { } size }) return SKRectI.Create(size.Width, size.Height);
        var viewport = camera.Viewport;
        var (wide, high) = (Math.Max(1, (int)(viewport.Z * width)), Math.Max(1, (int)(viewport.W * height)));
        return SKRectI.Create((int)(viewport.X * width), height - (int)((1 - viewport.Y - viewport.W) * height) - high, wide, high);
    }

    /// <summary>Draws parts of a finished view into the window.</summary>
    void DrawView(View view, DirtyRegion parts, int height)
    {
        var texture = view.Renderer.Texture!;
        var glow = Quality.Bloom ? (bloom ??= new Bloom(shaders)).Render(texture) : null;
        GpuState.Use2D();
        var program = glow is null ? shaders.GetScreenProgram("window.frag") : shaders.GetScreenProgram("window.frag", "GLOW");
        program.Use();
        (view.Lighting ?? LightingSettings.Plain).Uniforms.Apply(program);
        program.Set("picture", texture);
        if (glow is not null) program.Set("glow", glow);
        foreach (var part in parts)
        {
            GpuState.UseWindow(view.Frame, part, height);
            Meshes.Screen.OnGpu.Draw();
        }
    }

    /// <summary>Updates the lists of models and cameras if the scene tree has changed.</summary>
    void UpdateLists()
    {
        if (listedVersion == world.Version) return;
        listedVersion = world.Version;
        models.Clear();
        cameras.Clear();
        preloadingCameras.Clear();
        foreach (var scene in world.Scenes.Append(world.PersistentScene)) UpdateLists(scene.Root);
        var overlays = cameras.SelectMany(c => c.Overlays).ToHashSet();
        cameras.RemoveAll(c => overlays.Contains(c));
    }

    void UpdateLists(Node node)
    {
        if (node is Camera3D { Active: false, PreloadQueue.Count: > 0 } preloading) preloadingCameras.Add(preloading);
        if (!node.Active) return;
        if (node is Model3D model) models.Add(model);
        else if (node is Camera3D camera) cameras.Add(camera);
        foreach (var child in node.Children) UpdateLists(child);
    }
}
