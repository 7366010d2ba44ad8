using System.Diagnostics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Draws models as one shot sees them, with the shadows of one map on them.</summary>
sealed class Brush(Programs programs, Shot shot, ShadowMap? shadows)
{
    readonly HashSet<ShaderProgram> ready = [];

    public void Draw(IReadOnlyCollection<Model3D> things)
    {
        foreach (var thing in InOrder(things, shot)) Draw(thing);
    }

    /// <summary>
    /// Solid things first, the nearest before the others, so that little is drawn in vain; then what is seen through, from
    /// behind.
    /// </summary>
    public static IEnumerable<Model3D> InOrder(IReadOnlyCollection<Model3D> things, Shot shot) =>
        things.Where(IsSolid).OrderBy(shot.Distance).Concat(things.Where(t => !IsSolid(t)).OrderByDescending(shot.Distance));

    /// <summary>One thing with the line around it.</summary>
    public void Draw(Model3D thing)
    {
        Draw(thing, Pass.Colour);
        if (thing.Outline.W > 0 && IsSolid(thing)) Draw(thing, Pass.Outline);
    }

    /// <summary>What can't be drawn, such as for a shader with errors, is named once and left out.</summary>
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
        var fine = pass == Pass.Colour && material.Shading.LightsCorners && shot.PixelsPerTriangle(thing, mesh) < programs.Quality.FineTriangles;
        var program = programs.For(material.Shading, pass, fine);
        program.Use();
        if (ready.Add(program)) Introduce(program);
        CheckValues(thing, material);
        material.Values.Apply(program);
        thing.Values.Apply(program);
        var place = thing.Place;
        program.Set("model", place);
        if (pass == Pass.Outline)
        {
            program.Set("outlineColour", thing.Outline);
            program.Set("outlineWidth", thing.OutlineWidth * 2 / 720);
        }
        Switch(material.Shading, pass);
        GpuState.Mirrored(place.GetDeterminant() < 0);

        var (from, count) = mesh == thing.Mesh ? thing.Corners.GetOffsetAndLength(mesh.Corners) : (0, mesh.Corners);
        mesh.OnCard.Draw(from, count);
    }

    /// <summary>From far away, and for shadows, a rougher shape does.</summary>
    Mesh Mesh(Model3D thing, Pass pass) =>
        pass == Pass.Depth && thing.ShadowMesh is { } rough ? rough
        : thing.FarMesh is { } far && shot.PixelsPerTriangle(thing, thing.Mesh!) < 1 ? far
        : thing.Mesh!;

    static bool IsSolid(Model3D thing) => thing.Material!.Shading.Mix == Mix.Cover;

    static void Switch(Shading shading, Pass pass)
    {
        switch (pass)
        {
            case Pass.Depth: GpuState.Sheets(); break;
            case Pass.Shade: GpuState.SeeThrough(Mix.Shade); break;
            case Pass.Outline: GpuState.BackSides(); break;
            case Pass.Colour when shading.Mix != Mix.Cover: GpuState.SeeThrough(shading.Mix); break;
            case Pass.Colour when shading.BothSides: GpuState.Sheets(); break;
            default: GpuState.Solid(); break;
        }
    }

    /// <summary>What is the same for everything in this shot.</summary>
    void Introduce(ShaderProgram program)
    {
        program.Set("viewProjection", shot.View);
        program.Set("eye", shot.Eye);
        program.Set("time", shot.Time);
        (shot.Light?.Mood ?? Mood.Plain).Values.Apply(program);
        program.Set("keyStrength", shot.Light?.Intensity ?? 1);
        if (shadows is null) return;
        program.Set("lightProjection", shadows.View);
        program.Set("shadowMap", shadows.Depths);
        program.Set("shadowSize", (float)shadows.Depths.Width);
        program.Set("shadowBias", shadows.Bias);
    }

    /// <summary>A value that only some objects have would stay on those drawn after them.</summary>
    [Conditional("DEBUG")]
    static void CheckValues(Model3D thing, Material material)
    {
        foreach (var name in thing.Values.Names)
            if (!material.Values.Names.Contains(name)) throw new InvalidOperationException($"'{thing.Path}' has a value \"{name}\" of its own, so its material needs one for all others.");
    }
}
