using System.Text.Json;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>
/// Builds the towns of the match's map from the lists of parts in towns.json. How many points an area is worth decides which town stands there.
/// </summary>
sealed class TownBuilder(string folder)
{
    /// <summary>Number of variants of each town, so that areas of equal worth don't look the same.</summary>
    public const int Variants = 4;

    readonly Dictionary<string, SurfaceFinish> finishes = ReadFinishes(folder);
    /// <summary>Descriptions of each town's parts. The key is the value of the town's area in points, such as "200".</summary>
    readonly Dictionary<string, string[]> recipes = JsonSerializer.Deserialize<Dictionary<string, string[]>>(
        File.ReadAllText(Path.Combine(folder, "towns.json")), new JsonSerializerOptions { ReadCommentHandling = JsonCommentHandling.Skip })!;

    /// <summary>Reads the surface materials of towns (colours and patterns) from finishes.json in this folder.</summary>
    static Dictionary<string, SurfaceFinish> ReadFinishes(string folder)
    {
        var all = SurfaceFinish.Load(Path.Combine(folder, "finishes.json"));
        all["cap"] = all["gold"]; // the tips of poles
        return all;
    }

    /// <summary>Builds the town for an area that is worth this number of points. "variant" selects one of several looks.</summary>
    public Mesh<SolidVertex> Build(int value, int variant)
    {
        var builder = new MeshBuilder(finishes);
        var random = new Random(variant * 10 + value);
        var side = variant % 2 == 0 ? 1 : -1;
        foreach (var part in recipes[$"{value}"].Select(line => new DescriptionLine(line)))
        {
            var angle = part.Name == "cottage" ? (random.NextSingle() - .5f) * 63 : 0;
            builder.At(part.Number("x", 0) * side, 0, part.Number("z", 0), angle, () => Parts.All[part.Name](builder, part));
        }
        return builder.Build();
    }

    /// <summary>Builds any mesh with the surface materials of towns, for example the paving below a town.</summary>
    public Mesh<SolidVertex> Build(Action<MeshBuilder> build)
    {
        var builder = new MeshBuilder(finishes);
        build(builder);
        return builder.Build();
    }
}
