using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Engine;

/// <summary>Bloom effect: makes very bright parts of a view glow.</summary>
sealed class Bloom(ShaderCache shaders) : IDisposable
{
    TextureTarget? a, b;

    /// <summary>Returns a small, blurred texture that contains only the bright parts of the view.</summary>
    public GpuTexture Render(GpuTexture view)
    {
        int width = Math.Max(1, view.Width / 4), height = Math.Max(1, view.Height / 4);
        if (a is null || b is null || a.Texture.Width != width || a.Texture.Height != height)
        {
            Dispose();
            (a, b) = (new TextureTarget(width, height), new TextureTarget(width, height));
        }
        ApplyShader("bright.frag", view, a, new(1f / view.Width, 1f / view.Height));
        for (var spread = 1.3f; spread < 3; spread *= 2)
        {
            ApplyShader("blur.frag", a.Texture, b, new(spread / width, 0));
            ApplyShader("blur.frag", b.Texture, a, new(0, spread / height));
        }
        return a.Texture;
    }

    public void Dispose()
    {
        a?.Dispose();
        b?.Dispose();
    }

    void ApplyShader(string shader, GpuTexture from, TextureTarget to, Vector2 texel)
    {
        to.Begin();
        GpuState.Use2D();
        var program = shaders.GetScreenProgram(shader);
        program.Use();
        program.Set("picture", from);
        program.Set("texel", texel);
        Meshes.Screen.OnGpu.Draw();
    }
}
