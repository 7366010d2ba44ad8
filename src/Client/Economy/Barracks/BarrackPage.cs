using System.Globalization;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Economy;

/// <summary>What the pages of the barracks share: the armourer's tent with the soldier on the stand, the own castle behind, and needs with their marks.</summary>
public abstract class BarrackPage : Component
{
    const string OwnersBlue = "#2F62B5";

    static readonly Material stone = Materials.Solid();

    protected PlaceView place = null!;
    protected BarrackV2_page_toggle_group_menu BARRACKV2_PAGE_TOGGLE_GROUP = null!;

    /// <summary>Puts a soldier on the stand, whom the player can turn.</summary>
    protected VxSoldier StandSoldier()
    {
        var stand = place.Stand("soldier");
        var soldier = stand.Add<VxSoldier>(soldier => soldier.type = 1);
        stand.Add<VxSoldierRotator>(rotator => rotator.autoRotation = false);
        return soldier;
    }

    /// <summary>Builds a castle on the meadow behind the tent.</summary>
    protected Castle StandCastle(int level)
    {
        var castle = place.Stand("castle").Add(new Castle(level.ToString(CultureInfo.InvariantCulture), stone) { Scale = new(Armoury.CastleSize), Tint = Finish.Hex(OwnersBlue) });
        var world = World;
        castle.Model.ContinueWith(shaped => world.Later(() =>
        {
            if (!shaped.IsCompletedSuccessfully || castle.Destroyed) return;
            var size = MathF.Min(Armoury.CastleSize, Armoury.CastleHeight / shaped.Result.Height);
            (castle.Scale, castle.Position) = (new(size), new(0, -shaped.Result.Sunk * size, 0)); // or its foot shows
        }), TaskScheduler.Default);
        return castle;
    }

    /// <summary>Draws the page's soldier as the player's own, in the clothes of a level.</summary>
    internal static void DrawLevel(VxSoldier soldier, int level)
    {
        var me = Main.myData;
        soldier.alltime_global_pos = me["alltime_global_pos"].Int;
        soldier.color = soldier.alltime_global_pos is >= 1 and <= 999 ? "white" : "none";
        soldier.gender = CoopUtil.GetSexNameFromId(me["sex"].Int);
        soldier.isVip = CoopUtil.GetTimeDiff(me["vip_expire"].Long) > 0;
        (soldier.lvl, soldier.vipskin, soldier.skinSet, soldier.characterIndex) = (level, "", "", -1);
        soldier.Draw();
    }

    /// <summary>Puts the tick or the warning behind a need.</summary>
    protected static bool Mark(Element page, string need, bool isMet)
    {
        page.Show(need + " pipe", isMet);
        page.Show(need + " alert", !isMet);
        return isMet;
    }

    /// <summary>The season's best points that something asks for; red while the player has fewer.</summary>
    protected static bool DrawScore(Element page, int needed)
    {
        var isMet = Main.myData["scores"]["season_best"].Int >= needed;
        var score = page.Need<Text>("score");
        score.Value = CoopUtil.FormatNumbers(needed);
        score.Color = isMet ? "ink" : "danger";
        return Mark(page, "score", isMet);
    }

    protected static void DrawMyGems(Element page)
    {
        foreach (var gem in (string[])["emerald", "sapphire", "ruby"]) page.Say("my" + gem, CoopUtil.FormatNumbers(Main.myData[gem].Long));
    }
}
