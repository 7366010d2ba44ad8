namespace Vexillora.Client.Map;

/// <summary>Where the recipes and shaders of the 3D world lie.</summary>
static class MapAssets
{
    static readonly Lazy<Dictionary<string, Mood>> AllMoods = new(() => Mood.LoadAll(File("moods.json")));

    static readonly Lazy<Dictionary<string, Emitter[]>> MapEffects = new(() => Emitter.LoadAll(File("MapEffects.json")));

    /// <summary>The light of every place by name.</summary>
    public static IReadOnlyDictionary<string, Mood> Moods => AllMoods.Value;

    /// <summary>What flies and glows on the conquest map.</summary>
    public static IReadOnlyDictionary<string, Emitter[]> Effects => MapEffects.Value;

    public static string File(params ReadOnlySpan<string> path) => Path.Combine([AppContext.BaseDirectory, "Assets", .. path]);
}
