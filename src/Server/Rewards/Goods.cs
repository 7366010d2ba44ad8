using Vexillora.Server.Players;

namespace Vexillora.Server.Rewards;

/// <summary>Things that players win, buy or pay with, such as gold, gems and booster cards. They are written as a text like "gold:2000,emerald:5".</summary>
static class Goods
{
    const int Day = 24 * 60 * 60;

    /// <summary>Gives a player goods, such as "gold:2000,emerald:5".</summary>
    /// <param name="now">Current Unix time in seconds.</param>
    public static void Credit(Player player, string goods, long now)
    {
        foreach (var (kind, amount) in Read(goods)) Credit(player, kind, amount, now);
    }

    static void Credit(Player player, string kind, int amount, long now)
    {
        switch (kind)
        {
            case "gold": player.Gold += amount; break;
            case "emerald": player.Emerald += amount; break;
            case "sapphire": player.Sapphire += amount; break;
            case "ruby": player.Ruby += amount; break;
            case "seasonbonus": player.Season.Bonus += amount; break;
            case "days": player.VipUntil = Math.Max(player.VipUntil, now) + (long)amount * Day; break;
            default: player.Boosters[kind] = player.Boosters.GetValueOrDefault(kind) + amount; break;
        }
    }

    /// <summary>Adds up several lists of goods like "gold:2000,emerald:5". The result contains each kind of goods only once.</summary>
    public static string Sum(IEnumerable<string> goods) =>
        string.Join(',', goods.SelectMany(Read).GroupBy(item => item.Kind).Select(kind => $"{kind.Key}:{kind.Sum(item => item.Amount)}"));

    /// <summary>Removes one kind of goods, such as "gold", from a list like "gold:2000,emerald:5".</summary>
    public static string Without(string kind, string goods) =>
        string.Join(',', goods.Split(',').Where(pair => !pair.StartsWith(kind + ':', StringComparison.Ordinal)));

    /// <summary>
    /// Reads kinds and amounts from a list of goods like "gold:2000,emerald:5". Entries without a number, such as a surprise card's "?", are left
    /// out.
    /// </summary>
    public static IEnumerable<(string Kind, int Amount)> Read(string goods) =>
        from pair in goods.Split(',', StringSplitOptions.RemoveEmptyEntries)
        let parts = pair.Split(':')
        where parts.Length == 2 && int.TryParse(parts[1], out _)
        select (parts[0], int.Parse(parts[1]));
}
