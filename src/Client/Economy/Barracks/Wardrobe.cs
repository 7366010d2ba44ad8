using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Economy;

/// <summary>Dresses a soldier in one of the things that the player can wear; the ring below his feet marks what he wears.</summary>
static class Wardrobe
{
    public static void Dress(VxSoldier soldier, List<SoldierRequirementDataV2> rows, int index)
    {
        var (me, row) = (Main.myData, rows[index]);
        if (index > 0)
        {
            (soldier.isVip, soldier.gender, soldier.color) = (true, CoopUtil.GetSexNameFromId(me["sex"].Int), "none");
            soldier.DrawId(row.id);
        }
        else BarrackPage.DrawLevel(soldier, me["soldier"].Int);
        if (me["vipskin"].Text == (index > 0 ? row.id : "")) soldier.ShowPlayerColorFx2("white");
        // All others are shaped meanwhile, the next ones first: whoever pages on quickly finds them there.
        foreach (var other in Enumerable.Range(1, rows.Count - 1).OrderBy(other => Math.Abs(other - index))) VxSoldier.Prepare(rows[other].id, CoopUtil.GetSexNameFromId(me["sex"].Int) == "female");
    }
}
