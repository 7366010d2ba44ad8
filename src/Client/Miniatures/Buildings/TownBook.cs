using System.Text.Json;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Buildings;

/// <summary>The recipes of the towns, by what their land is worth.</summary>
sealed class TownBook(string folder)
{
    /// <summary>So that towns of one kind differ.</summary>
    public const int Variants = 4;

    readonly Dictionary<string, Finish> finishes = ReadFinishes(folder);
    readonly Dictionary<string, string[]> recipes = JsonSerializer.Deserialize<Dictionary<string, string[]>>(
        File.ReadAllText(Path.Combine(folder, "towns.json")), new JsonSerializerOptions { ReadCommentHandling = JsonCommentHandling.Skip })!;

    /// <summary>Tips of poles are golden, as on most castles.</summary>
    static Dictionary<string, Finish> ReadFinishes(string folder)
    {
        var all = Finish.Load(Path.Combine(folder, "finishes.json"));
        all["cap"] = all["gold"];
        return all;
    }

    public Mesh<SolidVertex> Build(int value, int variant)
    {
        var mason = new Mason(finishes);
        var random = new Random(variant * 10 + value);
        var side = variant % 2 == 0 ? 1 : -1;
        foreach (var part in recipes[$"{value}"].Select(line => new Words(line)))
        {
            var turn = part.Name == "cottage" ? (random.NextSingle() - .5f) * 63 : 0;
            mason.At(part.Number("x", 0) * side, 0, part.Number("z", 0), turn, () => Parts.All[part.Name](mason, part));
        }
        return mason.Build();
    }

    /// <summary>What a town stands on: paving on a plinth, whose rim can take the colour of whoever may have it.</summary>
    public Mesh<SolidVertex> Build(Action<Mason> build)
    {
        var mason = new Mason(finishes);
        build(mason);
        return mason.Build();
    }
}
