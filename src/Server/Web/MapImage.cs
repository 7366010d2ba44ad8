using System.Buffers.Binary;
using System.IO.Compression;
using System.Text.Json;

namespace Vexillora.Server.Web;

/// <summary>
/// Draws a map as a flat PNG image, which a match can show instead of the usual map. It contains what players see of the map: 13.6 by 7.3 units of
/// the 3D scene around the map's centre.
/// </summary>
static class MapImage
{
    const int Width = 1360, Height = 730, Oversampling = 2;
    const double UnitsAPixel = 0.01;

    /// <summary>
    /// Values of pixels that belong to no area of the map: water, and land that nobody can own. Other pixels have their area's number.
    /// </summary>
    const int Sea = 0, Foreign = -1;

    static readonly (byte, byte, byte) SeaColour = (0x86, 0xB4, 0xB0), ForeignColour = (0xCB, 0xC3, 0xA6), Ink = (0x5A, 0x45, 0x2C);
    static readonly (byte, byte, byte)[] AreaColours = [(0xE6, 0xD2, 0x9B), (0xD9, 0xBE, 0x8C), (0xC9, 0xC8, 0x92), (0xE3, 0xC4, 0xA0), (0xD3, 0xCF, 0xA9)];

    /// <summary>Draws the map that is described in a JSON file, and returns the image in PNG format.</summary>
    public static byte[] Draw(string mapFile)
    {
        using var map = JsonDocument.Parse(File.ReadAllBytes(mapFile));
        var unit = map.RootElement.GetProperty("unit").GetDouble() / UnitsAPixel * Oversampling;
        var borders = map.RootElement.GetProperty("borders").EnumerateArray()
            .Select(border => Points(border.GetProperty("points")))
            .ToArray();
        var areas = new int[Width * Oversampling, Height * Oversampling];
        foreach (var land in map.RootElement.GetProperty("foreign").EnumerateArray()) Fill(areas, land, borders, Foreign);
        foreach (var area in map.RootElement.GetProperty("areas").EnumerateArray())
        {
            Fill(areas, area.GetProperty("outlines"), borders, area.GetProperty("id").GetInt32());
        }
        foreach (var lake in map.RootElement.GetProperty("lakes").EnumerateArray()) Fill(areas, [Points(lake)], Sea);
        return Png(areas);

        (double X, double Y)[] Points(JsonElement line) =>
        [
            .. line.EnumerateArray().Select(number => number.GetDouble() * unit).Chunk(2)
                .Select(point => (point[0] + Width * Oversampling / 2, point[1] + Height * Oversampling / 2)),
        ];
    }

    /// <summary>Writes an area's number into all pixels inside its outlines.</summary>
    /// <param name="areas">The image's pixels.</param>
    /// <param name="rings">The area's outlines. Each is a list of border numbers, in which ~n stands for border n in reverse order.</param>
    /// <param name="borders">Points of each border.</param>
    static void Fill(int[,] areas, JsonElement rings, (double X, double Y)[][] borders, int areaNumber)
    {
        Fill(areas, rings.EnumerateArray().Select(Outline), areaNumber);

        (double X, double Y)[] Outline(JsonElement ring) => [.. ring.EnumerateArray().SelectMany(border => Line(border.GetInt32()))];
        IEnumerable<(double X, double Y)> Line(int number) => number >= 0 ? borders[number] : borders[~number].Reverse();
    }

    /// <summary>Writes an area's number into all pixels inside its polygons, row by row.</summary>
    static void Fill(int[,] areas, IEnumerable<(double X, double Y)[]> rings, int areaNumber)
    {
        var crossings = new List<double>[Height * Oversampling];
        foreach (var points in rings)
        {
            for (var index = 0; index < points.Length; index++)
            {
                var (from, to) = (points[index], points[(index + 1) % points.Length]);
                if (from.Y > to.Y) (from, to) = (to, from);
                for (var line = Math.Max(0, (int)Math.Ceiling(from.Y)); line < to.Y && line < crossings.Length; line++)
                    (crossings[line] ??= []).Add(from.X + (line - from.Y) / (to.Y - from.Y) * (to.X - from.X));
            }
        }
        foreach (var (line, found) in crossings.Index().Where(entry => entry.Item is not null))
        {
            found.Sort();
            foreach (var span in found.Chunk(2).Where(span => span.Length == 2))
                for (var column = Math.Max(0, (int)Math.Ceiling(span[0])); column < span[1] && column < Width * Oversampling; column++) areas[column, line] = areaNumber;
        }
    }

    static (byte, byte, byte) ColourAt(int[,] areas, int column, int line)
    {
        var areaNumber = areas[column, line];
        var isBorder = column > 1 && line > 1 && (areas[column - 2, line] != areaNumber || areas[column, line - 2] != areaNumber);
        return isBorder ? Ink : areaNumber switch { Sea => SeaColour, Foreign => ForeignColour, _ => AreaColours[areaNumber % AreaColours.Length] };
    }

    static byte[] Png(int[,] areas)
    {
        using var pixels = new MemoryStream();
        using (var packed = new ZLibStream(pixels, CompressionLevel.Optimal, leaveOpen: true))
        {
            for (var line = 0; line < Height; line++)
            {
                packed.WriteByte(0);
                for (var column = 0; column < Width; column++)
                {
                    var (red, green, blue) = (0, 0, 0);
                    for (var part = 0; part < Oversampling * Oversampling; part++)
                    {
                        var (r, g, b) = ColourAt(areas, column * Oversampling + part % Oversampling, line * Oversampling + part / Oversampling);
                        red += r;
                        green += g;
                        blue += b;
                    }
                    packed.WriteByte((byte)(red / (Oversampling * Oversampling)));
                    packed.WriteByte((byte)(green / (Oversampling * Oversampling)));
                    packed.WriteByte((byte)(blue / (Oversampling * Oversampling)));
                }
            }
        }
        var header = new byte[13];
        BinaryPrimitives.WriteInt32BigEndian(header, Width);
        BinaryPrimitives.WriteInt32BigEndian(header.AsSpan(4), Height);
        (header[8], header[9]) = (8, 2);
        return [0x89, .. "PNG\r\n\x1A\n"u8, .. Chunk("IHDR"u8, header), .. Chunk("IDAT"u8, pixels.ToArray()), .. Chunk("IEND"u8, [])];
    }

    static byte[] Chunk(ReadOnlySpan<byte> name, byte[] data)
    {
        byte[] chunk = [0, 0, 0, 0, .. name, .. data, 0, 0, 0, 0];
        BinaryPrimitives.WriteInt32BigEndian(chunk, data.Length);
        BinaryPrimitives.WriteUInt32BigEndian(chunk.AsSpan(^4..), Checksum(chunk.AsSpan(4..^4)));
        return chunk;
    }

    static uint Checksum(ReadOnlySpan<byte> data)
    {
        var sum = uint.MaxValue;
        foreach (var value in data)
        {
            sum ^= value;
            for (var bit = 0; bit < 8; bit++) sum = (sum & 1) == 1 ? 0xEDB88320 ^ (sum >> 1) : sum >> 1;
        }
        return ~sum;
    }
}
