using System.Diagnostics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Draws 3D models for one view of a camera, with shadows from one shadow map.</summary>
sealed class ModelRenderer(ShaderCache programs, RenderView shot, ShadowMap? shadows)
{
    readonly HashSet<ShaderProgram> ready = [];

    public void Draw(IReadOnlyCollection<Model3D> things)
    {
        foreach (var thing in InOrder(things, shot)) Draw(thing);
    }

    /// <summary>
    /// Returns the models in drawing order: opaque ones first, from near to far, because hidden pixels then cost little; then transparent ones, from
    /// far to near.
    /// </summary>
    public static IEnumerable<Model3D> InOrder(IReadOnlyCollection<Model3D> things, RenderView shot) =>
        things.Where(IsSolid).OrderBy(shot.Distance).Concat(things.Where(t => !IsSolid(t)).OrderByDescending(shot.Distance));

    /// <summary>Draws a model, and the line around it if it has one.</summary>
    public void Draw(Model3D thing)
    {
        Draw(thing, Pass.Colour);
        if (thing.Outline.W > 0 && IsSolid(thing)) Draw(thing, Pass.Outline);
    }

    /// <summary>Draws one render pass of a model. If that fails, for example because of a shader error, the model is reported and not drawn again.</summary>
    public void Draw(Model3D thing, Pass pass)
    {
        if (thing.IsBroken) return;
        try
        {
            Paint(thing, pass);
        }
        catch (Exception fault)
        {
            thing.IsBroken = true;
            World.Report(fault, $"drawing '{thing.Path}'");
        }
    }

    void Paint(Model3D thing, Pass pass)
    {
        var material = thing.Material!;
        var mesh = Mesh(thing, pass);
        var mayLightVertices = pass == Pass.Colour && material.Shading.SupportsVertexLighting;
        var lightsVertices = mayLightVertices && shot.PixelsPerTriangle(thing, mesh) < programs.Quality.FineTriangles;
        var program = programs.For(material.Shading, pass, lightsVertices);
        program.Use();
        if (ready.Add(program)) Introduce(program);
        CheckValues(thing, material);
        material.Uniforms.Apply(program);
        thing.Uniforms.Apply(program);
        var place = thing.WorldMatrix;
        program.Set("model", place);
        if (pass == Pass.Outline)
        {
            program.Set("outlineColour", thing.Outline);
            program.Set("outlineWidth", thing.OutlineWidth * 2 / 720);
        }
        Switch(material.Shading, pass);
        GpuState.Mirrored(place.GetDeterminant() < 0);

        var (from, count) = mesh == thing.Mesh ? thing.IndexRange.GetOffsetAndLength(mesh.IndexCount) : (0, mesh.IndexCount);
        mesh.OnGpu.Draw(from, count);
    }

    /// <summary>Chooses a simpler mesh, if there is one, for shadows and for distant models.</summary>
    Mesh Mesh(Model3D thing, Pass pass)
    {
        if (pass == Pass.Depth && thing.ShadowMesh is { } rough) return rough;
        if (thing.FarMesh is { } far && shot.PixelsPerTriangle(thing, thing.Mesh!) < 1) return far;
        return thing.Mesh!;
    }

    static bool IsSolid(Model3D thing) => thing.Material!.Shading.Mix == Blending.Cover;

    static void Switch(Shading shading, Pass pass)
    {
        switch (pass)
        {
            case Pass.Depth: GpuState.UseDoubleSided(); break;
            case Pass.Shade: GpuState.UseTransparent(Blending.Shade); break;
            case Pass.Outline: GpuState.UseBackFaces(); break;
            case Pass.Colour when shading.Mix != Blending.Cover: GpuState.UseTransparent(shading.Mix); break;
            case Pass.Colour when shading.DoubleSided: GpuState.UseDoubleSided(); break;
            default: GpuState.UseOpaque(); break;
        }
    }

    /// <summary>Sets the uniforms that are the same for all models of this view, such as camera and light.</summary>
    void Introduce(ShaderProgram program)
    {
        program.Set("viewProjection", shot.ViewProjection);
        program.Set("eye", shot.Eye);
        program.Set("time", shot.Time);
        (shot.Light?.Mood ?? Mood.Plain).Uniforms.Apply(program);
        program.Set("keyStrength", shot.Light?.Intensity ?? 1);
        if (shadows is null) return;
        program.Set("lightProjection", shadows.View);
        program.Set("shadowMap", shadows.Depths);
        program.Set("shadowSize", (float)shadows.Depths.Width);
        program.Set("shadowBias", shadows.Bias);
    }

    /// <summary>
    /// Checks that the material has a default for each shader value that the model sets. Without one, the value would also apply to models drawn
    /// later.
    /// </summary>
    [Conditional("DEBUG")]
    static void CheckValues(Model3D thing, Material material)
    {
        var missing = thing.Uniforms.Names.FirstOrDefault(name => !material.Uniforms.Names.Contains(name));
        if (missing is null) return;
        throw new InvalidOperationException($"'{thing.Path}' has a value \"{missing}\" of its own, so its material needs one for all others.");
    }
}
