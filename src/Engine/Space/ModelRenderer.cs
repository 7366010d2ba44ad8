using System.Diagnostics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Draws 3D models for one view of a camera, with shadows from one shadow map.</summary>
sealed class ModelRenderer(ShaderCache shaders, RenderView view, ShadowMap? shadows)
{
    readonly HashSet<ShaderProgram> preparedPrograms = [];

    public void Draw(IReadOnlyCollection<Model3D> models)
    {
        foreach (var model in SortForDrawing(models, view)) Draw(model);
    }

    /// <summary>
    /// Returns the models in drawing order: opaque ones first, from near to far, because hidden pixels then cost little; then transparent ones, from
    /// far to near.
    /// </summary>
    public static IEnumerable<Model3D> SortForDrawing(IReadOnlyCollection<Model3D> models, RenderView view) =>
        models.Where(IsOpaque).OrderBy(view.GetSquaredDistance).Concat(models.Where(model => !IsOpaque(model)).OrderByDescending(view.GetSquaredDistance));

    /// <summary>Draws a model, and the line around it if it has one.</summary>
    public void Draw(Model3D model)
    {
        Draw(model, Pass.Colour);
        if (model.Outline.W > 0 && IsOpaque(model)) Draw(model, Pass.Outline);
    }

    /// <summary>Draws one render pass of a model. If that fails, for example because of a shader error, the model is reported and not drawn again.</summary>
    public void Draw(Model3D model, Pass pass)
    {
        if (model.IsBroken) return;
        try
        {
            DrawUnguarded(model, pass);
        }
        catch (Exception fault)
        {
            model.IsBroken = true;
            World.Report(fault, $"drawing '{model.Path}'");
        }
    }

    /// <summary>Draws a model without handling exceptions.</summary>
    void DrawUnguarded(Model3D model, Pass pass)
    {
        var material = model.Material!;
        var mesh = ChooseMesh(model, pass);
        var mayLightVertices = pass == Pass.Colour && material.Shading.SupportsVertexLighting;
        var lightsVertices = mayLightVertices && view.PixelsPerTriangle(model, mesh) < shaders.Quality.VertexLightingThreshold;
        var program = shaders.GetProgram(material.Shading, pass, lightsVertices);
        program.Use();
        if (preparedPrograms.Add(program)) SetViewUniforms(program);
        CheckUniforms(model, material);
        material.Uniforms.Apply(program);
        model.Uniforms.Apply(program);
        var matrix = model.WorldMatrix;
        program.Set("model", matrix);
        if (pass == Pass.Outline)
        {
            program.Set("outlineColour", model.Outline);
            program.Set("outlineWidth", model.OutlineWidth * 2 / 720);
        }
        SetGpuState(material.Shading, pass);
        GpuState.SetMirrored(matrix.GetDeterminant() < 0);

        var (from, count) = mesh == model.Mesh ? model.IndexRange.GetOffsetAndLength(mesh.IndexCount) : (0, mesh.IndexCount);
        mesh.OnGpu.Draw(from, count);
    }

    /// <summary>Chooses a simpler mesh, if there is one, for shadows and for distant models.</summary>
    Mesh ChooseMesh(Model3D model, Pass pass)
    {
        if (pass == Pass.Depth && model.ShadowMesh is { } shadowMesh) return shadowMesh;
        if (model.FarMesh is { } farMesh && view.PixelsPerTriangle(model, model.Mesh!) < 1) return farMesh;
        return model.Mesh!;
    }

    static bool IsOpaque(Model3D model) => model.Material!.Shading.Mix == Blending.Cover;

    static void SetGpuState(Shading shading, Pass pass)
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
    void SetViewUniforms(ShaderProgram program)
    {
        program.Set("viewProjection", view.ViewProjection);
        program.Set("eye", view.Eye);
        program.Set("time", view.Time);
        (view.Light?.Lighting ?? LightingSettings.Plain).Uniforms.Apply(program);
        program.Set("keyStrength", view.Light?.Intensity ?? 1);
        if (shadows is null) return;
        program.Set("lightProjection", shadows.View);
        program.Set("shadowMap", shadows.DepthTexture);
        program.Set("shadowSize", (float)shadows.DepthTexture.Width);
        program.Set("shadowBias", shadows.Bias);
    }

    /// <summary>
    /// Checks that the material has a default for each shader uniform that the model sets. Otherwise, the model's value would also apply to models
    /// that are drawn after it.
    /// </summary>
    [Conditional("DEBUG")]
    static void CheckUniforms(Model3D model, Material material)
    {
        var missing = model.Uniforms.Names.FirstOrDefault(name => !material.Uniforms.Names.Contains(name));
        if (missing is null) return;
        throw new InvalidOperationException($"'{model.Path}' sets the shader value \"{missing}\", so its material needs a default for it.");
    }
}
