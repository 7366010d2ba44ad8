using Vexillora.Client.Miniatures.Soldiers;

namespace Vexillora.Client.Account;

/// <summary>Part of AccountManagement_helper that determines the account's rank, and loads its soldiers in all languages.</summary>
public static partial class AccountManagement_helper
{
    /// <summary>The server's list of the account's soldiers, one for each language in which the player has played.</summary>
    [ResetOn(ResetEvent.Login)] public static JsonValue myAccountSoldiersData = JsonValue.Missing;

    public static void LoadMySoldiers()
    {
        if (GetMyAccountRank() != "loggedout") SendGetMySoldiersData();
    }

    /// <summary>
    /// Returns the rank of the player's account: "loggedout", "fox" for guests, otherwise "wolf", "bear", "lion" or "dragon" (paying players).
    /// </summary>
    public static string GetMyAccountRank() => ConnectionManager.loginAuth switch
    {
        "" => "loggedout",
        "EMAIL" => Rank(Main.myData["vip_expire"].Long, Main.myData["scores"]["season_best"].Int),
        _ => "fox",
    };

    /// <summary>
    /// Returns the rank of another player's account: "fox" for guests, whose names contain "#"; otherwise "wolf", "bear", "lion" or
    /// "dragon".
    /// </summary>
    public static string GetOtherPlayerAccounRank(int vip_expire, string name, int seasonBest) =>
        name.Contains('#') ? "fox" : Rank(vip_expire, seasonBest);

    /// <summary>Makes a node's <see cref="VxSoldier"/> component show the player's own soldier.</summary>
    public static void DrawMyCharacter(Node soldier) => soldier.Get<VxSoldier>()!.DrawMine(ringed: false);

    /// <summary>
    /// Returns the rank of a registered account: "dragon" for players who have paid until "vipExpire"; otherwise "lion" (level 14), "bear" (level 10)
    /// or "wolf", by the points of their best season.
    /// </summary>
    static string Rank(long vipExpire, int seasonBest)
    {
        if (CoopUtil.GetTimeDiff(vipExpire) > 0) return "dragon";
        if (seasonBest >= CoopUtil.PointsOfLevel(14)) return "lion";
        return seasonBest >= CoopUtil.PointsOfLevel(10) ? "bear" : "wolf";
    }
}
