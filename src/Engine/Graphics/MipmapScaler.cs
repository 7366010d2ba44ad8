using System.Numerics;
using System.Runtime.CompilerServices;

namespace Vexillora.Engine.Graphics;

/// <summary>Scales bitmaps down to half their size, for mipmaps.</summary>
static class MipmapScaler
{
    /// <summary>The weight 1 as a fixed-point number, so that pixels are mixed with integers.</summary>
    const int One = 256;

    /// <summary>Scales one or more bitmaps of the same size to half their width and height.</summary>
    /// <param name="pixels">Pixels of all bitmaps, one bitmap after another.</param>
    /// <param name="layers">Number of bitmaps.</param>
    /// <param name="width">Width of each bitmap; receives the new width.</param>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static byte[] Halve(ReadOnlySpan<byte> pixels, int layers, ref int width, ref int height, int bytesPerPixel)
    {
        var (newWidth, newHeight) = (Math.Max(1, width / 2), Math.Max(1, height / 2));
        var smaller = new byte[newWidth * newHeight * layers * bytesPerPixel];
        var row = width * bytesPerPixel;
        var mixed = new ushort[row];
        var columns = new (int Left, int Right, int Weight)[newWidth];
        for (var x = 0; x < newWidth; x++) columns[x] = FindSourcePixels(x, newWidth, width);
        for (var y = 0; y < newHeight * layers; y++)
        {
            var (upper, lower, weight) = FindSourcePixels(y % newHeight, newHeight, height);
            var above = y / newHeight * height;
            Mix(pixels.Slice((above + upper) * row, row), pixels.Slice((above + lower) * row, row), weight, mixed);
            var to = y * newWidth * bytesPerPixel;
            foreach (var (left, right, columnWeight) in columns)
                for (var i = 0; i < bytesPerPixel; i++)
                {
                    var sum = mixed[left * bytesPerPixel + i] * (One - columnWeight) + mixed[right * bytesPerPixel + i] * columnWeight;
                    smaller[to++] = (byte)((sum + One * One / 2) / (One * One));
                }
        }
        (width, height) = (newWidth, newHeight);
        return smaller;
    }

    /// <summary>Returns the two neighbouring pixels from which a pixel of the smaller bitmap is mixed, and the weight of the second one.</summary>
    /// <param name="index">Index of the pixel in its row or column of the smaller bitmap.</param>
    /// <param name="length">Length of that row or column.</param>
    /// <param name="oldLength">Its length in the larger bitmap.</param>
    static (int First, int Second, int Weight) FindSourcePixels(int index, int length, int oldLength)
    {
        var at = (index + .5f) * oldLength / length - .5f;
        return ((int)at, Math.Min((int)at + 1, oldLength - 1), (int)((at - (int)at) * One));
    }

    /// <summary>Mixes two rows of pixels. "weight" is the fraction of the lower row, from 0 to <see cref="One"/>.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static void Mix(ReadOnlySpan<byte> upper, ReadOnlySpan<byte> lower, int weight, Span<ushort> mixed)
    {
        var (firstWeight, secondWeight) = ((ushort)(One - weight), (ushort)weight);
        var i = 0;
        for (; i <= upper.Length - Vector<byte>.Count; i += Vector<byte>.Count)
        {
            Vector.Widen(new Vector<byte>(upper[i..]), out var first, out var second);
            Vector.Widen(new Vector<byte>(lower[i..]), out var third, out var fourth);
            (first * firstWeight + third * secondWeight).CopyTo(mixed[i..]);
            (second * firstWeight + fourth * secondWeight).CopyTo(mixed[(i + Vector<ushort>.Count)..]);
        }
        for (; i < upper.Length; i++) mixed[i] = (ushort)(upper[i] * firstWeight + lower[i] * secondWeight);
    }
}
