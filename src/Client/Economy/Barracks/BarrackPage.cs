using System.Globalization;
using Vexillora.Client.Miniatures.Buildings;
using Vexillora.Client.Miniatures.Soldiers;
using Vexillora.Client.Places;
using Vexillora.Engine.Graphics;
using Vexillora.Engine.Modelling;

namespace Vexillora.Client.Economy;

/// <summary>
/// Base class of the barracks pages, on which the player buys soldier levels and castles, and chooses his soldier's outfit. They show a castle in 3D,
/// most also his soldier.
/// </summary>
public abstract class BarrackPage : Component
{
    /// <summary>Colour of roofs and flags on the player's castle.</summary>
    const string OwnersBlue = "#2F62B5";

    static readonly Material stone = Materials.Solid();

    protected PlaceView place = null!;
    protected BarrackV2_page_toggle_group_menu BARRACKV2_PAGE_TOGGLE_GROUP = null!;

    /// <summary>Adds a soldier to the 3D scene, whom the player can rotate.</summary>
    protected VxSoldier AddSoldier()
    {
        var stand = place.AddNodeAt("soldier");
        var soldier = stand.Add<VxSoldier>(soldier => soldier.type = 1);
        stand.Add<VxSoldierRotator>(rotator => rotator.speedRot = 0);
        return soldier;
    }

    /// <summary>Adds the castle for the given soldier level to the background of the 3D scene.</summary>
    protected Castle AddCastle(int level)
    {
        var castle = place.AddNodeAt("castle").Add(new Castle(level.ToString(CultureInfo.InvariantCulture), stone)
        {
            Scale = new(Armoury.CastleSize),
            Tint = SurfaceFinish.Hex(OwnersBlue),
        });
        var world = World;
        castle.Model.ContinueWith(model => world.RunOnMainThread(() =>
        {
            if (!model.IsCompletedSuccessfully || castle.IsDestroyed) return;
            var size = MathF.Min(Armoury.CastleSize, Armoury.CastleHeight / model.Result.Height);
            castle.Scale = new(size);
            castle.Position = new(0, -model.Result.Sunk * size, 0); // the lowest part of the model belongs below the ground
        }), TaskScheduler.Default);
        return castle;
    }

    /// <summary>Makes a soldier look like the player's own soldier at the given level.</summary>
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

    /// <summary>
    /// Shows whether a requirement is met: the element "… pipe" is a check mark, "… alert" a warning sign. "requirement" is the first word of both
    /// names, such as "score". Returns <c>isMet</c>.
    /// </summary>
    protected static bool ShowRequirement(Element page, string requirement, bool isMet)
    {
        page.Show(requirement + " pipe", isMet);
        page.Show(requirement + " alert", !isMet);
        return isMet;
    }

    /// <summary>
    /// Shows how many season points a purchase requires, in red if the player has never had that many in a season. Returns whether the
    /// requirement is met.
    /// </summary>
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
