using System.Globalization;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Economy;

/// <summary>
/// Base class of the barracks pages. They show the player's soldier in a 3D tent with his castle behind it, and which requirements for a
/// purchase are met.
/// </summary>
public abstract class BarrackPage : Component
{
    const string OwnersBlue = "#2F62B5";

    static readonly Material stone = Materials.Solid();

    protected PlaceView place = null!;
    protected BarrackV2_page_toggle_group_menu BARRACKV2_PAGE_TOGGLE_GROUP = null!;

    /// <summary>Places a soldier on the stand in the tent, where the player can rotate him.</summary>
    protected VxSoldier AddSoldier()
    {
        var stand = place.AddNodeAt("soldier");
        var soldier = stand.Add<VxSoldier>(soldier => soldier.type = 1);
        stand.Add<VxSoldierRotator>(rotator => rotator.autoRotation = false);
        return soldier;
    }

    /// <summary>Adds the castle that belongs to a soldier level to the 3D scene, behind the tent.</summary>
    protected Castle AddCastle(int level)
    {
        var castle = place.AddNodeAt("castle").Add(new Castle(level.ToString(CultureInfo.InvariantCulture), stone)
        {
            Scale = new(Armoury.CastleSize),
            Tint = SurfaceFinish.Hex(OwnersBlue),
        });
        var world = World;
        castle.Model.ContinueWith(shaped => world.RunOnMainThread(() =>
        {
            if (!shaped.IsCompletedSuccessfully || castle.Destroyed) return;
            var size = MathF.Min(Armoury.CastleSize, Armoury.CastleHeight / shaped.Result.Height);
            castle.Scale = new(size);
            castle.Position = new(0, -shaped.Result.Sunk * size, 0); // the lowest part of the model belongs below the ground
        }), TaskScheduler.Default);
        return castle;
    }

    /// <summary>Gives a soldier the appearance that the player's own soldier has at this level.</summary>
    internal static void DrawAtLevel(VxSoldier soldier, int level)
    {
        var me = Main.myData;
        soldier.alltime_global_pos = me["alltime_global_pos"].Int;
        soldier.color = soldier.alltime_global_pos is >= 1 and <= 999 ? "white" : "none";
        soldier.gender = CoopUtil.GetSexNameFromId(me["sex"].Int);
        soldier.isVip = CoopUtil.GetTimeDiff(me["vip_expire"].Long) > 0;
        soldier.lvl = level;
        soldier.vipskin = "";
        soldier.skinSet = "";
        soldier.characterIndex = -1;
        soldier.Draw();
    }

    /// <summary>Shows a requirement with a tick if it is met, or with a warning if not. Returns <c>isMet</c>.</summary>
    protected static bool ShowRequirement(Element page, string need, bool isMet)
    {
        page.Show(need + " pipe", isMet);
        page.Show(need + " alert", !isMet);
        return isMet;
    }

    /// <summary>Shows the season points that a purchase requires, in red if the player has never had so many. Returns whether he has.</summary>
    protected static bool DrawScore(Element page, int needed)
    {
        var isMet = Main.myData["scores"]["season_best"].Int >= needed;
        var score = page.Need<Text>("score");
        score.Value = CoopUtil.FormatNumbers(needed);
        score.Color = isMet ? "ink" : "danger";
        return ShowRequirement(page, "score", isMet);
    }

    protected static void DrawMyGems(Element page)
    {
        foreach (var gem in (string[])["emerald", "sapphire", "ruby"]) page.SetText("my" + gem, CoopUtil.FormatNumbers(Main.myData[gem].Long));
    }
}
