using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Economy;

/// <summary>
/// Shows the player's soldier in an outfit that the player can choose. If the soldier is already wearing it, there is a ring on the ground.
/// </summary>
static class OutfitPreview
{
    /// <summary>Shows the soldier in the outfit <c>rows[index]</c>. The first row stands for his own armour.</summary>
    public static void Show(VxSoldier soldier, List<SoldierRequirementDataV2> rows, int index)
    {
        var me = Main.myData;
        var row = rows[index];
        var gender = CoopUtil.GetSexNameFromId(me["sex"].Int);
        if (index > 0)
        {
            soldier.isVip = true;
            soldier.gender = gender;
            soldier.color = "none";
            soldier.DrawId(row.id);
        }
        else BarrackPage.DrawAtLevel(soldier, me["soldier"].Int);
        if (me["vipskin"].Text == (index > 0 ? row.id : "")) soldier.ShowPlayerColorFx2("white");
        // Load the other outfits in the background, the nearest first, so that paging to them doesn't wait.
        var nearestFirst = Enumerable.Range(1, rows.Count - 1).OrderBy(other => Math.Abs(other - index));
        foreach (var other in nearestFirst) VxSoldier.Prepare(rows[other].id, gender == "female");
    }
}
