using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>
/// Meshes and textures of a battleground's landscape, without the town or castle for which the players fight. They are built on
/// another thread.
/// </summary>
sealed class Landscape
{
    /// <summary>Describes how a landscape is built; an entry of lands.json, whose comments explain the numbers.</summary>
    sealed class Recipe
    {
        /// <summary>Position (x and z), height and approximate radius of the hill in the background, in metres.</summary>
        public float[] Hill { get; init; } = [];
        /// <summary>Half the width of the flat ground, and how far it reaches behind the soldiers, in metres.</summary>
        public float[] Level { get; init; } = [];
        /// <summary>Half the width and half the depth of the bare ground on which soldiers fight, in metres.</summary>
        public float[] Ring { get; init; } = [];
        /// <summary>Points of the road from the soldiers to the hill in the background: alternately x and z, in metres.</summary>
        public float[] Road { get; init; } = [];
        public float RoadWidth { get; init; }
        /// <summary>
        /// Number of tufts, z coordinates of the nearest and farthest, half the width of the meadow at the nearest, and scale of the height.
        /// </summary>
        public float[] Grass { get; init; } = [];
        /// <summary>Number of flower patches, z coordinates of the nearest and farthest, and half the width of the meadow at the nearest.</summary>
        public float[] Flowers { get; init; } = [];
        /// <summary>Descriptions of trees, firs and bushes, such as "tree x=-7.6 z=-6.5 s=3".</summary>
        public string[] Plants { get; init; } = [];
        /// <summary>Descriptions of objects, such as "tent x=-5.6 z=-10.5 turn=10".</summary>
        public string[] Props { get; init; } = [];
        /// <summary>Half the width of a strip without flowers between the soldiers and the hill in the background, in metres.</summary>
        public float Lane { get; init; }
        /// <summary>
        /// Name of the town that always stands on the hill in the background, such as "Points400". Empty if the town or castle for which the players
        /// fight stands there.
        /// </summary>
        public string Town { get; init; } = "";

        /// <summary>Shape of the ground, with the hill and the flat part.</summary>
        public Terrain Land => new(new(Hill[0], Hill[1]), Hill[2], Hill[3], Level[0], Level[1]);
    }

    /// <summary>Descriptions of all landscapes, by name.</summary>
    static readonly Lazy<Dictionary<string, Recipe>> Recipes = new(() => Arena.Load<Dictionary<string, Recipe>>("lands.json"));

    Landscape(Recipe recipe, Arena arena)
    {
        Land = recipe.Land;
        var road = recipe.Road.Chunk(2).Select(p => new Vector2(p[0], p[1])).ToArray();
        var mask = GroundTextures.PaintBareGroundMask(road, recipe.RoadWidth, new(recipe.Ring[0], recipe.Ring[1]), arena.Slots.Concat(arena.Foes).Select(s => new Vector2(s[0], s[1])));
        (Near, Far) = Land.Build();

        var (low, high) = (new Foliage(), new Foliage());
        var plantBuilder = new PlantBuilder(low, Land, (x, z) => GroundTextures.IsBare(mask, x, z));
        var grass = recipe.Grass;
        var flowers = recipe.Flowers;
        plantBuilder.AddGrass((int)grass[0], grass[1], grass[2], grass[3], grass[4]);
        plantBuilder = new PlantBuilder(low, Land, (x, z) => GroundTextures.IsBare(mask, x, z) || MathF.Abs(x) < recipe.Lane && z < -2);
        plantBuilder.AddFlowers((int)flowers[0], flowers[1], flowers[2], flowers[3]);
        plantBuilder = new PlantBuilder(high, Land, (_, _) => false);
        foreach (var plant in recipe.Plants) plantBuilder.AddPlant(new(plant));
        (Meadow, Trees) = (low.Build(), high.Build());

        List<string> props = [.. recipe.Props];
        if (arena.Sign is [var x, var z, var turn, var size]) props.Add(FormattableString.Invariant($"sign x={x} z={z} turn={turn} size={size}"));
        if (arena.Dais > 0) props.Add(FormattableString.Invariant($"dais x={arena.Slots[2][0]} z={arena.Slots[2][1]} h={arena.Dais}"));
        Props = PropBuilder.Build(props.Select(prop => new DescriptionLine(prop)), Land);
        Mesh.FreeAfterUpload(Near, Far, Meadow, Trees, Props);
        Bare = new Texture(mask, TextureUse.Smooth | TextureUse.Mipmaps);
        (Grass, Earth) = (GroundTextures.Grass, GroundTextures.Earth);
    }

    public Terrain Land { get; }
    /// <summary>Mesh of the ground near the soldiers.</summary>
    public Mesh Near { get; }
    /// <summary>Mesh of the ground in the distance.</summary>
    public Mesh Far { get; }
    /// <summary>Grass and flowers.</summary>
    public Mesh Meadow { get; }
    public Mesh Trees { get; }
    public Mesh Props { get; }
    /// <summary>Mask that shows where the ground is bare.</summary>
    public Texture Bare { get; }
    public Texture Grass { get; }
    public Texture Earth { get; }

    /// <summary>
    /// Returns the name of the town that always stands in a battleground's background; empty if the contested area's town stands there.
    /// "battleground" is a name in battlegrounds.json, such as "mcqWar2".
    /// </summary>
    public static string TownOf(string battleground) => Recipes.Value[Arena.All[battleground].Land].Town;

    /// <summary>Returns the shape of a battleground's terrain. "battleground" is a name in battlegrounds.json, such as "mcqWar2".</summary>
    public static Terrain LandOf(string battleground) => Recipes.Value[Arena.All[battleground].Land].Land;

    /// <summary>
    /// Returns the landscape of a battleground, and builds it first if necessary. "battleground" is a name in battlegrounds.json, such as "mcqWar2".
    /// </summary>
    public static Task<Landscape> Get(string battleground) =>
        AssetBuilder.GetOrCreate($"battleground {battleground} {Quality.Current.Level}", () => new Landscape(Recipes.Value[Arena.All[battleground].Land], Arena.All[battleground]));
}
