using System.Numerics;
using SkiaSharp;
using Vexillora.Client.Map.Battlegrounds.Scenery;
using Vexillora.Client.Map.Castles;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Map.Battlegrounds;

/// <summary>
/// Scenery of a battleground, including what the players fight for: a town, a ruin, or the owner's castle with its towers. It stays hidden
/// until all its meshes are built.
/// </summary>
public sealed class BattlegroundStyle : Component
{
    static readonly Material Board = Materials.Solid(.86f, Texture.White);

    Arena arena = null!;
    Backdrop land = null!;
    Model3D picture = null!;

    /// <summary>Parent node of all styles of scenery. Each style is a child node with the style's name.</summary>
    public Node3D stylesGo = null!;
    /// <summary>One node for each style of scenery, such as "MiddleAges". Only one of these nodes is shown.</summary>
    public List<Node3D> stylesArrayGo = [];

    /// <summary>Parent node of the scenery that is shown now.</summary>
    public Node3D? actStyleGo;

    /// <summary>
    /// Name of the image on the wooden sign that shows the contested area's value, such as "points300", or "goldTower2" for a castle.
    /// </summary>
    public string StakePicture { get; private set; } = "points0";

    /// <summary>Whether the meshes of all visible parts are built.</summary>
    public bool IsFinished { get; private set; }

    static string StyleName => Area3D.instance?.actBattlegroundStyle ?? "MiddleAges";

    internal void Build(string battleground)
    {
        arena = Arena.All[battleground];
        var hill = Landscape.LandOf(battleground);
        stylesGo = Node.Add(new Node3D("Styles"));
        stylesGo.SetActive(false);
        var style = stylesGo.Add(new Node3D("MiddleAges"));
        stylesArrayGo = [style];
        land = new Backdrop(battleground);
        var town = Landscape.TownOf(battleground);
        Node3D[] stakes = town == "" ? NewStakes(hill) : [new ContestedTown(town, hill) { Name = "Static", Tint = SurfaceFinish.Hex("#4e8a3a") }];
        foreach (var child in (Node3D[])[.. stakes, land, NewBoard(hill)]) style.Add(child);
    }

    static Node3D[] NewStakes(Terrain hill) =>
    [
        new("Points0"),
        new ContestedTown("Points200", hill),
        new ContestedTown("Points300", hill),
        new ContestedTown("Points400", hill),
        new ContestedTown("Ruin", hill),
        new ContestedCastle(hill),
        new ContestedTown("BuildSprite", hill),
    ];

    /// <summary>Creates the board of the wooden sign that shows how many points the contested area is worth.</summary>
    Model3D NewBoard(Terrain hill)
    {
        picture = new Model3D("BackgroundSprite") { IsStatic = true, Material = Board };
        if (arena.Sign is not [var x, var z, var turn, var size]) return picture;
        picture.Mesh = Panel();
        picture.Position = hill.PointAt(x, z);
        picture.Yaw = turn;
        picture.Scale = new(size);
        return picture;
    }

    static Mesh<SolidVertex> Panel()
    {
        var paint = new SurfaceFinish(Vector3.One, Pattern.Painted, Gloss: .05f);
        var builder = new MeshBuilder(new Dictionary<string, SurfaceFinish>());
        int Corner(float u, float v) => builder.Point(new(-.78f + 1.56f * u, 1.44f - .865f * v, .025f), Vector3.UnitZ, new(u, v), paint);
        builder.Quad(Corner(0, 1), Corner(1, 1), Corner(1, 0), Corner(0, 0));
        return builder.Build();
    }

    /// <summary>Shows the scenery for the area that the attacker has chosen.</summary>
    public void Draw()
    {
        var stake = new MapAreaData();
        var contested = GameEngineV2Main.gameData?.attacker?.selection ?? 0;
        if (contested != 0 && MapArea.GetMapAreaElement(contested) is { } area) stake = area.data;
        Draw(stake);
    }

    /// <summary>
    /// Shows the scenery for a fight about an area ("stake"): its town, castle or ruin in the owner's colour. A wooden sign shows how many points the
    /// area is worth.
    /// </summary>
    public void Draw(MapAreaData stake)
    {
        foreach (var style in stylesArrayGo)
        {
            style.SetActive(style.Name == StyleName);
            if (style.ActiveSelf) actStyleGo = style;
        }
        if (actStyleGo is null) return;
        var owner = stake.ownerData?.color ?? "none";
        var tint = owner == "none" ? new Vector3(.80f, .66f, .42f) : MapArea.ColourOf(owner);
        var points = stake.value != 0 ? stake.value : MapAreaData.PointsGivenIn(GameEngineV2Main.gameData?.state ?? "");
        StakePicture = "points0";
        foreach (var child in actStyleGo.Children.OfType<Node3D>())
        {
            var (isShown, pictureName) = child.Name switch
            {
                "Points0" => (points == 0, "points0"),
                "Points200" => (points == 200, "points200"),
                "Points300" => (points == 300, "points300"),
                "Points400" => (points == 400, "points400"),
                "Ruin" => (stake.is_ruin, "ruin"),
                "Castle" => (stake.is_base, $"{RankOf(stake)}Tower{stake.towers}"),
                "Static" or "BackgroundSprite" => (true, ""),
                "BuildSprite" => (stake.ownerData is { attacker: true, defender: true }, ""),
                _ => (false, ""),
            };
            child.SetActive(isShown);
            if (isShown && pictureName != "") StakePicture = pictureName;
            if (child is ContestedTown { Name: not "Static" } town) town.Tint = tint;
            if (child is ContestedCastle castle)
            {
                castle.Tint = tint;
                castle.Recipe = MapCastle.RecipeOf(stake);
                castle.Towers = stake.towers;
            }
        }
        land.Tint = tint;
        var ownerColour = new SKColor((byte)(tint.X * 255), (byte)(tint.Y * 255), (byte)(tint.Z * 255));
        picture.Uniforms.Set("painted", PictureOf(StakePicture, stake, ownerColour));
        ShowIfBuilt();
    }

    protected override void Frame()
    {
        if (!IsFinished) ShowIfBuilt();
    }

    /// <summary>Starts to build missing meshes, and shows the scenery once all are built.</summary>
    void ShowIfBuilt()
    {
        IsFinished = true;
        foreach (var part in actStyleGo!.Children)
            if (part is IAsyncMeshes shaped && part.ActiveSelf && !shaped.TryShowMeshes()) IsFinished = false;
        stylesGo.SetActive(IsFinished);
    }

    static Texture PictureOf(string name, MapAreaData stake, SKColor owner) => name switch
    {
        "ruin" => SignPainter.PaintPoints("1000", owner),
        _ when name.StartsWith("points", StringComparison.Ordinal) => SignPainter.PaintPoints(name["points".Length..], owner),
        _ => SignPainter.PaintCastle(RankOf(stake), stake.towers, owner),
    };

    /// <summary>
    /// Returns the look of a castle on the wooden sign that shows what the players fight for. It is a key of <see cref="SignPainter.Ranks"/>, such as
    /// "silver", and depends on the level of the owner's soldier.
    /// </summary>
    static string RankOf(MapAreaData stake)
    {
        if (GameEngineV2Main.gameData is { gamerule: "coop" } && stake.owner == 3) return "sn";
        return (stake.ownerData?.soldier ?? 1) switch
        {
            <= 3 or > 25 => "bronze",
            <= 6 => "silver",
            <= 9 => "gold",
            <= 13 => "league",
            <= 22 => "legend",
            23 => "light1",
            24 => "light2",
            _ => "light3",
        };
    }
}
