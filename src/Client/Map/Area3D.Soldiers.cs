using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Map;

/// <summary>Part of Area3D that draws the players' soldiers.</summary>
public sealed partial class Area3D
{
    /// <summary>Skins that opponents in a tournament match wear until it is over, so that they stay anonymous: male and female.</summary>
    const string MaleDisguise = "DUNG0000", FemaleDisguise = "DUNG0100";

    /// <summary>Makes a 3D soldier look like this player's, or hides it if the seat is empty.</summary>
    /// <param name="colorised">1 to show a circle in the player's colour below the feet, 0 for none.</param>
    /// <param name="type">0 for an unarmed soldier, 1 with sword and shield, 2 with a bow, 3 with a flag.</param>
    /// <param name="state">1 for a busy soldier, 0 for an idle one, who changes his pose from time to time.</param>
    public static void DrawSoldier(GamePlayer? seat, VxSoldier? soldier, int colorised, int type, int state)
    {
        if (soldier is null) return;
        soldier.Node.SetActive(seat is { userid: not 0 });
        if (seat is not { userid: not 0 }) return;
        var cloth = seat.color == "black" ? null : GameEngineV2Main.SeatColor(seat.color); // the dark lord keeps the colours of his clothes
        var changed = soldier.userid != seat.userid || soldier.cloth != cloth;
        if (changed) soldier.currentInstance?.SetActive(true); // it was hidden if the previous player has left the match
        soldier.lvl = seat.soldier;
        soldier.userid = seat.userid;
        soldier.alltime_global_pos = seat.alltime_global_pos;
        soldier.color = colorised != 0 ? seat.color : "none";
        soldier.gender = CoopUtil.GetSexNameFromId(seat.sex);
        soldier.type = type;
        soldier.state = state;
        soldier.cloth = cloth;
        soldier.isVip = CoopUtil.GetTimeDiff(seat.vip_expire) > 0;
        if (GameEngineV2Main.is_tournament && Game is { } game)
        {
            if (game.state != "END" && seat.soldier != 100 && seat != Me)
            {
                soldier.isVip = true;
                if (changed) soldier.DrawId(soldier.gender == "female" ? FemaleDisguise : MaleDisguise);
                return;
            }
            var hasLeft = soldier.currentInstance is { ActiveSelf: false };
            if (game is { state: "END", phase: "RESULTS" } && !soldier.wasDraw && !hasLeft)
            {
                soldier.wasDraw = true;
                soldier.ShowFx("heal01Fx_var");
                World.Current.Tweens.Start(soldier.Node, new Sequence().Wait(.5).Call(() => TakeOffDisguise(seat, soldier)));
                return;
            }
        }
        if (changed) DrawOwnLook(seat, soldier);
    }

    /// <summary>Shows the player's real soldier, who continues the animation that he is playing, such as his dance on the podium.</summary>
    static void TakeOffDisguise(GamePlayer seat, VxSoldier soldier)
    {
        var animation = soldier.currentAnimnation;
        DrawOwnLook(seat, soldier);
        soldier.CrossFadeAnimation(animation);
    }

    static void DrawOwnLook(GamePlayer seat, VxSoldier soldier)
    {
        if (seat.vipskin != "" && Game is { gamerule: "duel_massgame" }) soldier.isVip = true;
        soldier.DrawId(seat.vipskin);
    }
}
