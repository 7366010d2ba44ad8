using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Modes;

/// <summary>
/// Shows the players of a room as soldiers around a table. Players who haven't arrived yet are dark silhouettes, and computer players are empty suits of
/// armour.
/// </summary>
sealed class TableGuests(PlaceView place)
{
    /// <summary>Names of the positions at the table, by seat.</summary>
    static readonly string[] spots = ["left", "middle", "right"];

    /// <summary>The figure at each seat, and the result of LookOf from which it was made.</summary>
    readonly (string Look, Node3D? Node)[] figures = new (string, Node3D?)[spots.Length];

    /// <summary>
    /// Shows the players of the room. In a coop match, the third seat belongs to the opponent, the dark lord. "hasHumanLord" is true if the room's
    /// owner plays him instead of the computer.
    /// </summary>
    public void Draw(bool isCoop, bool hasHumanLord)
    {
        var users = Main.fgData["users"];
        for (var seat = 0; seat < spots.Length; seat++)
        {
            var user = users[seat];
            var look = LookOf(user, seat, isLord: isCoop && seat == 2, hasHumanLord);
            if (figures[seat].Look == look) continue;
            figures[seat].Node?.Destroy();
            figures[seat] = (look, look == "" ? null : AddFigure(seat, look, user));
        }
    }

    /// <summary>
    /// Returns which figure sits at a seat: "lord" for the dark lord (opponent in coop matches) if the computer plays him, "robot" for another
    /// computer player, otherwise data about a player's soldier. Empty for no figure.
    /// </summary>
    /// <param name="hasHumanLord">Whether a player plays the dark lord instead of the computer.</param>
    static string LookOf(JsonValue user, int seat, bool isLord, bool hasHumanLord)
    {
        if (!Main.fgData.Exists) return "";
        if (isLord && !hasHumanLord) return "lord";
        if (user["id"].Int == 0)
        {
            var isForThree = Main.fgData["gametype"].Int / 10 is 2 or 3;
            return seat < 2 || isForThree ? "robot" : "";
        }
        return $"{user["id"].Int} {user["soldier"].Text} {user["vipskin"].Text} {user["entered"].Bool} {isLord}";
    }

    Node3D AddFigure(int seat, string look, JsonValue user)
    {
        var node = place.AddNodeAt(spots[seat]);
        if (look == "robot")
        {
            node.Add(new EmptyArmour());
            return node;
        }
        var soldier = node.Add<VxSoldier>(added => added.type = 1);
        if (look == "lord" || look.EndsWith("True", StringComparison.Ordinal))
        {
            soldier.isVip = true;
            soldier.DrawId("DARK0100");
        }
        else soldier.DrawPlayer(user["id"].Int == Main.myData["userid"].Int ? Main.myData : WithSoldierLevel(user), ringed: false);
        soldier.currentInstance!.IsShadow = look != "lord" && !user["entered"].Bool;
        return node;
    }

    /// <summary>
    /// Returns the data from which a player's soldier is drawn. If the server doesn't send the soldier's level, it follows from the player's points.
    /// </summary>
    static JsonValue WithSoldierLevel(JsonValue user) =>
        user["soldier"].Exists ? user : new() { ["soldier"] = CoopUtil.GetSeasonLevel(user["season_best"].Int) };
}

/// <summary>An empty suit of armour on a stand, which is shown for a computer player.</summary>
sealed class EmptyArmour : Node3D
{
    static readonly Lazy<Task<Mesh<SolidVertex>>> shape = new(() => AssetBuilder.GetOrCreate("armour stand", BuildShape, urgent: true));
    static readonly Material paint = Materials.Solid(throwsShadows: false);

    static Mesh<SolidVertex> BuildShape() => PlaceBuilder.BuildObjects("armour stand", new Armoury().Finishes, Armoury.BuildArmourStand)[0].Solid;

    public EmptyArmour() : base("armour")
    {
        var suit = Add(new Model3D("suit") { Material = paint, IsStatic = true });
        if (shape.Value.IsCompletedSuccessfully) suit.Mesh = shape.Value.Result;
        else Add<MeshLoader>();
    }

    /// <summary>Shows the armour as soon as its mesh is ready.</summary>
    sealed class MeshLoader : Component
    {
        protected override void Frame()
        {
            if (!shape.Value.IsCompleted) return;
            if (shape.Value.IsCompletedSuccessfully) Node.Need<Model3D>("suit").Mesh = shape.Value.Result;
            Remove();
        }
    }
}
