namespace Vexillora.Engine.Graphics;

/// <summary>Remembers which texture is bound to each texture unit, so that none is bound twice.</summary>
static unsafe class TextureUnits
{
    const int Count = 16;

    static readonly uint[] Bound = new uint[Count];

    public static void Bind(int unit, GpuTexture texture)
    {
        if (Bound[unit] == texture.Id) return;
        Bound[unit] = texture.Id;
        Gl.ActiveTexture(Gl.Texture0 + (uint)unit);
        Gl.BindTexture(texture.Target, texture.Id);
    }

    /// <summary>Binds a texture in order to change it. This uses the last unit, which no shader reads, so the textures for drawing stay bound.</summary>
    public static void BindForChange(GpuTexture texture)
    {
        Bound[Count - 1] = texture.Id;
        Gl.ActiveTexture(Gl.Texture0 + Count - 1);
        Gl.BindTexture(texture.Target, texture.Id);
    }

    /// <summary>Clears the remembered bindings, which are wrong after other code, such as Skia, has drawn.</summary>
    public static void Reset() => Array.Clear(Bound);
}
