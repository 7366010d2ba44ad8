namespace Vexillora.Shared;

/// <summary>Prices in gold, and in gems for soldier levels and castles.</summary>
public static class Prices
{
    const int Booster = 2000;

    /// <summary>Prices of the cards "save1" to "save5" (see <see cref="CardKinds.Saves"/>).</summary>
    public static readonly int[] SaveCards = [20_000, 50_000, 100_000, 200_000, 500_000];

    /// <summary>Price of a membership in the Dragon Order (paying players). The texts contain it, too.</summary>
    public const int DragonOrder = 100_000;

    /// <summary>By number of days: price for excluding a topic from the player's questions.</summary>
    public static readonly Dictionary<int, int> TopicExclusion = new() { [1] = 20_000, [7] = 100_000, [28] = 300_000 };

    /// <summary>Prices of soldier levels in gems, beginning with <see cref="SoldierLevels.FirstBought"/>.</summary>
    static readonly (int Emerald, int Sapphire, int Ruby)[] levels =
    [
        (20, 0, 0), (40, 20, 0), (80, 40, 20), (160, 80, 40), (320, 160, 80), (640, 320, 160),
        (1280, 640, 320), (2560, 1280, 640), (5120, 2560, 1280), (10240, 5120, 2560), (20480, 10240, 5120),
    ];

    /// <summary>Returns the price of a card, such as "half" (a booster); 0 for a kind that isn't for sale.</summary>
    public static int OfCard(string kind) => CardKinds.Boosters.Contains(kind) ? Booster : SaveCards.ElementAtOrDefault(Array.IndexOf(CardKinds.Saves, kind));

    /// <summary>Returns the price of a soldier level in gems. A castle costs as much as the level with the same number.</summary>
    public static (int Emerald, int Sapphire, int Ruby) OfLevel(int level) => levels.ElementAtOrDefault(level - SoldierLevels.FirstBought);
}
