using System.Numerics;
using Vexillora.Engine.Graphics;

namespace Vexillora.Client.Map.Areas;

/// <summary>Part of AreaParts with the labels, marks and hints of the map area. All of them are hidden until they are needed.</summary>
sealed partial class AreaParts
{
    /// <summary>Icons of the gifts that lie on the map on holidays, by the holiday's name.</summary>
    static readonly Dictionary<string, string> GiftIcons = new()
    {
        ["EASTER"] = "events/easter", ["HALLOWEEN"] = "events/halloween", ["BIRTHDAY20"] = "events/birthday20", ["VALENTINE"] = "events/valentine",
        ["CHRISTMAS"] = "events/christmas", ["FOOTBALL"] = "events/football",
    };

    /// <summary>Positions of icons and labels before, above and beside the town, relative to its middle.</summary>
    static readonly Vector3 BeforeTown = new(0, .02f, .52f), AboveTown = new(0, .62f, 0), BesideTown = new(.46f, .16f, .02f);

    /// <summary>Labels with the area's value in points, one for each possible value.</summary>
    public Node3D Value { get; private set; } = null!;

    /// <summary>Dark ring around the town, shown while the local player can choose the area.</summary>
    public Node3D Available { get; private set; } = null!;
    /// <summary>
    /// Ring around the town that shows the time left to choose an area or, if large teams vote for areas, the percentage of votes for this one.
    /// </summary>
    public Node3D Progress { get; private set; } = null!;

    /// <summary>Golden half of the ring <see cref="Progress"/>. It turns under a cover, so that only a part of it is visible.</summary>
    public Node3D Dial { get; private set; } = null!;

    /// <summary>Banner in the colour of the player who has chosen the area.</summary>
    public Node3D Selected { get; private set; } = null!;
    /// <summary>Banner of the new owner, shown after the area was conquered.</summary>
    public Node3D Conquered { get; private set; } = null!;
    /// <summary>Shield that is shown after a player has failed to win the area. Castles don't show it.</summary>
    public Node3D Defended { get; private set; } = null!;
    /// <summary>
    /// Plate with an opponent's name at his castle, shown while he is choosing an area. It shows no time, although it is called Timer.
    /// </summary>
    public NamePlate Timer { get; private set; } = null!;
    /// <summary>Glowing rings, shown if the local player has voted for this area in a mass duel (two large teams).</summary>
    public Node3D MassGameSelection { get; private set; } = null!;
    /// <summary>Icon for the booster card "wings", shown while the player can use it to attack this area.</summary>
    public Node3D Wings { get; private set; } = null!;
    /// <summary>Defence tower beside the town, shown if the area has a fortress.</summary>
    public Node3D Fortress { get; private set; } = null!;
    /// <summary>
    /// Pale preview of a fortress (a defence tower beside the town), shown while the player can build it with the booster card "build".
    /// </summary>
    public Node3D FortressIsAvailable { get; private set; } = null!;
    /// <summary>Explosion that is shown when the area's fortress (a defence tower beside the town) is destroyed.</summary>
    public Node3D FortressExplode { get; private set; } = null!;
    /// <summary>Icon that is shown while the player can use the booster card "build" for a tower of his castle.</summary>
    public Node3D TowerBuild { get; private set; } = null!;
    /// <summary>Unused node, always hidden.</summary>
    public Node3D Distribution { get; private set; } = null!;

    /// <summary>Returns the label for a value in points, or null if there is none.</summary>
    public Node3D? Label(int value) => (Node3D?)Value.Children.FirstOrDefault(label => label.Name == $"{value}");

    /// <summary>
    /// Fits the marks around a town or castle to its size, such as the ring that shows the remaining time. A castle needs a wider ring.
    /// </summary>
    public void SizeMarks(bool forCastle)
    {
        var wide = forCastle ? 1.3f : 1;
        Available.Scale = Progress.Scale = new(wide, 1, wide);
        Value.Position = new(0, 0, forCastle ? .2f : 0);
    }

    /// <summary>Colours the labels with the area's value: golden if the area can be chosen, otherwise white.</summary>
    public void SetLabelsGolden(bool golden)
    {
        foreach (var plate in Value.Children.Select(label => (Model3D)label.Children[0])) plate.Uniforms.Set("tint", golden ? new Vector4(1, .90f, .58f, 1) : Vector4.One);
    }

    /// <summary>
    /// Colours the banner that marks an area: "mark" is <see cref="Selected"/> or <see cref="Conquered"/>, and "color" the name of a player's colour,
    /// such as "red".
    /// </summary>
    public static void ColourBanner(Node3D mark, string color)
    {
        if (mark.Find("Banner") is Model3D banner) banner.Uniforms.Set("tint", MapArea.ColourOf(color));
    }

    /// <summary>
    /// Shows glowing rings around the town, because the local player has voted for this area in a mass duel (two large teams). "color" is the name of
    /// the rings' colour, such as "red".
    /// </summary>
    public void MarkVote(string color)
    {
        if (MassGameSelection.ActiveSelf) return;
        foreach (var ring in MassGameSelection.GetAll<ParticleEffect>()) ring.Tint = new Vector4(MapArea.ColourOf(color), 1);
        MassGameSelection.SetActive(true);
    }

    public Node3D AddGift(string name) => Town.Add(MapLabels.CreateIcon(GiftIcons.GetValueOrDefault(name, "events/gift"), .42f, new(-.44f, .16f, .16f)));

    /// <summary>Creates the area's labels, marks and hints, such as the ring that shows that the area can be chosen.</summary>
    void AddMarks()
    {
        Value = Hide(Town.Add(new Node3D("Value")));
        foreach (var value in (int[])[200, 300, 400, 1000])
        {
            var label = Hide(Value.Add(new Node3D($"{value}")));
            label.Add(MapLabels.CreateNumber(value, value == 1000 ? .70f : .60f, .34f, BeforeTown));
        }

        var marker = Town.Add(new Node3D("Marker"));
        Available = Mark("Available");
        AddModel(Available, "Groove", p => p.Groove);
        Progress = Mark("Progress");
        Dial = Progress.Add(new Node3D("Animated"));
        AddModel(Dial, "Half", p => p.HalfRing).IsStatic = false;
        AddModel(Progress, "Cover", p => p.Cover);
        Selected = Mark("Selected");
        AddBanner(Selected);
        Conquered = Mark("ChangesMyColorChanged");
        AddBanner(Conquered);
        AddEffect(Conquered, "conquered");
        Defended = Mark("ChangesMyColorNOTChanged");
        Defended.Add(MapLabels.CreateIcon("shield", .5f, AboveTown));
        AddEffect(Defended, "held");

        Timer = Hide(Town.Add(new NamePlate("Timer", new(0, .02f, .78f))));
        MassGameSelection = Hide(Town.Add(new Node3D("MyMassGameSelection")));
        foreach (var ring in (string[])["FX_Ring", "FX_Ritual_Circle"]) AddEffect(MassGameSelection.Add(new Node3D(ring)), ring);
        Wings = Hide(Town.Add(new Node3D("Wings")));
        Wings.Add(MapLabels.CreateIcon("wings", .6f, AboveTown));
        Fortress = Hide(Town.Add(new Node3D("Fortress")));
        AddToTinted(AddModel(Fortress, "Fort", p => p.Fort));
        FortressIsAvailable = Hide(Town.Add(new Node3D("FortressIsAvailable")));
        AddModel(FortressIsAvailable, "Fort", p => p.Fort).Material = BlueprintMaterial;
        FortressIsAvailable.Add(MapLabels.CreateIcon("build", .4f, BesideTown + new Vector3(0, .5f, 0)));
        FortressExplode = Hide(Town.Add(new Node3D("FortressExplode")));
        AddEffect(FortressExplode, "explode");
        TowerBuild = Hide(Town.Add(new Node3D("TowerBuild")));
        TowerBuild.Add(MapLabels.CreateIcon("build", .5f, new(0, 1.05f, 0)));
        Distribution = Hide(Town.Add(new Node3D("Distribution")));
        Value.Scale = Timer.Scale = new(1 / MathF.Min(1, Town.Scale.X)); // labels stay the same size on maps with smaller towns

        Node3D Mark(string name) => Hide(marker.Add(new Node3D(name)));
    }

    Model3D AddModel(Node3D parent, string name, Func<MapMeshes, Mesh> mesh)
    {
        var model = parent.Add(new Model3D(name) { Material = Paint, IsStatic = true });
        SetMeshLater(model, mesh);
        return model;
    }

    void AddBanner(Node3D mark)
    {
        var banner = AddModel(mark, "Banner", p => p.Banner);
        banner.Position = new(-.46f, 0, -.1f);
    }

    static void AddEffect(Node3D node, string name) => node.Add<ParticleEffect>(effect => effect.Emitters = Assets3D.Effects[name]);
}
