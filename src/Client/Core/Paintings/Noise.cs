namespace Vexillora.Client.Core.Paintings;

/// <summary>Smooth 2D noise between -1 and 1. Equal coordinates always give the same value.</summary>
static class Noise
{
    /// <summary>Returns the noise at a point, from -1 to 1. More octaves add finer details.</summary>
    public static float At(float x, float y, int octaves = 4)
    {
        float sum = 0, size = .5f;
        for (var i = 0; i < octaves; i++, x *= 2.03f, y *= 2.03f, size /= 2) sum += Value(x + i * 17.3f, y - i * 9.1f) * size;
        return sum * 2 - .94f;
    }

    static float Value(float x, float y)
    {
        int ix = (int)MathF.Floor(x), iy = (int)MathF.Floor(y);
        float fx = x - ix, fy = y - iy;
        fx = fx * fx * (3 - 2 * fx); fy = fy * fy * (3 - 2 * fy);
        return float.Lerp(float.Lerp(Hash(ix, iy), Hash(ix + 1, iy), fx), float.Lerp(Hash(ix, iy + 1), Hash(ix + 1, iy + 1), fx), fy);
    }

    static float Hash(int x, int y)
    {
        var h = unchecked((uint)(x * 374761393 + y * 668265263));
        h = (h ^ (h >> 13)) * 1274126177;
        return ((h ^ (h >> 16)) & 0xFFFF) / 65535f;
    }
}
