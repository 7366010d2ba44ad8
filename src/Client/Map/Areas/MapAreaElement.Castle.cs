using System.Numerics;
using Vexillora.Client.Map.Castles;

namespace Vexillora.Client.Map;

/// <summary>
/// Part of MapAreaElement that shows the area's castle, which rises at the start of the match, and the dragon of a VIP (a paying player).
/// </summary>
public sealed partial class MapAreaElement
{
    Node3D? dragon;

    void DrawCastle()
    {
        ShowPlace(parts.CastlePlace);
        if (!is_base)
        {
            if (!Main.reconnectToGame) StartRise();
            is_base = true;
            DrawDragon();
        }
        parts.MapCastle.Draw(data);
        // the dark lord's castle has fallen if it has no towers: show it in the conqueror's colour already
        if (Game is not { gamerule: "coop", attacker: { userid: not 0 } attacker } || data is not { owner: 3, towers: 0 }) return;
        data.color = attacker.color;
        DrawMyColor();
    }

    /// <summary>
    /// Hides a new castle and schedules its rise: at once in long matches, otherwise one castle after the other, in the order of the players on the
    /// screen.
    /// </summary>
    void StartRise()
    {
        if (data.ownerData is not { } owner) return;
        parts.CastlePlace.Position -= new Vector3(0, 1, 0);
        parts.CastlePlace.Scale = Vector3.Zero;
        data.color = "none";
        DrawMyColor();
        CallLater(nameof(Rise), Game.gamerule == "long" ? 0 : (owner.pid - 1) * 1.5);
    }

    /// <summary>Makes the castle rise out of the ground.</summary>
    public void Rise()
    {
        var owner = data.ownerData!;
        parts.CastlePlace.Scale = Vector3.One;
        parts.CastlePlace.MoveTo(parts.CastlePlace.Position + new Vector3(0, 1, 0), .5).With(Ease.OutElastic);
        data.color = owner.color;
        DrawMyColor();
        Main.BroadcastToAll("Castle_created", owner.pid);
        SoundManager.Play(SoundManager.instance.castleAppearSounds?.ElementAtOrDefault(owner.pid - 1));
        CallLater(nameof(ShowCreateVFX), .5);
    }

    public void ShowCreateVFX() => parts.MapCastle.ShowCreateVFX();

    /// <summary>Adds a dragon if the castle's owner is a VIP (a paying player), otherwise removes it.</summary>
    void DrawDragon()
    {
        if (data.ownerData is { userid: >= 101 } owner && CoopUtil.GetTimeDiff(owner.vip_expire) >= 1)
        {
            dragon ??= Node.Add(DragonMoveAroundCastle.Make(owner));
            return;
        }
        dragon?.Destroy();
        dragon = null;
    }
}
