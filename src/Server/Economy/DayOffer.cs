using System.Text.Json.Serialization;

namespace Vexillora.Server.Economy;

/// <summary>An offer of the merchant, as clients read it. What isn't given is empty; no description is no offer.</summary>
sealed record DayOffer
{
    [JsonPropertyName("id")] public int Id { get; init; }

    /// <summary>"exchange" for gold, "barter" for cards.</summary>
    [JsonPropertyName("type")] public string Type { get; init; } = "exchange";

    /// <summary>What the player gets.</summary>
    [JsonPropertyName("description")] public string Description { get; init; } = "";

    /// <summary>What lies on the cloth: one row of cards, or two with a bar between them.</summary>
    [JsonPropertyName("cards")] public string Cards { get; init; } = "";
    [JsonPropertyName("separator")] public string Separator { get; init; } = "#";

    /// <summary>The cards that he gives in a barter.</summary>
    [JsonPropertyName("info")] public string Info { get; init; } = "";
    [JsonPropertyName("price")] public int Price { get; init; }
    [JsonPropertyName("listprice")] public int ListPrice { get; init; }
    [JsonPropertyName("bonus")] public int Bonus { get; init; }
    [JsonPropertyName("discount")] public int Discount { get; init; }
    [JsonPropertyName("character")] public string Character { get; init; } = "";
    [JsonPropertyName("msg")] public string Words { get; init; } = "";
    [JsonPropertyName("popup")] public bool PopsUp { get; init; }
}
