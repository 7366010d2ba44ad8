using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>
/// Draws the view of one camera. It keeps a drawing of all models that don't move, adds the moving ones, and redraws only the parts that have
/// changed.
/// </summary>
/// <param name="sharedTarget">Render target in which all cameras combine static and moving models.</param>
/// <param name="targetPool">Provides the render target that keeps the drawing of the static models.</param>
sealed class CameraRenderer(ShaderCache shaders, Quality quality, MultisampledTarget sharedTarget, RenderTargetPool targetPool) : IDisposable
{
    /// <summary>
    /// How often the drawing of static models over several frames can be interrupted by changes of the scene. After that, they are drawn in one
    /// frame.
    /// </summary>
    const int MaxSpreadAttempts = 3;

    readonly DirtyViewRegion changes = [];

    /// <summary>Static models that remain to be drawn, when their drawing is spread over several frames.</summary>
    readonly Queue<Model3D> pendingModels = [];
    /// <summary>Hash of the view that is being drawn over several frames.</summary>
    int pendingHash;

    /// <summary>Number of attempts to draw all static models over several frames; 0 again after a success.</summary>
    int spreadAttempts;

    /// <summary>Whether the static models were drawn again, but the finished view doesn't contain them yet.</summary>
    bool hasNewStaticModels;
    MultisampledTarget? staticTarget;
    TextureTarget? finishedView;
    (int Width, int Height) viewSize;
    ShadowMap? staticShadows, movingShadows;
    ModelChangeTracker staticTracker = new(), viewTracker = new();
    int shadowHash;

    /// <summary>When the camera was last in use, as a value of Environment.TickCount64.</summary>
    public long LastUse = Environment.TickCount64;

    /// <summary>Texture that receives each finished view; null until it is allocated.</summary>
    public GpuTexture? Texture => finishedView?.Texture;

    public bool HasSize(int width, int height) => Texture is { } known && known.Width == width && known.Height == height;

    /// <summary>
    /// Updates the view, including the cameras that draw on top of this one. Returns the parts of the texture that have changed, or null if the
    /// view isn't finished yet.
    /// </summary>
    /// <param name="budget">
    /// Time limit. The rest is drawn in later calls; until then the texture keeps the old view. Must be endless at quality levels with shadows,
    /// because shadows can't be drawn over several frames.
    /// </param>
    public DirtyViewRegion? Update(Camera3D camera, IReadOnlyList<Model3D> models, int width, int height, float time, FrameBudget budget)
    {
        if (!AllocateTargets(width, height, budget)) return null;
        changes.Clear();
        var mainView = RenderView.Create(camera, models, width, height, time);
        List<RenderView> overlays =
        [
            .. camera.Overlays.Where(overlay => overlay.Enabled && overlay.Active).Select(overlay => RenderView.Create(overlay, models, width, height, time)),
        ];
        if (!budget.IsEndless)
        {
            var isUploaded = overlays.Prepend(mainView).SelectMany(view => view.Models).All(model => model.TryUpload(budget));
            if (!isUploaded) return null;
        }
        var staticModels = mainView.Models.Where(model => model.IsStatic).ToList();
        var moving = mainView.Models.Where(model => !model.IsStatic).ToList();
        if (!UpdateStaticModels(camera, mainView, staticModels, budget)) return null;
        if (hasNewStaticModels)
        {
            if (!budget.IsEndless && !sharedTarget.Allocate(width, height, budget)) return null;
            changes.Add(ViewRect.Whole);
        }
        hasNewStaticModels = false;

        List<(RenderView View, Model3D Model)> movingModels =
        [
            .. moving.Select(model => (mainView, model)),
            .. overlays.SelectMany(overlay => overlay.Models.Select(model => (overlay, model))),
        ];
        var hash = new HashCode();
        hash.Add(HashCode.Combine(camera.Dim, mainView.LookHash));
        foreach (var view in overlays) hash.Add(view.LookHash);
        if (quality.Shadows) hash.Add(ComputeLookHash(movingModels.Select(entry => entry.Model))); // their shadows can fall anywhere
        viewTracker.Compare(movingModels, hash.ToHashCode(), changes);
        changes.Simplify();
        foreach (var part in changes)
        {
            sharedTarget.Prepare(width, height, part.ToTargetPixels(width, height));
            staticTarget!.CopyTo(sharedTarget);
            DrawMoving(mainView, staticModels, viewTracker.FindModels(part, moving));
            Darken(camera.Dim);
            foreach (var view in overlays)
            {
                sharedTarget.Begin();
                sharedTarget.ClearDepth();
                DrawMoving(view, [], viewTracker.FindModels(part, view.Models));
            }
            sharedTarget.CopyTo(finishedView!);
        }
        return changes;
    }

    /// <summary>
    /// Prepares a hidden part of the scene that the camera will soon show: allocates memory, uploads meshes and textures, and compiles shaders.
    /// Returns whether all is done.
    /// </summary>
    public bool Preload(Camera3D camera, Node hiddenPart, int width, int height, FrameBudget budget)
    {
        var models = hiddenPart.Descendants().OfType<Model3D>().ToList();
        if (!AllocateTargets(width, height, budget)) return false;
        return models.All(model => model.TryUpload(budget)) && models.All(model => CompileShaders(camera, model, budget));
    }

    /// <summary>
    /// Draws a model invisibly if its material is new, so that the driver compiles the shaders now. Some drivers need a sixth of a second for
    /// it. Returns whether there is time left.
    /// </summary>
    bool CompileShaders(Camera3D camera, Model3D model, FrameBudget budget)
    {
        if (!WorldRenderer.IsDrawable(model) || model.FarMesh is not null || !shaders.TryAddMaterial(model.Material!)) return true;
        staticTarget!.LimitTo(default);
        new ModelRenderer(shaders, RenderView.Create(camera, [], viewSize.Width, viewSize.Height, time: 0), staticShadows).Draw(model);
        staticTarget.LimitTo(ViewRect.Whole.ToTargetPixels(viewSize.Width, viewSize.Height));
        return !budget.IsOver;
    }

    /// <summary>Allocates memory for a view of this size. Returns whether all is allocated and there is time left for drawing.</summary>
    bool AllocateTargets(int width, int height, FrameBudget budget)
    {
        if (HasSize(width, height)) return true;
        if (viewSize != (width, height))
        {
            ReleaseTargets();
            staticTarget = targetPool.Take(width, height);
            viewSize = (width, height);
        }
        if (!staticTarget!.Allocate(width, height, budget)) return false;
        // With a time limit, the shared target is allocated over several frames. Otherwise, the first drawing allocates it at once.
        if (!budget.IsEndless && !sharedTarget.Allocate(width, height, budget)) return false;
        staticTarget.Prepare(width, height);
        finishedView = new TextureTarget(width, height);
        staticTracker = new();
        viewTracker = new();
        pendingModels.Clear();
        return !budget.IsOver;
    }

    /// <summary>Redraws the models that don't move, where they have changed. Returns false if more calls are needed to finish.</summary>
    bool UpdateStaticModels(Camera3D camera, RenderView view, List<Model3D> staticModels, FrameBudget budget)
    {
        if (pendingModels.Count > 0)
        {
            if (pendingHash == ComputeLookHash(camera, view, staticModels)) return ContinueStaticModels(view, budget);
            pendingModels.Clear();
            staticTracker = new();
        }
        var time = quality.AnimatesDecoration && staticModels.Any(model => model.Material!.Shading.IsAnimated) ? view.Time : 0;
        var shadows = quality.Shadows ? UpdateStaticShadows(view, staticModels) : 0;
        staticTracker.Compare(staticModels.Select(model => (view, model)), HashCode.Combine(view.LookHash, camera.Background, time, shadows), changes);
        changes.Simplify();
        if (changes.Count == 0) return true;
        var isLarge = changes.Sum(part => part.Area) > ViewRect.Whole.Area * .4f;
        if (isLarge && !budget.IsEndless && spreadAttempts < MaxSpreadAttempts)
        {
            spreadAttempts++;
            return StartStaticModels(camera, view, staticModels, budget);
        }
        var renderer = new ModelRenderer(shaders, view, staticShadows);
        foreach (var part in changes)
        {
            staticTarget!.LimitTo(part.ToTargetPixels(Texture!.Width, Texture.Height));
            staticTarget.Clear(camera.Background);
            renderer.Draw(staticTracker.FindModels(part, staticModels));
        }
        spreadAttempts = 0;
        return true;
    }

    /// <summary>
    /// Begins to draw all static models again, spread over several frames. Returns whether all are drawn and there is time left in this frame.
    /// </summary>
    bool StartStaticModels(Camera3D camera, RenderView view, List<Model3D> staticModels, FrameBudget budget)
    {
        pendingHash = ComputeLookHash(camera, view, staticModels);
        staticTarget!.LimitTo(ViewRect.Whole.ToTargetPixels(Texture!.Width, Texture.Height));
        staticTarget.Clear(camera.Background);
        foreach (var model in ModelRenderer.SortForDrawing(staticModels, view)) pendingModels.Enqueue(model);
        return ContinueStaticModels(view, budget);
    }

    /// <summary>Draws the next static models until the time limit is reached. Returns whether all are drawn and there is time left.</summary>
    bool ContinueStaticModels(RenderView view, FrameBudget budget)
    {
        staticTarget!.Begin();
        var renderer = new ModelRenderer(shaders, view, null);
        while (pendingModels.TryDequeue(out var model))
        {
            renderer.Draw(model);
            if (budget.IsOver) break;
        }
        if (pendingModels.Count > 0) return false;
        hasNewStaticModels = true;
        spreadAttempts = 0;
        return !budget.IsOver;
    }

    static int ComputeLookHash(Camera3D camera, RenderView view, List<Model3D> staticModels) =>
        HashCode.Combine(view.LookHash, camera.Background, ComputeLookHash(staticModels));

    /// <summary>Updates the shadow map for models that don't move. Returns a hash that changes when their shadows may have changed.</summary>
    int UpdateStaticShadows(RenderView view, List<Model3D> staticModels)
    {
        var hash = HashCode.Combine(ComputeLookHash(staticModels), view.TowardsLight);
        if (staticShadows is not null && hash == shadowHash) return hash;
        shadowHash = hash;
        DrawShadowMap(staticShadows ??= new ShadowMap(quality.ShadowSize), view, staticModels);
        return hash;
    }

    static int ComputeLookHash(IEnumerable<Model3D> models)
    {
        var look = new HashCode();
        foreach (var model in models) look.Add(model.LookHash);
        return look.ToHashCode();
    }

    void DrawMoving(RenderView view, List<Model3D> staticModels, IReadOnlyCollection<Model3D> moving)
    {
        if (moving.Count == 0) return;
        if (quality.Shadows) DrawShadowMap(movingShadows ??= new ShadowMap(quality.ShadowSize / 2), view, moving);
        sharedTarget.Begin();
        var renderer = new ModelRenderer(shaders, view, movingShadows);
        if (quality.Shadows)
            foreach (var ground in staticModels.Where(model => model.ReceivesShadows)) renderer.Draw(ground, Pass.Shade);
        renderer.Draw(moving);
    }

    void DrawShadowMap(ShadowMap map, RenderView view, IReadOnlyCollection<Model3D> models)
    {
        var casters = models.Where(model => model.Material!.Shading.CastsShadow && float.IsFinite(model.BoundingSphere.Radius)).ToList();
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        foreach (var (at, radius) in casters.Select(model => model.BoundingSphere))
        {
            low = Vector3.Min(low, at - new Vector3(radius));
            high = Vector3.Max(high, at + new Vector3(radius));
        }
        var centre = Vector3.Zero;
        var shadowRadius = 1f;
        if (casters.Count > 0)
        {
            centre = (low + high) / 2;
            shadowRadius = casters.Select(model => model.BoundingSphere).Max(sphere => Vector3.Distance(sphere.Middle, centre) + sphere.Radius);
        }
        map.Begin(centre, shadowRadius, view.TowardsLight);
        var renderer = new ModelRenderer(shaders, view with { ViewProjection = map.View }, null);
        foreach (var model in casters) renderer.Draw(model, Pass.Depth);
    }

    /// <summary>Darkens the view, for example while the player can only watch.</summary>
    /// <param name="dim">0 for the original brightness, up to 1 for about half of it.</param>
    void Darken(float dim)
    {
        if (dim <= 0) return;
        sharedTarget.Begin();
        var program = shaders.GetScreenProgram("veil.frag");
        program.Use();
        program.Set("dim", dim);
        GpuState.Use2D(Blending.Shade);
        Meshes.Screen.OnGpu.Draw();
    }

    void ReleaseTargets()
    {
        if (staticTarget is not null) targetPool.Return(staticTarget);
        finishedView?.Dispose();
        staticTarget = null;
        finishedView = null;
        viewSize = default;
    }

    public void Dispose()
    {
        ReleaseTargets();
        staticShadows?.Dispose();
        movingShadows?.Dispose();
    }
}
