using System.Globalization;
using System.Numerics;
using Vexillora.Client.Map;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Miniatures.Soldiers;

/// <summary>Everything that all soldiers of one look share. It is shaped beside the main thread.</summary>
public sealed class SoldierModel
{
    static readonly Lazy<Wardrobe> Clothes = new(() => new Wardrobe(MapAssets.File("Soldiers")));

    public static Wardrobe Wardrobe => Clothes.Value;

    SoldierModel(Look look)
    {
        Look = look;
        var parts = Workshop.Keep($"soldier {look.Id}", Recipe(look), () => Shape(look));
        (Face, Body, Far, Shadow, Sword, Shield, Bow, Flag) = (parts[0], parts[1], parts[2], parts[3], parts[4], parts[5], parts[6], parts[7]);
        PaintedFace = look.Face is { } face ? new Texture(FacePainter.Paint(face, look.Female), TextureUse.Smooth | TextureUse.Mipmaps) : Texture.White;
    }

    public Look Look { get; }
    public Mesh<FigureVertex> Face { get; }
    public Mesh<FigureVertex> Body { get; }

    /// <summary>The body as it is seen from far away.</summary>
    public Mesh<FigureVertex> Far { get; }

    /// <summary>A rough copy that throws the shadow.</summary>
    public Mesh<FigureVertex> Shadow { get; }

    public Mesh<FigureVertex> Sword { get; }
    public Mesh<FigureVertex> Shield { get; }
    public Mesh<FigureVertex> Bow { get; }
    public Mesh<FigureVertex> Flag { get; }
    public Texture PaintedFace { get; }

    /// <summary>The model of a look, now or when it is finished.</summary>
    public static Task<SoldierModel> Get(string look) => Workshop.Order($"soldier {look}", () => new SoldierModel(Wardrobe[look]));

    /// <summary>The one guitar that goes round.</summary>
    public static Task<Mesh<FigureVertex>> Guitar() => Workshop.Order("guitar", () =>
        FigureMesh.Build(["guitar red-enamel dark-wood black-enamel string"], false, Wardrobe.Paints, null).Body);

    /// <summary>A flag whose cloth has a player's colour; every unknown word means red.</summary>
    public static Task<Mesh<FigureVertex>> FlagOf(string colour)
    {
        var cloth = colour is "green" or "blue" or "black" ? colour : "red";
        return Workshop.Order($"{cloth} flag", () => FigureMesh.Build([$"flag {cloth}-cloth wood gold"], false, Wardrobe.Paints, null).Body);
    }

    static Mesh<FigureVertex>[] Shape(Look look)
    {
        var skin = look.Face is { } face ? new Finish(Finish.Hex(face.Skin) * new Vector3(.98f, .91f, .85f), Gloss: .30f) { Brush = .25f } : null;
        (Mesh<FigureVertex> Face, Mesh<FigureVertex> Body) Parts(params string[] recipe) => FigureMesh.Build(recipe, look.Female, Wardrobe.Paints, skin);
        var body = Parts(look.Parts);
        var whole = FigureMesh.Joined(body.Face, body.Body);
        return
        [
            body.Face, body.Body, FigureMesh.Rough(body.Body, .017f), FigureMesh.Rough(whole, .042f), Parts(look.Sword).Body, Parts(look.Shield).Body, Parts(look.Bow).Body, Parts(look.Flag).Body,
        ];
    }

    /// <summary>Everything that the shapes depend on, paints included.</summary>
    static string Recipe(Look look)
    {
        string[] lines = [.. look.Parts, .. look.Sword, .. look.Shield, .. look.Bow, .. look.Flag];
        var paints = lines.SelectMany(l => l.Split(' ').Skip(1)).Distinct().Where(Wardrobe.Paints.ContainsKey).Select(p => $"{p} {Wardrobe.Paints[p]}");
        return string.Join('\n', [Quality.Current.Calm.ToString(CultureInfo.InvariantCulture), look.Female.ToString(), look.Face?.Skin ?? "", .. lines, .. paints]);
    }
}
