using System.Text.Json.Serialization;

namespace Vexillora.Server.Economy;

/// <summary>The merchant's daily offer, in the format that clients read. An empty description means that there is no offer.</summary>
sealed record DayOffer
{
    [JsonPropertyName("id")] public int Id { get; init; }

    /// <summary>Kind of offer: "exchange" (goods for gold) or "barter" (cards for cards).</summary>
    [JsonPropertyName("type")] public string Type { get; init; } = "exchange";

    /// <summary>
    /// Goods that the player gets, such as "half:3" (three cards, each of which removes two wrong answers). All kinds are in
    /// <see cref="Rewards.Goods"/>.
    /// </summary>
    [JsonPropertyName("description")] public string Description { get; init; } = "";

    /// <summary>
    /// Cards that clients show for the offer, in the same format as <see cref="Description"/>. If the player pays with cards, his come first:
    /// "half:3|wings:3".
    /// </summary>
    [JsonPropertyName("cards")] public string Cards { get; init; } = "";
    [JsonPropertyName("separator")] public string Separator { get; init; } = "#";

    /// <summary>Cards that the player gives in exchange, such as "half:3"; empty if he pays with gold.</summary>
    [JsonPropertyName("info")] public string Info { get; init; } = "";
    [JsonPropertyName("price")] public int Price { get; init; }
    [JsonPropertyName("listprice")] public int ListPrice { get; init; }
    [JsonPropertyName("bonus")] public int Bonus { get; init; }
    [JsonPropertyName("discount")] public int Discount { get; init; }
    [JsonPropertyName("character")] public string Character { get; init; } = "";
    [JsonPropertyName("msg")] public string Words { get; init; } = "";
    [JsonPropertyName("popup")] public bool PopsUp { get; init; }
}
