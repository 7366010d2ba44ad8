using Vexillora.Engine.Graphics;

namespace Vexillora.Engine.Tests.Graphics;

[Collection(GraphicsTests.Name)]
public sealed class GpuTextureTests(TestWindow window)
{
    [Theory]
    [InlineData(TextureKind.Colour, 64, 32, 0), InlineData(TextureKind.Colour, 16, 16, 3)]
    [InlineData(TextureKind.Grey, 64, 64, 0), InlineData(TextureKind.Grey, 50, 27, 0), InlineData(TextureKind.Colour, 37, 64, 0)]
    public unsafe void Mipmaps_match_those_of_the_driver(TextureKind kind, int width, int height, int layers) => window.Run(() =>
    {
        var points = new byte[width * height * Math.Max(1, layers) * (kind == TextureKind.Grey ? 1 : 4)];
        new Random(1).NextBytes(points); // also colours that are brighter than their opacity, as in textures that store numbers
        using var texture = GpuTexture.From<byte>(points, width, height, kind, TextureUse.Smooth | TextureUse.Mipmaps, layers);
        for (var level = 1; Math.Max(width, height) >> level > 0; level++)
        {
            var ours = Read(level);
            Gl.GenerateMipmap(texture.Target);
            var drivers = Read(level);
            Assert.All(ours.Zip(drivers), pair => Assert.InRange(pair.First - pair.Second, -3, 3)); // drivers round in different ways
            texture.Fill<byte>(points);
        }

        byte[] Read(int level)
        {
            var read = new byte[points.Length];
            TextureUnits.BindForChange(texture);
            fixed (byte* first = read) Gl.GetTexImage(texture.Target, level, kind == TextureKind.Grey ? Gl.Red : Gl.Rgba, Gl.UnsignedByte, first);
            return read;
        }
    });
}
