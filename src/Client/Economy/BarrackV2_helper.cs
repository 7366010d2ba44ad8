namespace Vexillora.Client.Economy;

/// <summary>What a level or a skin of the soldier asks for.</summary>
public sealed class SoldierRequirementDataV2
{
    public string type = "", id = "", auth = "", rewardChest = "", rewardCastle = "", range = "";
    public int lvl, emerald, sapphire, ruby, season_best, rewardCastleIndex;
}

/// <summary>What the barracks offer.</summary>
public static class BarrackV2_helper
{
    static readonly string[] skins =
    [
        "DUNG0300", "DUNG0400", "VIKI0000", "VIKI0100", "HEIS0000", "HEIS0100", "HEIS0200", "HEIS0300", "SAMU0000", "SAMU0100", "SAMU0200", "WEST0000",
        "WEST0100", "WEST0200", "DUNG0000", "DUNG0100", "VEXL0000", "VEXL0100", "DUNG0200", "SCIF0000", "SCIF0100", "VIKI0200", "VIKI0300",
    ];

    static readonly string[] footballShirts = ["SOCC0000", "SOCC0100", "SOCC0200", "SOCC0300", "SOCC0400", "SOCC0500", "SOCC0600"];

    public static List<SoldierRequirementDataV2> vipSoldiersRequirements = [];

    /// <summary>The skins of the Dragon Order, and the shirts while the football event is on.</summary>
    public static List<SoldierRequirementDataV2> GetVipSoldiersRequirements() =>
        vipSoldiersRequirements = [.. (Main.FootballIsOver ? skins : [.. skins, .. footballShirts]).Select(id => new SoldierRequirementDataV2 { type = "SKIN", id = id, auth = "DRAGON" })];
}
