using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>
/// Draws the view of one camera. Models that don't move are drawn once and kept; moving ones are drawn in front of them. Only the changed parts of
/// the view are drawn again.
/// </summary>
/// <param name="canvas">Render target in which the view is put together; shared by all cameras.</param>
/// <param name="canvases">Pool that provides the render target for models that don't move.</param>
sealed class CameraRenderer(ShaderCache programs, Quality quality, MultisampledTarget canvas, RenderTargetPool canvases) : IDisposable
{
    /// <summary>
    /// Number of attempts to spread the drawing of static models over several frames. After that they are drawn at once, because constant changes
    /// would restart the work for ever.
    /// </summary>
    const int Beginnings = 3;

    readonly DirtyViewRegion changes = [];

    /// <summary>Static models that remain to be drawn, when their drawing is spread over several frames.</summary>
    readonly Queue<Model3D> missing = [];
    /// <summary>Hash of the view that is being drawn over several frames, and number of attempts so far.</summary>
    int begun, beginnings;

    /// <summary>Whether the static models were drawn again, but the finished view doesn't contain them yet.</summary>
    bool isOwed;
    MultisampledTarget? kept;
    TextureTarget? finished;
    (int Width, int Height) room;
    ShadowMap? stillShadows, movingShadows;
    ModelChangeTracker keptPicture = new(), picture = new();
    int shadowLook;

    /// <summary>When the camera was last in use, as a value of Environment.TickCount64.</summary>
    public long LastUse = Environment.TickCount64;

    /// <summary>Texture with the last finished view; null if there is none.</summary>
    public GpuTexture? Picture => finished?.Texture;

    public bool Fits(int width, int height) => Picture is { } known && known.Width == width && known.Height == height;

    /// <summary>Updates the view, including the cameras that draw on top of this one.</summary>
    /// <param name="budget">Time limit. What remains is drawn in later calls; until then the texture keeps the old view. Must be endless at quality levels with shadows.</param>
    /// <returns>The parts of the texture that have changed; null while the view isn't finished.</returns>
    public DirtyViewRegion? Update(Camera3D camera, IReadOnlyList<Model3D> all, int width, int height, float time, FrameBudget budget)
    {
        if (!Fit(width, height, budget)) return null;
        changes.Clear();
        var shot = RenderView.Of(camera, all, width, height, time);
        List<RenderView> over = [.. camera.Overlays.Where(o => o.Enabled && o.Active).Select(o => RenderView.Of(o, all, width, height, time))];
        if (!budget.IsEndless)
        {
            var isUploaded = over.Prepend(shot).SelectMany(s => s.Models).All(thing => thing.TryUpload(budget));
            if (!isUploaded) return null;
        }
        var still = shot.Models.Where(t => t.IsStatic).ToList();
        var moving = shot.Models.Where(t => !t.IsStatic).ToList();
        if (!KeepStill(camera, shot, still, budget)) return null;
        if (isOwed)
        {
            if (!budget.IsEndless && !canvas.Allocate(width, height, budget)) return null;
            changes.Add(ViewRect.Whole);
        }
        isOwed = false;

        List<(RenderView, Model3D)> live = [.. moving.Select(t => (shot, t)), .. over.SelectMany(o => o.Models.Select(t => (o, t)))];
        var around = new HashCode();
        around.Add(HashCode.Combine(camera.Dim, shot.LookHash));
        foreach (var view in over) around.Add(view.LookHash);
        if (quality.Shadows) around.Add(LookOf(live.Select(l => l.Item2))); // their shadows can fall anywhere
        picture.Compare(live, around.ToHashCode(), changes);
        changes.Simplify();
        foreach (var patch in changes)
        {
            canvas.Open(width, height, patch.In(width, height));
            kept!.CopyTo(canvas);
            DrawMoving(shot, still, picture.Within(patch, moving));
            Veil(camera.Dim);
            foreach (var view in over)
            {
                canvas.Begin();
                canvas.ClearDepth();
                DrawMoving(view, [], picture.Within(patch, view.Models));
            }
            canvas.CopyTo(finished!);
        }
        return changes;
    }

    /// <summary>
    /// Prepares a hidden part of the scene that the camera will soon show: allocates memory, uploads meshes and textures, and compiles shaders.
    /// </summary>
    /// <returns>Whether everything is prepared.</returns>
    public bool Preload(Camera3D camera, Node place, int width, int height, FrameBudget budget)
    {
        var things = place.Descendants().OfType<Model3D>().ToList();
        if (!Fit(width, height, budget)) return false;
        return things.All(thing => thing.TryUpload(budget)) && things.All(thing => Rehearse(camera, thing, budget));
    }

    /// <summary>
    /// Draws a model invisibly if its material is new, so that the driver compiles the shader now. Some drivers need a sixth of a second for it.
    /// </summary>
    /// <returns>Whether there is time left.</returns>
    bool Rehearse(Camera3D camera, Model3D thing, FrameBudget budget)
    {
        if (!WorldRenderer.IsSeen(thing) || thing.FarMesh is not null || !programs.Meet(thing.Material!)) return true;
        kept!.LimitTo(default);
        new ModelRenderer(programs, RenderView.Of(camera, [], room.Width, room.Height, time: 0), stillShadows).Draw(thing);
        kept.LimitTo(ViewRect.Whole.In(room.Width, room.Height));
        return !budget.IsOver;
    }

    /// <summary>Allocates memory for a view of this size.</summary>
    /// <returns>Whether all memory is allocated and there is time left for drawing.</returns>
    bool Fit(int width, int height, FrameBudget budget)
    {
        if (Fits(width, height)) return true;
        if (room != (width, height))
        {
            Forget();
            kept = canvases.Take(width, height);
            room = (width, height);
        }
        if (!kept!.Allocate(width, height, budget)) return false;
        if (!budget.IsEndless && !canvas.Allocate(width, height, budget)) return false; // the first drawing needs the full size
        kept.Open(width, height);
        finished = new TextureTarget(width, height);
        keptPicture = new();
        picture = new();
        missing.Clear();
        return !budget.IsOver;
    }

    /// <summary>Updates the drawing of all static models.</summary>
    /// <returns>Whether it is complete.</returns>
    bool KeepStill(Camera3D camera, RenderView shot, List<Model3D> still, FrameBudget budget)
    {
        if (missing.Count > 0)
        {
            if (begun == LookOf(camera, shot, still)) return GoOn(shot, budget);
            missing.Clear();
            keptPicture = new();
        }
        var time = quality.AnimatesDecoration && still.Any(t => t.Material!.Shading.IsAnimated) ? shot.Time : 0;
        var shadows = quality.Shadows ? ShadowsOf(shot, still) : 0;
        keptPicture.Compare(still.Select(t => (shot, t)), HashCode.Combine(shot.LookHash, camera.Background, time, shadows), changes);
        changes.Simplify();
        if (changes.Count == 0) return true;
        var isLarge = changes.Sum(patch => patch.Area) > ViewRect.Whole.Area * .4f;
        if (isLarge && !budget.IsEndless && beginnings < Beginnings)
        {
            beginnings++;
            return Begin(camera, shot, still, budget);
        }
        var brush = new ModelRenderer(programs, shot, stillShadows);
        foreach (var patch in changes)
        {
            kept!.LimitTo(patch.In(Picture!.Width, Picture.Height));
            kept.Clear(camera.Background);
            brush.Draw(keptPicture.Within(patch, still));
        }
        beginnings = 0;
        return true;
    }

    bool Begin(Camera3D camera, RenderView shot, List<Model3D> still, FrameBudget budget)
    {
        begun = LookOf(camera, shot, still);
        kept!.LimitTo(ViewRect.Whole.In(Picture!.Width, Picture.Height));
        kept.Clear(camera.Background);
        foreach (var thing in ModelRenderer.InOrder(still, shot)) missing.Enqueue(thing);
        return GoOn(shot, budget);
    }

    bool GoOn(RenderView shot, FrameBudget budget)
    {
        kept!.Begin();
        var brush = new ModelRenderer(programs, shot, null);
        while (missing.TryDequeue(out var thing))
        {
            brush.Draw(thing);
            if (budget.IsOver) break;
        }
        if (missing.Count > 0) return false;
        isOwed = true;
        beginnings = 0;
        return !budget.IsOver;
    }

    static int LookOf(Camera3D camera, RenderView shot, List<Model3D> still) => HashCode.Combine(shot.LookHash, camera.Background, LookOf(still));

    /// <summary>Updates the shadow map for models that don't move. Returns a hash that changes when their shadows may have changed.</summary>
    int ShadowsOf(RenderView shot, List<Model3D> still)
    {
        var now = HashCode.Combine(LookOf(still), shot.TowardsLight);
        if (stillShadows is not null && now == shadowLook) return now;
        shadowLook = now;
        ThrowShadows(stillShadows ??= new ShadowMap(quality.ShadowSize), shot, still);
        return now;
    }

    static int LookOf(IEnumerable<Model3D> things)
    {
        var look = new HashCode();
        foreach (var thing in things) look.Add(thing.LookHash);
        return look.ToHashCode();
    }

    void DrawMoving(RenderView shot, List<Model3D> still, IReadOnlyCollection<Model3D> moving)
    {
        if (moving.Count == 0) return;
        if (quality.Shadows) ThrowShadows(movingShadows ??= new ShadowMap(quality.ShadowSize / 2), shot, moving);
        canvas.Begin();
        var brush = new ModelRenderer(programs, shot, movingShadows);
        if (quality.Shadows)
            foreach (var ground in still.Where(t => t.ReceivesShadows)) brush.Draw(ground, Pass.Shade);
        brush.Draw(moving);
    }

    void ThrowShadows(ShadowMap map, RenderView shot, IReadOnlyCollection<Model3D> things)
    {
        var throwing = things.Where(t => t.Material!.Shading.CastsShadow && float.IsFinite(t.BoundingSphere.Radius)).ToList();
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        foreach (var (at, radius) in throwing.Select(t => t.BoundingSphere))
        {
            low = Vector3.Min(low, at - new Vector3(radius));
            high = Vector3.Max(high, at + new Vector3(radius));
        }
        var middle = Vector3.Zero;
        var reach = 1f;
        if (throwing.Count > 0)
        {
            middle = (low + high) / 2;
            reach = throwing.Select(t => t.BoundingSphere).Max(t => Vector3.Distance(t.Middle, middle) + t.Radius);
        }
        map.Begin(middle, reach, shot.TowardsLight);
        var brush = new ModelRenderer(programs, shot with { ViewProjection = map.View }, null);
        foreach (var thing in throwing) brush.Draw(thing, Pass.Depth);
    }

    /// <summary>Darkens the view, for example while the player can only watch.</summary>
    void Veil(float dim)
    {
        if (dim <= 0) return;
        canvas.Begin();
        var program = programs.Screen("veil.frag");
        program.Use();
        program.Set("dim", dim);
        GpuState.Use2D(Blending.Shade);
        Meshes.Screen.OnGpu.Draw();
    }

    void Forget()
    {
        if (kept is not null) canvases.Return(kept);
        finished?.Dispose();
        kept = null;
        finished = null;
        room = default;
    }

    public void Dispose()
    {
        Forget();
        stillShadows?.Dispose();
        movingShadows?.Dispose();
    }
}
