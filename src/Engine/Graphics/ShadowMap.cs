using System.Numerics;

namespace Vexillora.Engine.Graphics;

/// <summary>A shadow map: depths as seen from a light, by which shaders find out whether a point is in shadow.</summary>
public sealed unsafe class ShadowMap : IDisposable
{
    readonly uint framebuffer;
    readonly int size;

    public ShadowMap(int size)
    {
        this.size = size;
        DepthTexture = new GpuTexture(size, size, TextureKind.Shadows, TextureUse.Smooth);
        framebuffer = TextureTarget.CreateFramebuffer();
        Gl.FramebufferTexture2D(Gl.FramebufferBoth, Gl.DepthAttachment, Gl.Texture2D, DepthTexture.Id, 0);
        Gl.DrawBuffer(Gl.Zero);
        Gl.ReadBuffer(Gl.Zero);
        Gl.BindFramebuffer(Gl.FramebufferBoth, 0);
    }

    public GpuTexture DepthTexture { get; }

    /// <summary>Matrix from world coordinates to the shadow map.</summary>
    public Matrix4x4 View { get; private set; } = Matrix4x4.Identity;

    /// <summary>
    /// Depth bias that keeps surfaces from shading themselves: 2.8 centimetres or four texels, whichever is more, as a fraction of the depth range.
    /// </summary>
    public float Bias { get; private set; }

    /// <summary>
    /// Starts drawing the shadow map. The next objects cast shadows if they are within <paramref name="radius"/> metres of
    /// <paramref name="centre"/>.
    /// </summary>
    public void Begin(Vector3 centre, float radius, Vector3 towardsLight)
    {
        View = Matrix4x4.CreateLookAt(centre + towardsLight * radius * 2, centre, MathF.Abs(towardsLight.Y) > .99f ? Vector3.UnitZ : Vector3.UnitY)
            * Projection.Orthographic(radius * 2, radius * 2, radius * .2f, radius * 4);
        Bias = MathF.Max(.028f, radius * 8 / size) / (radius * 3.8f);
        Gl.BindFramebuffer(Gl.FramebufferBoth, framebuffer);
        Gl.Viewport(0, 0, size, size);
        Gl.Disable(Gl.ScissorTest);
        GpuState.UseDoubleSided();
        Gl.Clear(Gl.DepthBit);
    }

    public void Dispose()
    {
        DepthTexture.Dispose();
        GpuDeletionQueue.Add(GpuObjectKind.Framebuffer, framebuffer);
        GC.SuppressFinalize(this);
    }

    ~ShadowMap() => GpuDeletionQueue.Add(GpuObjectKind.Framebuffer, framebuffer);
}
