using System.Numerics;
using Vexillora.Client.Places;

namespace Vexillora.Client.Champ;

/// <summary>
/// Shows the joined tournament in the 3D scene: a shield for each player, sorted by rank, and five torches, which are lit one after another
/// before the first round.
/// </summary>
sealed class TournamentShields(PlaceView place)
{
    /// <summary>Maximum number of players for whom a shield is shown.</summary>
    const int MaxShields = 48;

    /// <summary>Number of burning torches while players can still join the tournament.</summary>
    const int TorchesWhileOpen = 3;

    /// <summary>Number of torches in the 3D scene. They are lit one after another as the tournament's first round approaches.</summary>
    const int TorchCount = 5;

    /// <summary>Scale of the player's own shield, which is larger than the others.</summary>
    const float OwnShieldScale = 1.2f;

    const double MoveSeconds = 1.1, TorchSeconds = .6;

    /// <summary>The players' shields in the 3D scene, by player id. "Target" is the position to which a shield moves.</summary>
    readonly Dictionary<int, (Node3D Shield, Vector3 Target)> shields = [];

    /// <summary>Number of burning torches: 0 before players can join the tournament, 3 while they can, and 5 afterwards.</summary>
    int litTorches;

    /// <summary>Shield that represents the player himself in the 3D scene; null if it isn't shown.</summary>
    public Node3D? OwnShield => shields.TryGetValue(Main.myData["userid"].Int, out var own) ? own.Shield : null;

    /// <summary>Returns a coat of arms for the player with this id, as a code for ClanShield. It depends only on the id, not on his clan.</summary>
    public static string ArmsOf(int id) => $"{id % 6:00}{(id % 6 + 1 + id / 6 % 5) % 6:00}{1 + id % 5:00}{1 + id % 23:000}{id / 3 % 5:00}00";

    public void Draw(JsonValue tournament)
    {
        var torches = tournament["state"].Text switch
        {
            "" or "wait" => 0,
            "open" => TorchesWhileOpen,
            _ => TorchCount,
        };
        if (!tournament.Exists || torches < litTorches) Clear(); // fewer torches than before mean that this is another tournament
        if (!tournament.Exists) return;
        DrawShields([.. tournament["users"].Select(user => user["id"].Int).Distinct().Take(MaxShields)]);
        LightTorches(torches);
    }

    void Clear()
    {
        place.Clear();
        shields.Clear();
        litTorches = 0;
    }

    /// <summary>Shows a shield for each player, and removes those of players who have left.</summary>
    /// <param name="players">Ids of the tournament's players, sorted by rank.</param>
    void DrawShields(int[] players)
    {
        foreach (var leftPlayer in shields.Keys.Except(players).ToArray())
        {
            shields[leftPlayer].Shield.Destroy();
            shields.Remove(leftPlayer);
        }
        foreach (var (index, id) in players.Index())
        {
            var isOwn = id == Main.myData["userid"].Int;
            var target = TiltYard.ShieldPosition(index, players.Length) + new Vector3(0, 0, isOwn ? .03f : 0);
            if (!shields.TryGetValue(id, out var entry))
            {
                var shield = TiltYard.AddShield(place, index, players.Length);
                shield.Draw(ArmsOf(id));
                entry = ((Node3D)shield.Node, target);
                entry.Shield.Position = target;
            }
            entry.Shield.Scale = new(TiltYard.ShieldHeight(players.Length) * (isOwn ? OwnShieldScale : 1));
            if (entry.Target != target) MoveShield(entry.Shield, id, target);
            shields[id] = (entry.Shield, target);
        }
    }

    /// <summary>Moves a shield to another position. Shields move at different depths, so that they rarely intersect.</summary>
    static void MoveShield(Node3D shield, int id, Vector3 target)
    {
        var from = shield.Position;
        var depth = .05f + .03f * (id % 7);
        var tweens = World.Current.Tweens;
        tweens.Stop("shield " + id);
        tweens.Number(shield, 0, 1, MoveSeconds, t =>
        {
            var forward = depth * MathF.Sin(t * MathF.PI);
            shield.Position = Vector3.Lerp(from, target, t) + new Vector3(0, 0, forward);
        }).With(Ease.InOutCubic).Id("shield " + id);
    }

    /// <summary>Lights more torches, one after another. They show how far the tournament's preparations are.</summary>
    /// <param name="torches">Number of torches that burn at the end.</param>
    void LightTorches(int torches)
    {
        for (var delay = 0.0; litTorches < torches; delay += TorchSeconds)
        {
            litTorches++;
            var torch = litTorches;
            World.Current.Tweens.Start(place, new Sequence().Wait(delay).Call(() =>
            {
                if (torch <= litTorches) TiltYard.LightTorch(place, torch);
            }));
        }
    }
}
