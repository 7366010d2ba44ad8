using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Tests.Map;

/// <summary>Checks that the files for soldiers and castles only name parts and colours that exist.</summary>
public sealed class RecipeTests
{
    static string Folder(string name) => Path.Combine(AppContext.BaseDirectory, "Assets", name);

    [Fact]
    public void Every_soldier_consists_of_known_parts_and_colours()
    {
        var wardrobe = new SoldierLooks(Folder("Soldiers"));
        Assert.Equal(98, wardrobe.All.Count);
        foreach (var look in wardrobe.All)
            foreach (var words in new[] { look.Parts, look.Sword, look.Shield, look.Bow, look.Flag }.SelectMany(l => l).Select(l => l.Split(' ')))
            {
                Assert.True(SoldierParts.Has(words[0]), $"{look.Id}: there is no part \"{words[0]}\".");
                Assert.All(words.Skip(1), paint => Assert.True(paint == "skin" || wardrobe.Paints.ContainsKey(paint), $"{look.Id}: there is no paint \"{paint}\"."));
            }
    }

    [Theory]
    [InlineData("DUNG", 3, false, "templar"), InlineData("ELFI", 10, false, "elf-10"), InlineData("DARK", 0, false, "dark-lord"), InlineData("LIGH", 1, true, "light-lady")]
    [InlineData("HEIS", 90, false, null), InlineData("ELFI", 0, true, null), InlineData("NONE", 0, false, null)]
    public void Skin_codes_select_the_right_soldier(string set, int index, bool female, string? look) => Assert.Equal(look, new LookNames(Folder("Soldiers")).Skin(set, index, female));

    [Fact]
    public void Every_castle_can_be_built_with_three_towers_and_their_ruins()
    {
        var book = new CastleBuilder(Folder("Buildings"));
        Assert.Equal([.. Enumerable.Range(1, 25).Select(i => i.ToString()), "dark"], book.Names);
        Parallel.ForEach(book.Names, name =>
        {
            var castle = book.Build(name);
            Assert.Equal((3, 3), (castle.Towers.Length, castle.Ruins.Length));
            Assert.All([castle.Body, castle.Fallen, .. castle.Towers, .. castle.Ruins], mesh =>
            {
                Assert.True(mesh.Triangles.Length > 100);
                Assert.All(mesh.Vertices, corner => Assert.True(float.IsFinite(corner.At.LengthSquared() + corner.Normal.LengthSquared()), $"castle {name}: a vertex has no finite position"));
            });
            Assert.All(castle.Towers.Zip(castle.Ruins), pair => Assert.True(Top(pair.First) > Top(pair.Second) * 1.3f, $"castle {name}: a ruin is as high as its tower"));
        });

        static float Top(Engine.Graphics.Mesh<Engine.Modelling.SolidVertex> mesh) => mesh.Vertices.Max(v => v.At.Y);
    }

    [Fact]
    public void The_ruin_of_a_castle_has_no_floating_parts()
    {
        var mason = new MeshBuilder(new Dictionary<string, SurfaceFinish> { ["stone"] = SurfaceFinish.Read("#888888") });
        mason.Pole("stone", new(0, 0, 0), new(0, .3f, 0), .03f);
        mason.Pole("stone", new(-.2f, .3f, 0), new(.2f, .3f, 0), .02f); // rests on the first one
        var firm = mason.Build().Triangles.Length;
        mason.Pole("stone", new(.4f, .2f, 0), new(.4f, .4f, 0), .03f);
        var all = mason.Build();
        Assert.True(all.Triangles.Length > firm);
        Assert.Equal(all.Triangles[..firm], GroundedTriangles.Find(all.Vertices, [.. all.Triangles], ground: .01f));
    }
}
