using System.Numerics;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Land;

/// <summary>Meshes, materials and textures of a map's land.</summary>
sealed class MapLand
{
    /// <summary>Number of maps that stay in memory. Without a graphics card it is only one, because each map takes about 16 MB.</summary>
    static int MaxRecent => Quality.Current.Level == 0 ? 1 : 4;

    /// <summary>Ids of the maps that are in memory; the last one was used most recently.</summary>
    static readonly List<string> Recent = [];

    MapLand(MapFile map)
    {
        Slabs = new Mesh<LandVertex>[map.Areas.Count];
        Woods = new Mesh<SolidVertex>[map.Areas.Count];
        var distances = new DistanceFields(map);
        Texture? lines = null, ink = null;
        Parallel.Invoke(
            () => lines = distances.ToTexture(),
            () => ink = MapDecorations.Draw(distances),
            () => _ = TileableNoise.Texture,
            () => Parallel.For(0, map.Areas.Count, i =>
            {
                var slab = new Slab(map.Areas[i]);
                var scenery = new AreaScenery(map.Areas[i], distances, map.PieceSize);
                scenery.AddHills(slab, mountains: map.Id == "fantasy");
                Slabs[i] = slab.Build();
                Woods[i] = scenery.PlantWoods();
            }));
        Mesh.FreeAfterUpload<Mesh>([.. Slabs, .. Woods]);
        AreaPaint = Paint("area.frag");
        AreaPaint.Uniforms.Set("tint", Vector3.One);
        AreaPaint.Uniforms.Set("mark", Vector4.Zero);
        AreaPaint.Uniforms.Set("chosen", 0);
        (ParchmentPaint, SeaPaint) = (Paint("table.frag"), Paint("table.frag"));
        ParchmentPaint.Uniforms.Set("parchment", 1);
        SeaPaint.Uniforms.Set("parchment", 0);

        Material Paint(string shader)
        {
            var shading = new Shading(Assets3D.File("Shaders", "land.vert"), Assets3D.File("Shaders", shader)) { CastsShadow = shader == "area.frag" };
            var material = new Material(shading);
            material.Uniforms.Set("distances", lines!);
            material.Uniforms.Set("ink", ink!);
            material.Uniforms.Set("paper", TileableNoise.Texture);
            return material;
        }
    }

    /// <summary>
    /// Material of the map's areas. Each area sets the shader's "tint" (its owner's colour), "mark" (colour of its outline) and "chosen" (1 for a
    /// broad outline).
    /// </summary>
    public Material AreaPaint { get; }

    /// <summary>Material of the map's background in the style "parchment", which players can choose.</summary>
    public Material ParchmentPaint { get; }
    /// <summary>Material of the map's background in the style "sea", which players can choose.</summary>
    public Material SeaPaint { get; }

    /// <summary>Mesh of the map's background, which lies below the areas.</summary>
    public static Mesh<LandVertex> Table { get; } = new([Corner(-22, 9), Corner(22, 9), Corner(22, -9), Corner(-22, -9)], [0, 1, 2, 0, 2, 3]);

    static LandVertex Corner(float x, float z) => new(new(x, 0, z), Vector3.UnitY, LandVertex.Ground);

    /// <summary>Mesh of each playable area, in the order of <see cref="MapFile.Areas"/>.</summary>
    public Mesh<LandVertex>[] Slabs { get; }

    /// <summary>Mesh of the trees on each playable area, in the order of <see cref="MapFile.Areas"/>.</summary>
    public Mesh<SolidVertex>[] Woods { get; }

    /// <summary>Returns the land of a map. It is built in the background, unless it is still in memory.</summary>
    public static Task<MapLand> Get(MapFile map)
    {
        lock (Recent)
        {
            Recent.Remove(map.Id);
            Recent.Add(map.Id);
            while (Recent.Count > MaxRecent)
            {
                AssetBuilder.Release("land " + Recent[0]);
                Recent.RemoveAt(0);
            }
            return AssetBuilder.GetOrCreate("land " + map.Id, () => new MapLand(map), urgent: true);
        }
    }
}
