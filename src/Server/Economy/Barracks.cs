namespace Vexillora.Server.Economy;

/// <summary>Sells higher soldier levels and castles for gems, and lets VIPs (paying players) choose their soldier's clothes.</summary>
sealed class Barracks(Realm realm)
{
    /// <summary>Soldier level from which players can buy castles.</summary>
    public const int SoldierOfCastles = 22;

    static readonly HashSet<string> Outfits =
    [
        "DUNG0000", "DUNG0100", "DUNG0200", "DUNG0300", "DUNG0400", "HEIS0000", "HEIS0100", "HEIS0200", "HEIS0300",
        "SAMU0000", "SAMU0100", "SAMU0200", "SCIF0000", "SCIF0100", "VEXL0000", "VEXL0100", "VIKI0000", "VIKI0100", "VIKI0200", "VIKI0300",
        "WEST0000", "WEST0100", "WEST0200", "SOCC0000", "SOCC0100", "SOCC0200", "SOCC0300", "SOCC0400", "SOCC0500", "SOCC0600",
    ];

    /// <summary>Prices of the soldier levels in gems, beginning with level 15.</summary>
    static readonly (int Emerald, int Sapphire, int Ruby)[] Soldiers =
    [
        (20, 0, 0), (40, 20, 0), (80, 40, 20), (160, 80, 40), (320, 160, 80), (640, 320, 160),
        (1280, 640, 320), (2560, 1280, 640), (5120, 2560, 1280), (10240, 5120, 2560), (20480, 10240, 5120),
    ];

    /// <summary>Prices in gems of the castles that players can buy, by the castle's level.</summary>
    static readonly Dictionary<int, (int Emerald, int Sapphire, int Ruby)> Castles = new()
    {
        [23] = (5120, 2560, 1280),
        [24] = (10240, 5120, 2560),
        [25] = (20480, 10240, 5120),
    };

    [Command("upgrade_soldier")]
    public string UpgradeSoldier(Call call)
    {
        var player = call.Player;
        var next = player.Level + 1;
        if (next < SoldierLevels.FirstBought) return "insufficient_season_best";
        if (next > SoldierLevels.Highest) return "level_already_upgraded";
        if (player.Season.Best < SoldierLevels.Points[next]) return "insufficient_season_best";
        var price = Soldiers[next - SoldierLevels.FirstBought];
        if (!Purse.PayGems(player, price.Emerald, price.Sapphire, price.Ruby)) return "insufficient_gems";
        player.Soldier = next;
        call.SaveAndSend(player);
        return "";
    }

    /// <summary>Sets the special outfit that a VIP (paying player) has chosen for his soldier. Returns an error code, or "" on success.</summary>
    [Command("select_vipskin")]
    public string ChooseSkin(Call call)
    {
        var skin = call.Request.Text("vipskin");
        if (skin != "" && (!Outfits.Contains(skin) || call.Player.VipUntil <= realm.Calendar.Now)) return "invalid_skin";
        call.Player.VipSkin = skin;
        call.SaveAndSend(call.Player);
        return "";
    }

    [Command("unlock_castle")]
    public string UnlockCastle(Call call)
    {
        var (player, castle) = (call.Player, call.Request.Number("castle"));
        if (!Castles.TryGetValue(castle, out var price)) return "invalid_castle_value";
        if (IsUnlocked(player.CastlesUnlocked, castle) || castle <= player.Level) return "castle_already_unlocked"; // castles up to his soldier's level are free
        if (player.Soldier < SoldierOfCastles || castle > player.Level + 1) return "insufficient_soldier_level"; // castles are unlocked one after another
        if (!Purse.PayGems(player, price.Emerald, price.Sapphire, price.Ruby)) return "insufficient_gems";
        player.CastlesUnlocked |= 1 << (castle - 1);
        player.Castle = castle; // in case the connection breaks before he selects it
        call.SaveAndSend(player);
        return "";
    }

    [Command("select_castle")]
    public string SelectCastle(Call call)
    {
        var castle = call.Request.Number("castle");
        if (!Castles.ContainsKey(castle) || !IsUnlocked(call.Player.CastlesUnlocked, castle)) return "invalid_castle_value";
        call.Player.Castle = castle;
        call.SaveAndSend(call.Player);
        return "";
    }

    /// <summary>Whether the player has bought the castle of this level. "castles" has the format of Player.CastlesUnlocked.</summary>
    static bool IsUnlocked(int castles, int castle) => (castles >> (castle - 1) & 1) == 1;
}
