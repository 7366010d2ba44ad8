using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Places.Yard;

/// <summary>Builds the objects that stand for quests in a player's castle yard, in metres (a soldier is 1.75 m tall).</summary>
static partial class QuestProps
{
    static readonly Lazy<Dictionary<string, SurfaceFinish>> finishes = new(() => YardParts.Finishes());

    /// <summary>
    /// Surface materials and decorations of the objects that represent quests, by the quest's level ("0" to "7"). Read from quests.json.
    /// </summary>
    static readonly Lazy<Dictionary<string, DescriptionLine>> tiers = new(LoadTiers);

    /// <summary>Methods that build the objects, by the object's name.</summary>
    static readonly Dictionary<string, Action<MeshBuilder>> builders = new()
    {
        ["well"] = BuildWell,
        ["dummy"] = BuildTrainingDummy,
        ["chest"] = BuildChest,
        ["cart"] = BuildCart,
        ["beehive"] = BuildBeehive,
        ["anvil"] = BuildAnvil,
        ["books"] = BuildBooks,
    };

    static Vector3 V(float x, float y, float z) => new(x, y, z);

    /// <summary>Reads how the objects look at each quest level.</summary>
    static Dictionary<string, DescriptionLine> LoadTiers()
    {
        using var json = DataFile.Read(Assets3D.File("Buildings", "quests.json"));
        return json.RootElement.EnumerateObject().ToDictionary(tier => tier.Name, tier => new DescriptionLine(tier.Value.GetString()!));
    }

    /// <summary>
    /// Returns the mesh of the object that stands for a quest. Levels 1 to 7 have ever richer materials; level 0 is grey, for a finished series of
    /// quests.
    /// </summary>
    /// <param name="prop">Name of the object, such as "well" or "beehive".</param>
    public static Task<Mesh<SolidVertex>> Get(string prop, int level) => AssetBuilder.GetOrCreate($"quest {prop} {level}", () =>
    {
        var mesh = Build(prop, level);
        new OcclusionGrid([(mesh, Matrix4x4.Identity)], V(-.9f, -.05f, -.9f), V(1.8f, 1.7f, 1.8f), 36, 36).Bake(mesh, Matrix4x4.Identity);
        return mesh;
    });

    static Mesh<SolidVertex> Build(string prop, int level)
    {
        var own = new Dictionary<string, SurfaceFinish>(finishes.Value);
        var tier = tiers.Value[$"{level}"];
        foreach (var role in (string[])["tier", "tint", "tint-wood", "tint-tiles"]) own[role] = own[tier.Text(role, "iron")];
        if (level == 0) own = own.ToDictionary(finish => finish.Key, _ => own["cast"]);

        var m = new MeshBuilder(own);
        float r = tier.Number("foot", 0), lift = r > 0 ? .055f : 0;
        if (r > 0) m.Loft(Outline.Circle(r, 32), "foot", (.01f, 0), (.01f, .035f), (-.010f, .05f), (-r, .05f));
        if (tier.Has("rim")) m.Loft(Outline.Circle(r, 32), "tier", (.01f, .012f), (.024f, .016f), (.024f, .032f), (.01f, .036f));
        for (var i = 0; i < 8 && tier.Has("gems"); i++)
        {
            var (sin, cos) = MathF.SinCos((i + .5f) * MathF.Tau / 8);
            m.Ball("gem", V(sin * (r + .022f), .024f, cos * (r + .022f)), .026f, .9f, 8);
        }
        m.At(0, lift, 0, 0, () => builders[prop](m), tier.Number("size", 1));
        return m.Build();
    }
}
