using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Engine.Tests.Modelling;

public sealed class AssetBuilderTests : IDisposable
{
    readonly string name = Guid.NewGuid().ToString();
    int made;

    public void Dispose()
    {
        foreach (var file in StoredFiles) File.Delete(file);
    }

    Vector3[] Points(string recipe) => [.. AssetBuilder.LoadOrCreate(name, recipe, Make).Single().Vertices.Select(v => v.Position)];

    Mesh<BareVertex>[] Make()
    {
        made++;
        return [new([new(Vector3.Zero), new(Vector3.UnitX), new(Vector3.UnitY)], [0, 1, 2])];
    }

    // The folder may not exist before the first mesh is stored.
    string[] StoredFiles => [.. Directory.CreateDirectory(Path.GetDirectoryName(Storage.Files.PathOf(name, 0))!).GetFiles(name + "*").Select(file => file.FullName)];

    [Fact]
    public void Stored_meshes_are_reused_until_their_recipe_changes_or_the_file_is_damaged()
    {
        Vector3[] right = [Vector3.Zero, Vector3.UnitX, Vector3.UnitY];
        Assert.Equal(right, Points("a"));
        Assert.Equal(right, Points("a"));
        Assert.Equal(1, made);
        Assert.Equal(right, Points("b")); // the new recipe's file has replaced the old one
        Assert.Equal(2, made);
        var whole = File.ReadAllBytes(StoredFiles.Single());
        foreach (var damaged in new[] { whole[..(whole.Length / 2)], [], [.. whole.Select(b => (byte)~b)] })
        {
            File.WriteAllBytes(StoredFiles.Single(), damaged);
            Assert.Equal(right, Points("b"));
        }
        Assert.Equal(5, made);
        for (var wrong = 0; wrong < whole.Length * 8; wrong++)
        {
            byte[] damaged = [.. whole];
            damaged[wrong / 8] ^= (byte)(1 << wrong % 8);
            File.WriteAllBytes(StoredFiles.Single(), damaged);
            Assert.Equal(right, Points("b"));
        }
    }

    [Fact]
    public async Task Two_requests_for_the_same_asset_build_it_once()
    {
        var both = await Task.WhenAll(AssetBuilder.GetOrCreate(name, Make), AssetBuilder.GetOrCreate(name, Make));
        Assert.Same(both[0], both[1]);
        Assert.Equal(1, made);
    }

    [Fact]
    public async Task An_asset_that_is_released_and_requested_again_while_it_is_built_is_built_once()
    {
        using var goesOn = new ManualResetEventSlim();
        var first = AssetBuilder.GetOrCreate(name, Wait);
        AssetBuilder.Release(name);
        var second = AssetBuilder.GetOrCreate(name, Wait);
        goesOn.Set();
        Assert.Same(await first, await second);
        Assert.Equal(1, made);

        Mesh<BareVertex>[] Wait()
        {
            goesOn.Wait();
            return Make();
        }
    }
}
