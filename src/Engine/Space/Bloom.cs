using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Bloom effect: makes very bright parts of a view glow.</summary>
sealed class Bloom(ShaderCache programs) : IDisposable
{
    TextureTarget? a, b;

    /// <summary>Returns a small, blurred texture that contains only the bright parts.</summary>
    public GpuTexture Of(GpuTexture picture)
    {
        int width = Math.Max(1, picture.Width / 4), height = Math.Max(1, picture.Height / 4);
        if (a is null || b is null || a.Texture.Width != width || a.Texture.Height != height)
        {
            Dispose();
            (a, b) = (new TextureTarget(width, height), new TextureTarget(width, height));
        }
        Step("bright.frag", picture, a, new(1f / picture.Width, 1f / picture.Height));
        for (var wide = 1.3f; wide < 3; wide *= 2)
        {
            Step("blur.frag", a.Texture, b, new(wide / width, 0));
            Step("blur.frag", b.Texture, a, new(0, wide / height));
        }
        return a.Texture;
    }

    public void Dispose()
    {
        a?.Dispose();
        b?.Dispose();
    }

    void Step(string shader, GpuTexture from, TextureTarget to, Vector2 texel)
    {
        to.Begin();
        GpuState.Use2D();
        var program = programs.Screen(shader);
        program.Use();
        program.Set("picture", from);
        program.Set("texel", texel);
        Meshes.Screen.OnGpu.Draw();
    }
}
