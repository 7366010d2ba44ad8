using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Engine;

/// <summary>The surfaces that the engine itself knows.</summary>
public static class Materials
{
    /// <summary>For everything built by masons and sculptors. Each object may bring its own "tint".</summary>
    public static Material Solid(float brightness = 1, Texture? painted = null, bool bothSides = false, bool moves = false)
    {
        List<string> words = [];
        if (painted is not null) words.Add("PAINTED");
        var material = new Material(new Shading("solid.vert", "solid.frag") { Words = words, BothSides = bothSides, Moves = moves, LightsCorners = painted is null });
        material.Values.Set("grain", Patterns.Layers);
        material.Values.Set("tint", Vector3.One);
        material.Values.Set("brightness", brightness);
        if (painted is not null) material.Values.Set("painted", painted);
        return material;
    }

    /// <summary>For painted pictures in the world: signs, circles on the ground, texts. Each object may bring its own "picture" and "tint".</summary>
    public static Material Picture(Texture picture)
    {
        var material = new Material(new Shading("picture.vert", "picture.frag") { Mix = Mix.Premultiplied, CastsShadow = false });
        material.Values.Set("picture", picture);
        material.Values.Set("tint", Vector4.One);
        return material;
    }
}
