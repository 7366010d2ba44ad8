using System.Numerics;
using Vexillora.Client.Map.Castles;

namespace Vexillora.Client.Map;

/// <summary>The castle of an area: how it rises at the start of the match, and the dragon that guards it.</summary>
public sealed partial class MapAreaElement
{
    Node3D? dragon;

    void DrawCastle()
    {
        Stand(parts.CastlePlace);
        if (!is_base)
        {
            if (!Main.reconnectToGame) StartRise();
            is_base = true;
            DrawDragon();
        }
        parts.MapCastle.Draw(data);
        // a fallen dark castle already belongs to who takes it
        if (Game is not { gamerule: "coop", attacker: { userid: not 0 } attacker } || data is not { owner: 3, towers: 0 }) return;
        data.color = attacker.color;
        DrawMyColor();
    }

    /// <summary>The local player's castle comes first, the others one after the other.</summary>
    void StartRise()
    {
        if (data.ownerData is not { } owner) return;
        parts.CastlePlace.Position -= new Vector3(0, 1, 0);
        parts.CastlePlace.Scale = Vector3.Zero;
        data.color = "none";
        DrawMyColor();
        CallLater(nameof(Rise), Game.gamerule == "long" ? 0 : (owner.pid - 1) * 1.5);
    }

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

    /// <summary>A person with VIP time has a dragon.</summary>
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
