using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Account;

/// <summary>
/// Part of AccountManagement_helper that loads the player's characters (one for each language in which he plays), and determines the ranks of
/// players, from "fox" (guest) to "dragon" (paying player).
/// </summary>
public static partial class AccountManagement_helper
{
    /// <summary>The player's characters, as listed by the server. He has a separate one in each language in which he has played.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue myAccountSoldiersData = JsonValue.Missing;

    public static void LoadMySoldiers()
    {
        if (GetMyAccountRank() != "loggedout") SendGetMySoldiersData();
    }

    /// <summary>
    /// Returns the player's rank: "loggedout", "fox" (guest), "wolf" (registered), "bear" (has reached level 10 in a season), "lion" (level 14) or
    /// "dragon" (paying player).
    /// </summary>
    public static string GetMyAccountRank() => ConnectionManager.loginAuth switch
    {
        "" => "loggedout",
        "EMAIL" => Rank(Main.myData["vip_expire"].Long, Main.myData["scores"]["season_best"].Int),
        _ => "fox",
    };

    /// <summary>
    /// Returns another player's rank: "fox" (guest), "wolf" (registered), "bear" (has reached level 10 in a season), "lion" (level 14) or "dragon"
    /// (paying player).
    /// </summary>
    /// <param name="vip_expire">Unix time until which the player has paid.</param>
    /// <param name="name">Name of the player. Only names of guests contain "#".</param>
    /// <param name="seasonBest">Points of the player's best season.</param>
    public static string GetOtherPlayerAccounRank(int vip_expire, string name, int seasonBest) =>
        name.Contains('#') ? "fox" : Rank(vip_expire, seasonBest);

    /// <summary>Makes a node's <see cref="VxSoldier"/> component show the player's own soldier.</summary>
    public static void DrawMyCharacter(Node soldier) => soldier.Get<VxSoldier>()!.DrawMine(ringed: false);

    /// <summary>
    /// Returns the rank of a registered player: "wolf", "bear" (has reached level 10 in a season), "lion" (level 14) or "dragon" (paying player).
    /// </summary>
    /// <param name="vipExpire">Unix time until which the player has paid.</param>
    /// <param name="seasonBest">Points of the player's best season.</param>
    static string Rank(long vipExpire, int seasonBest)
    {
        if (CoopUtil.GetTimeDiff(vipExpire) > 0) return "dragon";
        if (seasonBest >= CoopUtil.PointsOfLevel(SoldierLevels.FirstOfLegends)) return "lion";
        return seasonBest >= CoopUtil.PointsOfLevel(SoldierLevels.FirstOfLeague) ? "bear" : "wolf";
    }
}
