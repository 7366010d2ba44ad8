using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Map;

/// <summary>The soldiers of the seats.</summary>
public sealed partial class Area3D
{
    /// <summary>What opponents look like in a tournament until it is decided: a man, a woman.</summary>
    const string Mask = "DUNG0000", FemaleMask = "DUNG0100";

    /// <summary>
    /// Puts a seat's soldier where one is shown, and hides it for an empty seat. The body is only made anew for another player.
    /// </summary>
    /// <param name="colorised">1 with the player's circle, 0 without.</param>
    public static void DrawSoldier(GamePlayer? seat, VxSoldier? soldier, int colorised, int type, int state)
    {
        if (soldier is null) return;
        soldier.Node.SetActive(seat is { userid: not 0 });
        if (seat is not { userid: not 0 }) return;
        var cloth = seat.color == "black" ? null : GameEngineV2Main.SeatColor(seat.color); // the dark lord wears his own
        var changed = soldier.userid != seat.userid || soldier.cloth != cloth;
        if (changed) soldier.currentInstance?.SetActive(true); // who left from this place has vanished, not who comes after
        (soldier.lvl, soldier.userid, soldier.alltime_global_pos) = (seat.soldier, seat.userid, seat.alltime_global_pos);
        (soldier.color, soldier.gender) = (colorised != 0 ? seat.color : "none", CoopUtil.GetSexNameFromId(seat.sex));
        (soldier.type, soldier.state, soldier.cloth) = (type, state, cloth);
        soldier.isVip = CoopUtil.GetTimeDiff(seat.vip_expire) > 0;
        if (GameEngineV2Main.is_tournament && Game is { } game)
        {
            if (game.state != "END" && seat.soldier != 100 && seat != Me)
            {
                soldier.isVip = true;
                if (changed) soldier.DrawId(soldier.gender == "female" ? FemaleMask : Mask);
                return;
            }
            if (game is { state: "END", phase: "RESULTS" })
            {
                soldier.ShowFx("heal01Fx_var");
                World.Current.Tweens.Start(soldier.Node, new Sequence().Wait(.5).Call(() => DrawOwnLook(seat, soldier)));
                return;
            }
        }
        if (changed) DrawOwnLook(seat, soldier);
    }

    static void DrawOwnLook(GamePlayer seat, VxSoldier soldier)
    {
        if (seat.vipskin == "")
        {
            soldier.skinSet = "";
            soldier.Draw();
            return;
        }
        if (Game is { gamerule: "duel_massgame" }) soldier.isVip = true;
        soldier.DrawId(seat.vipskin);
    }
}
