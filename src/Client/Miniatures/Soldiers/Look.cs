using System.Text.Json;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>How a soldier's face is painted: colours of skin, eyes and eyebrows, and marks such as freckles or a scar.</summary>
public sealed record FaceRecipe(string Skin, string Eyes, string Brows, string Marks);

/// <summary>Appearance of a soldier: its face, its clothes and its weapons. Each part has its name and its paints, such as "breastplate steel gold".</summary>
public sealed record Look(string Id, string Title, bool Female, FaceRecipe? Face, string[] Parts, string[] Sword, string[] Shield, string[] Bow, string[] Flag)
{
    /// <summary>
    /// Paints that take the player's colour in a match, with their brightness; null for skins (special outfits), which keep their own colours.
    /// </summary>
    public IReadOnlyDictionary<string, float>? Uniform { get; init; }
}

/// <summary>All appearances of soldiers, and the paints that they use.</summary>
public sealed class SoldierLooks
{
    readonly Dictionary<string, Look> looks = [];

    public SoldierLooks(string folder)
    {
        Paints = SurfaceFinish.Load(Path.Combine(folder, "paints.json"));
        Read(Path.Combine(folder, "looks.json"));
    }

    /// <summary>Loads appearances from a JSON file, such as looks.json.</summary>
    public void Read(string file)
    {
        using var json = DataFile.Read(file);
        var root = json.RootElement;
        if (root.TryGetProperty("levels", out var levels))
        {
            var uniforms = root.GetProperty("uniforms").EnumerateObject().ToDictionary(paint => paint.Name, paint => paint.Value.GetSingle());
            foreach (var level in levels.EnumerateArray())
                foreach (var female in new[] { false, true })
                {
                    var id = LookNames.Level(level.GetProperty("level").GetInt32(), female);
                    var face = root.GetProperty(female ? "face-f" : "face-m").GetString()!;
                    Add(id, female, level, face, uniforms);
                }
        }
        foreach (var costume in root.GetProperty("costumes").EnumerateObject())
            Add(costume.Name, costume.Value.TryGetProperty("female", out var f) && f.GetBoolean(), costume.Value, "");
    }

    public IReadOnlyDictionary<string, SurfaceFinish> Paints { get; }
    public IReadOnlyCollection<Look> All => looks.Values;
    public Look this[string id] => looks.TryGetValue(id, out var look) ? look : throw new KeyNotFoundException($"looks.json has no soldier \"{id}\".");

    void Add(string id, bool female, JsonElement e, string usualFace, IReadOnlyDictionary<string, float>? uniform = null)
    {
        string Text(string key, string otherwise) => e.TryGetProperty(key, out var v) ? v.GetString()! : otherwise;
        string[] Lines(string key, string otherwise = "") =>
            Text(key, otherwise).Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        var words = Text("face", usualFace).Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var face = words.Length < 3 ? null : new FaceRecipe(words[0], words[1], words[2], words.ElementAtOrDefault(3) ?? "");
        looks[id] = new(id, Text("title", id), female, face,
            [.. Lines(female ? "f" : "m"), .. Lines("parts")], Lines("sword"), Lines("shield"),
            Lines("bow", "bow wood bronze string wood red-cloth"), Lines("flag", "flag red-cloth wood gold"))
        {
            Uniform = uniform is not null && Text("dyed", "") is { Length: > 0 } plain ? new Dictionary<string, float> { [plain] = 1 } : uniform,
        };
    }
}
