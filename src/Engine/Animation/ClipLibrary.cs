using System.Numerics;
using System.Text.Json;

namespace Vexillora.Engine;

/// <summary>All animation clips for one kind of figure, loaded from a JSON file.</summary>
public sealed class ClipLibrary
{
    /// <summary>Placeholder in a clip's list of next clips. It stands for the figure's current idle clip, <see cref="Animator.IdleClip"/>.</summary>
    public const string Idle = "idle";

    /// <summary>Whole poses by name. Each clip begins with one of them, and its keyframes can use others.</summary>
    readonly Dictionary<string, Vector3[]> stances = [];

    /// <summary>Partial poses by name, for use in several keyframes. Each sets only some of the handles (movable points).</summary>
    readonly Dictionary<string, (int Handle, Vector3 Value)[]> gestures = [];
    readonly Dictionary<string, Clip> clips = [];
    readonly Rig rig;

    /// <summary>Loads the clips. If the file has an error, the exception names the faulty entry or line.</summary>
    public ClipLibrary(string file, Rig rig)
    {
        this.rig = rig;
        using var json = DataFile.Read(file);
        ReadAll(json, "stances", s => stances[s.Name] = ReadStance(s.Value));
        ReadAll(json, "gestures", g => gestures[g.Name] = [.. ReadHandles(g.Value)]);
        ReadAll(json, "clips", c => clips[c.Name] = ReadClip(c.Name, c.Value));
        foreach (var clip in clips.Values)
            if (clip.Next.FirstOrDefault(n => n != Idle && !clips.ContainsKey(n)) is { } missing)
                throw new InvalidDataException($"{Path.GetFileName(file)}: \"{clip.Name}\" is followed by \"{missing}\", but there is no such clip.");

        void ReadAll(JsonDocument document, string part, Action<JsonProperty> read)
        {
            if (!document.RootElement.TryGetProperty(part, out var entries)) return;
            foreach (var entry in entries.EnumerateObject())
                try
                {
                    read(entry);
                }
                catch (Exception e) when (e is KeyNotFoundException or InvalidOperationException or InvalidDataException)
                {
                    throw new InvalidDataException($"{Path.GetFileName(file)}: {part} \"{entry.Name}\": {e.Message}", e);
                }
        }
    }

    public Rig Rig => rig;
    public IEnumerable<string> Names => clips.Keys;
    public bool Has(string name) => clips.ContainsKey(name);
    public Clip this[string name] => clips.TryGetValue(name, out var clip) ? clip : throw new KeyNotFoundException($"There is no animation \"{name}\".");

    Vector3[] ReadStance(JsonElement entry)
    {
        var pose = entry.TryGetProperty("from", out var from) ? [.. stances[from.GetString()!]] : new Vector3[rig.Handles.Count];
        foreach (var (handle, value) in ReadHandles(entry)) pose[handle] = value;
        return pose;
    }

    Clip ReadClip(string name, JsonElement entry)
    {
        var clip = new Clip(rig, name, stances[entry.GetProperty("stance").GetString()!])
        {
            Length = entry.GetProperty("length").GetSingle(),
            LoopFrom = entry.TryGetProperty("loop", out var loop) ? loop.GetSingle() : -1,
            AllowsFootSliding = entry.TryGetProperty("glide", out _),
            Next = entry.TryGetProperty("next", out var next) ? next.GetString()!.Split(" | ") : [],
            Events = entry.TryGetProperty("events", out var events) ? [.. events.EnumerateObject().SelectMany(ReadEvents)] : [],
        };
        var keys = entry.GetProperty("keys").EnumerateArray().SelectMany(key => ReadTimes(key.GetProperty("t")).Select(time => (time, key)));
        foreach (var (time, key) in keys.OrderBy(k => k.time))
        {
            var ease = FindEasing(key.TryGetProperty("ease", out var e) ? e.GetString()! : "smooth");
            if (key.TryGetProperty("stance", out var pose)) clip.AddPoseKeys(stances[pose.GetString()!], time, ease);
            foreach (var (handle, value) in ReadHandles(key)) clip.Add(handle, new(time, value, ease));
        }
        return clip;
    }

    static IEnumerable<ClipEvent> ReadEvents(JsonProperty entry) => ReadTimes(entry.Value).Select(time => new ClipEvent(time, entry.Name));

    /// <summary>Reads the handles (such as a hand's position) that an entry of the JSON file sets: the index and value of each.</summary>
    IEnumerable<(int, Vector3)> ReadHandles(JsonElement entry)
    {
        // Values of named partial poses come first, so that the entry's own values replace them.
        if (entry.TryGetProperty("use", out var use))
            foreach (var gesture in use.GetString()!.Split(' '))
                foreach (var handle in gestures[gesture]) yield return handle;
        foreach (var p in entry.EnumerateObject())
        {
            if (p.Name is "t" or "events" || p.Value.ValueKind != JsonValueKind.Array) continue;
            var handle = rig.Find(p.Name);
            if (handle < 0) throw new InvalidDataException($"there is no handle \"{p.Name}\"");
            yield return (handle, new(p.Value[0].GetSingle(), p.Value[1].GetSingle(), p.Value[2].GetSingle()));
        }
    }

    /// <summary>Reads when a keyframe or event occurs: one time in seconds, or a list of times such as [0, 2.4].</summary>
    static IEnumerable<float> ReadTimes(JsonElement e) => e.ValueKind == JsonValueKind.Array ? e.EnumerateArray().Select(t => t.GetSingle()) : [e.GetSingle()];

    static Func<float, float> FindEasing(string name) => name switch
    {
        "smooth" => t => t * t * (3 - 2 * t),
        "linear" => t => t,
        "in" => t => MathF.Pow(t, 2.2f),
        "out" => t => Engine.Ease.OutCubic.At(t),
        "over" => t => Engine.Ease.OutBack.At(t),
        "fall" => t => Engine.Ease.InQuad.At(t),
        "rise" => t => Engine.Ease.OutQuad.At(t),
        _ => throw new InvalidDataException($"there is no easing \"{name}\""),
    };
}
