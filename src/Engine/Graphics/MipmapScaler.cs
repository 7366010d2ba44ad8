using System.Numerics;
using System.Runtime.CompilerServices;

namespace Vexillora.Engine.Graphics;

/// <summary>Scales bitmaps down to half their size, for mipmaps.</summary>
static class MipmapScaler
{
    /// <summary>The weight 1 as a fixed-point number, so that pixels are mixed with integers.</summary>
    const int One = 256;

    /// <summary>Returns the bitmaps at half their width and height.</summary>
    /// <param name="layers">Number of bitmaps in <paramref name="points"/>; each is scaled on its own.</param>
    /// <param name="width">Width of a bitmap; receives the new width. The height works in the same way.</param>
    /// <param name="parts">Bytes per pixel.</param>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static byte[] Halve(ReadOnlySpan<byte> points, int layers, ref int width, ref int height, int parts)
    {
        var (wide, high) = (Math.Max(1, width / 2), Math.Max(1, height / 2));
        var smaller = new byte[wide * high * layers * parts];
        var row = width * parts;
        var mixed = new ushort[row];
        var columns = new (int Left, int Right, int Share)[wide];
        for (var x = 0; x < wide; x++) columns[x] = Between(x, wide, width);
        for (var y = 0; y < high * layers; y++)
        {
            var (upper, lower, share) = Between(y % high, high, height);
            var above = y / high * height;
            Mix(points.Slice((above + upper) * row, row), points.Slice((above + lower) * row, row), share, mixed);
            var to = y * wide * parts;
            foreach (var (left, right, part) in columns)
                for (var i = 0; i < parts; i++)
                    smaller[to++] = (byte)((mixed[left * parts + i] * (One - part) + mixed[right * parts + i] * part + One * One / 2) / (One * One));
        }
        (width, height) = (wide, high);
        return smaller;
    }

    /// <summary>Returns the two neighbouring pixels from which a pixel of the smaller bitmap is mixed, and the weight of the second one.</summary>
    /// <param name="place">Index of the pixel in its row or column of the smaller bitmap.</param>
    /// <param name="count">Length of that row or column.</param>
    /// <param name="before">Its length in the larger bitmap.</param>
    static (int First, int Second, int Share) Between(int place, int count, int before)
    {
        var at = (place + .5f) * before / count - .5f;
        return ((int)at, Math.Min((int)at + 1, before - 1), (int)((at - (int)at) * One));
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void Mix(ReadOnlySpan<byte> upper, ReadOnlySpan<byte> lower, int share, Span<ushort> mixed)
    {
        var (rest, part) = ((ushort)(One - share), (ushort)share);
        var i = 0;
        for (; i <= upper.Length - Vector<byte>.Count; i += Vector<byte>.Count)
        {
            Vector.Widen(new Vector<byte>(upper[i..]), out var first, out var second);
            Vector.Widen(new Vector<byte>(lower[i..]), out var third, out var fourth);
            (first * rest + third * part).CopyTo(mixed[i..]);
            (second * rest + fourth * part).CopyTo(mixed[(i + Vector<ushort>.Count)..]);
        }
        for (; i < upper.Length; i++) mixed[i] = (ushort)(upper[i] * rest + lower[i] * part);
    }
}
