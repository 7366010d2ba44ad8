namespace Vexillora.Client.Core;

/// <summary>Lighting and particle effects of the 3D world, loaded from the game's asset files.</summary>
static class Assets3D
{
    static readonly Lazy<Dictionary<string, LightingSettings>> AllLightings = new(() => LightingSettings.LoadAll(File("lightings.json")));

    static readonly Lazy<Dictionary<string, Emitter[]>> MapEffects = new(() => Emitter.LoadAll(File("MapEffects.json")));

    /// <summary>Lighting presets by name, such as "day".</summary>
    public static IReadOnlyDictionary<string, LightingSettings> Lightings => AllLightings.Value;

    /// <summary>Particle effects by name, most of them for the conquest map. An effect consists of one or more emitters.</summary>
    public static IReadOnlyDictionary<string, Emitter[]> Effects => MapEffects.Value;

    public static string File(params ReadOnlySpan<string> path) => Path.Combine([AppContext.BaseDirectory, "Assets", .. path]);
}
