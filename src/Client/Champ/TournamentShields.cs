using System.Numerics;
using Vexillora.Client.Places;

namespace Vexillora.Client.Champ;

/// <summary>
/// Shows the joined tournament in the 3D scene: a shield for each player, sorted by rank, and five torches that are lit one by one before the
/// first round.
/// </summary>
sealed class TournamentShields(PlaceView place)
{
    const int Most = 48, BeforeTheDraw = 3, All = 5;
    const float OwnIsLarger = 1.2f;
    const double GlideSeconds = 1.1, TorchSeconds = .6;

    readonly Dictionary<int, (Node3D Shield, Vector3 Spot)> shields = [];
    int lit;

    /// <summary>The player's own shield, or null if it isn't shown.</summary>
    public Node3D? OwnShield => shields.TryGetValue(Main.myData["userid"].Int, out var own) ? own.Shield : null;

    /// <summary>Returns the code of a coat of arms for a player. The same id always gets the same coat of arms.</summary>
    public static string ArmsOf(int id) => $"{id % 6:00}{(id % 6 + 1 + id / 6 % 5) % 6:00}{1 + id % 5:00}{1 + id % 23:000}{id / 3 % 5:00}00";

    public void Draw(JsonValue tournament)
    {
        var torches = tournament["state"].Text switch
        {
            "" or "wait" => 0,
            "open" => BeforeTheDraw,
            _ => All,
        };
        if (!tournament.Exists || torches < lit) Clear(); // fewer torches than before mean that this is another tournament
        if (!tournament.Exists) return;
        DrawShields([.. tournament["users"].Select(user => user["id"].Int).Distinct().Take(Most)]);
        Light(torches);
    }

    void Clear()
    {
        place.Clear();
        shields.Clear();
        lit = 0;
    }

    void DrawShields(int[] players)
    {
        foreach (var gone in shields.Keys.Except(players).ToArray())
        {
            shields[gone].Shield.Destroy();
            shields.Remove(gone);
        }
        foreach (var (at, id) in players.Index())
        {
            var isOwn = id == Main.myData["userid"].Int;
            var spot = TiltYard.Peg(at, players.Length) + new Vector3(0, 0, isOwn ? .03f : 0);
            if (!shields.TryGetValue(id, out var there))
            {
                var shield = TiltYard.Hang(place, at, players.Length);
                shield.Draw(ArmsOf(id));
                there = ((Node3D)shield.Node, spot);
                there.Shield.Position = spot;
            }
            there.Shield.Scale = new(TiltYard.ShieldTall(players.Length) * (isOwn ? OwnIsLarger : 1));
            if (there.Spot != spot) Slide(there.Shield, id, spot);
            shields[id] = (there.Shield, spot);
        }
    }

    /// <summary>Moves a shield to another position. Each shield moves at its own depth, so that they don't intersect.</summary>
    static void Slide(Node3D shield, int id, Vector3 spot)
    {
        var from = shield.Position;
        var depth = .05f + .03f * (id % 7);
        var tweens = World.Current.Tweens;
        tweens.Stop("shield " + id);
        tweens.Number(shield, 0, 1, GlideSeconds, t =>
        {
            var forward = depth * MathF.Sin(t * MathF.PI);
            shield.Position = Vector3.Lerp(from, spot, t) + new Vector3(0, 0, forward);
        }).With(Ease.InOutCubic).Id("shield " + id);
    }

    void Light(int torches)
    {
        for (var after = 0.0; lit < torches; after += TorchSeconds)
        {
            lit++;
            var torch = lit;
            World.Current.Tweens.Start(place, new Sequence().Wait(after).Call(() =>
            {
                if (torch <= lit) TiltYard.Light(place, torch);
            }));
        }
    }
}
