namespace Vexillora.Server.Economy;

/// <summary>Sells higher soldier levels and castles for gems, and lets VIPs (paying players) choose their soldier's clothes.</summary>
sealed class Barracks(Realm realm)
{
    /// <summary>Soldier level from which players can buy castles.</summary>
    public const int SoldierOfCastles = 22;

    /// <summary>Lowest castle that players can buy.</summary>
    const int FirstCastle = 23;

    [Command("upgrade_soldier")]
    public string UpgradeSoldier(Call call)
    {
        var player = call.Player;
        var next = player.Level + 1;
        if (next < SoldierLevels.FirstBought) return "insufficient_season_best";
        if (next > SoldierLevels.Highest) return "level_already_upgraded";
        if (player.Season.Best < SoldierLevels.Points[next]) return "insufficient_season_best";
        var price = Prices.OfLevel(next);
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
        if (skin != "" && (!Outfits.All.Contains(skin) || call.Player.VipUntil <= realm.Calendar.Now)) return "invalid_skin";
        call.Player.VipSkin = skin;
        call.SaveAndSend(call.Player);
        return "";
    }

    [Command("unlock_castle")]
    public string UnlockCastle(Call call)
    {
        var (player, castle) = (call.Player, call.Request.Number("castle"));
        if (!IsForSale(castle)) return "invalid_castle_value";
        if (IsUnlocked(player.CastlesUnlocked, castle) || castle <= player.Level) return "castle_already_unlocked"; // castles up to his soldier's level are free
        if (player.Soldier < SoldierOfCastles || castle > player.Level + 1) return "insufficient_soldier_level"; // castles are unlocked one after another
        var price = Prices.OfLevel(castle);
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
        if (!IsForSale(castle) || !IsUnlocked(call.Player.CastlesUnlocked, castle)) return "invalid_castle_value";
        call.Player.Castle = castle;
        call.SaveAndSend(call.Player);
        return "";
    }

    static bool IsForSale(int castle) => castle is >= FirstCastle and <= SoldierLevels.Highest;

    /// <summary>Whether the player has bought the castle of this level. "castles" has the format of Player.CastlesUnlocked.</summary>
    static bool IsUnlocked(int castles, int castle) => (castles >> (castle - 1) & 1) == 1;
}
