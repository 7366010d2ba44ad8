using Vexillora.Engine.Graphics;

namespace Vexillora.Engine.Modelling;

/// <summary>
/// Creates repeating textures of stone, roof tiles, wood, thatch and turf. Each pixel holds a height, two slopes, and a brightness that differs from
/// stone to stone.
/// </summary>
public static class Patterns
{
    const int Size = 256;

    static readonly Task<byte[]> Pixels = Task.Run<byte[]>(() => [.. Stone(), .. Tiles(), .. Wood(), .. Thatch(), .. Turf()]);

    /// <summary>Task that ends when all textures are computed.</summary>
    public static Task Ready => Pixels;

    /// <summary>Array texture with the layers stone, roof tiles, wood, thatch and turf.</summary>
    public static Texture Layers { get; } = Texture.From(Pixels, Size, Size, TextureKind.Colour, TextureUse.Smooth | TextureUse.Repeat | TextureUse.Mipmaps, 5);

    static byte[] Stone() => MakeLayer(41, (x, y, noise) =>
    {
        // courses of uneven height, stones of uneven length
        float[] courses = [0, .135f, .25f, .385f, .50f, .62f, .76f, .875f, 1];
        int c = 0;
        while (courses[c + 1] <= y)
            c++;
        var random = new Random(c * 7 + 3);
        int n = 4 + c % 2;
        float[] cuts = [.. Enumerable.Range(0, n).Select(i => (i + .15f + .7f * random.NextSingle()) / n)];
        int s = 0;
        while (s < n && cuts[s] <= x)
            s++;
        float left = s == 0 ? cuts[^1] - 1 : cuts[s - 1], right = s == n ? cuts[0] + 1 : cuts[s];
        float edge = MathF.Min(MathF.Min(x - left, right - x), MathF.Min(y - courses[c], courses[c + 1] - y)) + (noise(x, y, 12, 12) - .5f) * .012f;
        float height = SmoothStep(.002f, .022f, edge) * (.86f + .28f * (noise(x, y, 18, 18) - .5f));
        return (height, new Random(s % n * 31 + c * 17).NextSingle() * .8f + .2f * noise(x, y, 5, 5));
    });

    static byte[] Tiles() => MakeLayer(42, (x, y, noise) =>
    {
        const int rows = 6, across = 6;
        int row = (int)(y * rows);
        float v = y * rows - row, u = x * across + (row % 2) * .5f, w = u - MathF.Floor(u);
        float tongue = .16f * MathF.Pow(MathF.Abs(w * 2 - 1), 2.4f);                  // rounded lower end
        float gap = SmoothStep(.0f, .07f, MathF.Min(w, 1 - w));
        float height = v < tongue ? .10f : (1 - (v - tongue) * .72f) * (.45f + .55f * gap);
        return (height, new Random((int)MathF.Floor(u) % across * 13 + row * 71).NextSingle() * .8f + .2f * noise(x, y, 9, 9));
    });

    static byte[] Wood() => MakeLayer(43, (x, y, noise) =>
    {
        const int planks = 4;
        int p = (int)(x * planks);
        float w = x * planks - p;
        float fibre = noise(x, y, 40, 5) * .5f + noise(x, y, 22, 4) * .5f;
        return (SmoothStep(0, .07f, MathF.Min(w, 1 - w)) * (.62f + .5f * fibre), new Random(p * 5 + 1).NextSingle() * .6f + .4f * fibre);
    });

    static byte[] Thatch() => MakeLayer(44, (x, y, noise) =>
    {
        float straw = noise(x, y, 44, 9) * .6f + noise(x, y, 22, 7) * .4f, row = y * 3 - MathF.Floor(y * 3);
        return (straw * .75f + .25f * (1 - row) * SmoothStep(0, .12f, row), noise(x, y, 7, 7));
    });

    /// <summary>Computes the pattern for grass, earth and rock: soft patches with small tufts.</summary>
    static byte[] Turf() => MakeLayer(45, (x, y, noise) =>
        (noise(x, y, 6, 6) * .35f + noise(x, y, 19, 19) * .30f + noise(x, y, 52, 52) * .35f, noise(x, y, 4, 4) * .6f + noise(x, y, 11, 11) * .4f));

    static float SmoothStep(float a, float b, float x)
    {
        x = Math.Clamp((x - a) / (b - a), 0, 1);
        return x * x * (3 - 2 * x);
    }

    /// <summary>Computes the pixels of one pattern.</summary>
    /// <param name="draw">
    /// Returns the height and brightness at a point (x and y from 0 to 1). Its third parameter is a noise function, which takes x, y, and the number
    /// of noise cells in each direction.
    /// </param>
    static byte[] MakeLayer(int seed, Func<float, float, Func<float, float, int, int, float>, (float Height, float Tint)> draw)
    {
        // value noise that repeats with the pattern
        float Noise(float x, float y, int across, int up)
        {
            x *= across;
            y *= up;
            int ix = (int)MathF.Floor(x), iy = (int)MathF.Floor(y);
            float fx = x - ix, fy = y - iy;
            fx = fx * fx * (3 - 2 * fx);
            fy = fy * fy * (3 - 2 * fy);
            float Random(int a, int b)
            {
                uint h = (uint)((a % across + across) % across * 374761393 + (b % up + up) % up * 668265263 + seed * 9176 + across);
                h = (h ^ h >> 13) * 1274126177;
                return ((h ^ h >> 16) & 0xffff) / 65535f;
            }
            return float.Lerp(float.Lerp(Random(ix, iy), Random(ix + 1, iy), fx), float.Lerp(Random(ix, iy + 1), Random(ix + 1, iy + 1), fx), fy);
        }
        var heights = new float[Size * Size];
        var pixels = new byte[Size * Size * 4];
        Parallel.For(0, Size, y =>
        {
            for (int x = 0; x < Size; x++)
            {
                var (height, tint) = draw((x + .5f) / Size, (y + .5f) / Size, Noise);
                heights[y * Size + x] = height;
                pixels[(y * Size + x) * 4 + 3] = (byte)(Math.Clamp(tint, 0, 1) * 255);
            }
        });
        float At(int x, int y) => heights[(y & Size - 1) * Size + (x & Size - 1)];
        for (int y = 0; y < Size; y++)
            for (int x = 0; x < Size; x++)
            {
                int i = (y * Size + x) * 4;
                pixels[i] = (byte)(Math.Clamp(At(x, y), 0, 1) * 255);
                pixels[i + 1] = (byte)(Math.Clamp(.5f + (At(x + 1, y) - At(x - 1, y)) * .5f, 0, 1) * 255);
                pixels[i + 2] = (byte)(Math.Clamp(.5f + (At(x, y + 1) - At(x, y - 1)) * .5f, 0, 1) * 255);
            }
        return pixels;
    }
}
