namespace Vexillora.Shared;

/// <summary>Levels of the soldier, a player's figure in the game.</summary>
public static class SoldierLevels
{
    /// <summary>First levels of the league (the better players) and of the legends (the best players).</summary>
    public const int FirstOfLeague = 10, FirstOfLegends = 14;

    /// <summary>First level that players must also buy with gems. For lower ones, season points are enough.</summary>
    public const int FirstBought = 15;

    public const int Highest = 25;

    /// <summary>By level: the season points that it requires.</summary>
    public static readonly int[] Points =
    [
        0, 0, 2000, 5000, 9000, 14000, 20000, 27000, 35000, 44000, 54000, 69000, 87000,
        108000, 132000, 157000, 158000, 159000, 160000, 161000, 162000, 163000, 164000, 165000, 166000, 167000,
    ];

    /// <summary>Returns the highest level for which these season points are enough.</summary>
    public static int Reached(int points) => Math.Max(1, Array.FindLastIndex(Points, needed => needed <= points));
}
