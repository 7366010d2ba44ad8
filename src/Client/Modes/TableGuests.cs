using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Modes;

/// <summary>
/// Who stands around the table of a room: everybody as he will look in the match, a shadow for whoever hasn't come yet, and empty
/// armour where a robot will play.
/// </summary>
sealed class TableGuests(PlaceView place)
{
    static readonly string[] spots = ["left", "middle", "right"];

    readonly (string Look, Node3D? Node)[] standing = new (string, Node3D?)[spots.Length];

    public void Draw(bool isCoop, bool hasHumanLord)
    {
        var users = Main.fgData["users"];
        for (var seat = 0; seat < spots.Length; seat++)
        {
            var user = users[seat];
            var isLord = isCoop && seat == 2;
            var look = !Main.fgData.Exists ? ""
                : isLord && !hasHumanLord ? "lord"
                : user["id"].Int == 0 ? seat < 2 || Main.fgData["gametype"].Int / 10 is 2 or 3 ? "robot" : ""
                : $"{user["id"].Int} {user["soldier"].Text} {user["vipskin"].Text} {user["entered"].Bool} {isLord}";
            if (standing[seat].Look == look) continue;
            standing[seat].Node?.Destroy();
            standing[seat] = (look, look == "" ? null : Put(seat, look, user));
        }
    }

    Node3D Put(int seat, string look, JsonValue user)
    {
        var node = place.Stand(spots[seat]);
        if (look == "robot")
        {
            node.Add(new EmptyArmour());
            return node;
        }
        var soldier = node.Add<VxSoldier>(one => one.type = 1);
        if (look == "lord" || look.EndsWith("True", StringComparison.Ordinal))
        {
            soldier.isVip = true;
            soldier.DrawId("DARK0100");
        }
        else soldier.DrawPlayer(user["id"].Int == Main.myData["userid"].Int ? Main.myData : Person(user), ringed: false);
        soldier.currentInstance!.IsShadow = look != "lord" && !user["entered"].Bool;
        return node;
    }

    /// <summary>A server that doesn't tell somebody's soldier tells at least how good he was.</summary>
    static JsonValue Person(JsonValue user) => user["soldier"].Exists ? user : new() { ["soldier"] = CoopUtil.GetSeasonLevel(user["season_best"].Int) };
}

/// <summary>A suit of armour on its stand, with nobody inside.</summary>
sealed class EmptyArmour : Node3D
{
    static readonly Lazy<Task<Mesh<SolidVertex>>> shape = new(() => Workshop.Order("armour stand", () => Setting.Pieces("armour stand", new Armoury().Finishes, Armoury.ArmourStand)[0].Solid, urgent: true));
    static readonly Material paint = Materials.Solid(throwsShadows: false);

    public EmptyArmour() : base("armour")
    {
        var suit = Add(new Model3D("suit") { Material = paint, Still = true });
        if (shape.Value.IsCompletedSuccessfully) suit.Mesh = shape.Value.Result;
        else Add<Dresser>();
    }

    /// <summary>It can be seen as soon as it has been shaped.</summary>
    sealed class Dresser : Component
    {
        protected override void Frame()
        {
            if (!shape.Value.IsCompleted) return;
            if (shape.Value.IsCompletedSuccessfully) Node.Need<Model3D>("suit").Mesh = shape.Value.Result;
            Remove();
        }
    }
}
