namespace Vexillora.Client.Core;

/// <summary>Where the recipes and shaders of the 3D world lie.</summary>
static class Assets3D
{
    static readonly Lazy<Dictionary<string, Mood>> AllMoods = new(() => Mood.LoadAll(File("moods.json")));

    static readonly Lazy<Dictionary<string, Emitter[]>> MapEffects = new(() => Emitter.LoadAll(File("MapEffects.json")));

    /// <summary>The light of every place by name.</summary>
    public static IReadOnlyDictionary<string, Mood> Moods => AllMoods.Value;

    /// <summary>What flies and glows around castles, on the conquest map above all.</summary>
    public static IReadOnlyDictionary<string, Emitter[]> Effects => MapEffects.Value;

    public static string File(params ReadOnlySpan<string> path) => Path.Combine([AppContext.BaseDirectory, "Assets", .. path]);
}
