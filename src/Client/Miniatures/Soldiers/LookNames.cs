using System.Text.Json;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Finds the name of the appearance for a soldier's level and sex, or for a skin.</summary>
public sealed class LookNames
{
    readonly Dictionary<string, string[]> skins;

    public LookNames(string folder) => skins = JsonSerializer.Deserialize<Dictionary<string, string[]>>(
        File.ReadAllText(Path.Combine(folder, "soldiers.json")), new JsonSerializerOptions { ReadCommentHandling = JsonCommentHandling.Skip })!;

    /// <summary>Returns the name of the appearance for a soldier's level.</summary>
    public static string Level(int level, bool female) => $"level-{Math.Clamp(level, 1, 25):00}-{(female ? "f" : "m")}";

    /// <summary>
    /// Returns the name of a skin's appearance in looks.json, such as "viking" for number 0 of the set "VIKI". Null if there is no such skin.
    /// </summary>
    public string? Skin(string set, int index, bool female)
    {
        if (!skins.TryGetValue(set, out var looks)) return null;
        if (set is "DARK" or "LIGH") return index is 0 or 1 ? looks[female ? 0 : 1] : null;
        return index >= 0 && index < looks.Length && looks[index] != "" ? looks[index] : null;
    }
}
