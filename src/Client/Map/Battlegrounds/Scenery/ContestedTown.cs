using System.Numerics;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds.Scenery;

/// <summary>
/// Town, ruin or building site on the hill of a battleground, usually what the players fight for. Each has an entry in stakes.json.
/// </summary>
sealed class ContestedTown(string name, Terrain land) : Node3D(name), IAsyncMeshes
{
    /// <summary>Describes how a town, ruin or building site is built; an entry of stakes.json.</summary>
    sealed class Recipe
    {
        /// <summary>Descriptions of buildings and other objects, such as "house x=-2.5 z=-.4 turn=38".</summary>
        public string[] Props { get; init; } = [];
        /// <summary>Descriptions of trees, firs and bushes, such as "tree x=-3.9 z=-.6 s=2.2".</summary>
        public string[] Plants { get; init; } = [];
    }

    /// <summary>Descriptions of all towns, ruins and building sites, by name.</summary>
    static readonly Lazy<Dictionary<string, Recipe>> Recipes = new(() => Arena.Load<Dictionary<string, Recipe>>("stakes.json"));

    /// <summary>Name of the town, ruin or building site: the key of its entry in stakes.json.</summary>
    readonly string stake = name;
    Task<(Mesh Props, Mesh Trees)>? meshes;
    Model3D? props;

    public Vector3 Tint { get; set; } = Vector3.One;

    public bool TryShowMeshes()
    {
        meshes ??= AssetBuilder.GetOrCreate($"{stake} on {land} {Quality.Current.Level}", BuildMeshes);
        if (!meshes.IsCompleted) return false;
        if (props is null)
        {
            props = Add(new Model3D("Props", meshes.Result.Props, PropBuilder.Paint) { IsStatic = true });
            Add(new Model3D("Trees", meshes.Result.Trees, Foliage.High) { IsStatic = true });
        }
        props.Uniforms.Set("tint", Tint);
        return true;
    }

    /// <summary>Builds two meshes: one of the buildings and other objects, one of the plants.</summary>
    (Mesh, Mesh) BuildMeshes()
    {
        var recipe = Recipes.Value[stake];
        var foliage = new Foliage();
        var plantBuilder = new PlantBuilder(foliage, land, (_, _) => false);
        foreach (var plant in recipe.Plants) plantBuilder.AddPlant(new(plant), land.Hill);
        return (PropBuilder.Build(recipe.Props.Select(prop => new DescriptionLine(prop)), land, land.Hill), foliage.Build());
    }
}

/// <summary>Castle for which the players fight, on the hill of a battleground. It looks as on the map, with the towers that still stand.</summary>
sealed class ContestedCastle(Terrain land) : Node3D("Castle"), IAsyncMeshes
{
    /// <summary>Scale of the castle's 3D model.</summary>
    const float Size = 3.3f;

    Castle? castle;

    public Vector3 Tint { get; set; } = Vector3.One;
    /// <summary>Name of the castle's design: "1" to "25" for the owner's level, or "dark" for the dark lord (the opponent in coop matches).</summary>
    public string Recipe { get; set; } = "1";
    /// <summary>Number of towers that still stand.</summary>
    public int Towers { get; set; } = 3;

    public bool TryShowMeshes()
    {
        if (castle?.Recipe != Recipe)
        {
            castle?.Destroy();
            castle = Add(new Castle(Recipe, PropBuilder.Paint) { Scale = new(Size) });
        }
        if (!castle.Model.IsCompletedSuccessfully) return false;
        castle.Position = land.PointAt(land.Hill.X, land.Hill.Y) - new Vector3(0, castle.Model.Result.Sunk * Size + .04f, 0);
        castle.Tint = Tint;
        castle.SetTowers(Towers);
        return true;
    }
}
