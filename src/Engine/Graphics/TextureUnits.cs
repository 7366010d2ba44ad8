namespace Vexillora.Engine.Graphics;

/// <summary>Which texture each unit of the card holds, so that none is bound twice.</summary>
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

    /// <summary>
    /// Needed to change a texture. It happens in the last unit, which no shader uses: a texture may come to the card while
    /// others are bound for the next drawing already.
    /// </summary>
    public static void Take(GpuTexture texture)
    {
        Bound[Count - 1] = texture.Id;
        Gl.ActiveTexture(Gl.Texture0 + Count - 1);
        Gl.BindTexture(texture.Target, texture.Id);
    }

    /// <summary>Others have drawn; nothing is known any more.</summary>
    public static void Forget() => Array.Clear(Bound);
}
