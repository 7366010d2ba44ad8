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
        // The next ones are there when they are wanted.
        foreach (var near in (int[])[index + 1, index - 1, index + 2])
            if (near > 0 && near < rows.Count) VxSoldier.Prepare(rows[near].id, CoopUtil.GetSexNameFromId(me["sex"].Int) == "female");
    }
}
