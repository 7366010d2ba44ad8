namespace Vexillora.Client.Clans;

/// <summary>The clans that the client knows of: the player's own and the one being looked at.</summary>
public static class ClanV2Helper
{
    [Belongs(Of.Login)] public static JsonValue myClanData = JsonValue.Missing, myClanDataMyUser = JsonValue.Missing, externalClanData = JsonValue.Missing;
    [Belongs(Of.Login)] public static int externalClanId;

    /// <summary>What the server has just agreed to; the clan screens react and clear it.</summary>
    public static bool justJoinedAClan, justRequestedAClan, clanRequestRevoke;

    /// <summary>Asks the server for a clan; it comes as a "clandata" message.</summary>
    public static void LoadClanData(int id, bool buttonsDisable)
    {
        if (id <= 0) return;
        if (buttonsDisable) CoopUtil.DisableButtons();
        LoadingRibbon.Show();
        ConnectionManager.SendGetClanData(id);
    }

    static readonly ClanRangeDataV2[] ranges =
    [
        new(1, 1, 15, 5, 3), new(3, 1, 14, 5, 3), new(10, 3, 13, 5, 3), new(20, 10, 12, 4, 3), new(30, 20, 11, 4, 3),
        new(40, 30, 10, 4, 2), new(50, 40, 9, 3, 2), new(100, 50, 8, 3, 2),
    ];

    /// <summary>What a clan's place in the ranklist is worth.</summary>
    public static ClanRangeDataV2 GetClanPositionRange(int position) =>
        position < 1 ? default : ranges.FirstOrDefault(range => position <= range.position);

    /// <summary>Opens the own clan, one that waits for an answer, or the list of all.</summary>
    public static void OpenClans()
    {
        if (Main.myData["clanid"].Int > 0)
        {
            Main.ChangeScene("ClanV2MyClan_InfoPage");
            return;
        }
        var (invite, request) = (Main.myData["claninvite"].Int, Main.myData["clanrequest"].Int);
        externalClanId = invite > 0 ? invite : Math.Max(0, request);
        Main.ChangeScene(externalClanId > 0 ? "ClanV2ExternalClanPage" : "ClanV2MyClan_ListOfClans");
    }
}

/// <summary>Places up to this one earn the same gems; the next better band begins at the next position.</summary>
public readonly record struct ClanRangeDataV2(int position, int nextPosition, int emerald, int sapphire, int ruby);
