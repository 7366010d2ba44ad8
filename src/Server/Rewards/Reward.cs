using System.Text.Json.Nodes;
using Vexillora.Server.Net;

namespace Vexillora.Server.Rewards;

/// <summary>A reward or message that the client shows on a screen of its own.</summary>
/// <param name="Kind">Name of the client's screen, such as "LEVELUP" or "DAILYGOLD".</param>
/// <param name="Goods">What the player gets when he takes the reward, such as "gold:2000,emerald:5".</param>
/// <param name="Info">Detail that the screen shows or needs, such as the player's place or number of stars.</param>
/// <param name="Message">Text for the player, or "pro" to leave out the explanation on the screen "DAILYGOLD"; usually empty.</param>
/// <param name="Data">Further details as JSON text; usually empty.</param>
/// <param name="Icon">Name of the image that the screen shows; empty for its usual one.</param>
sealed record Reward(string Kind, string Goods = "", string Info = "", string Message = "", string Data = "", string Icon = "")
{
    public int Id { get; init; }

    public JsonObject ToJson() => new()
    {
        ["type"] = "reward",
        ["id"] = Id,
        ["reward"] = Kind,
        ["info"] = Info,
        ["message"] = Message,
        ["description"] = Goods,
        ["data"] = Data,
        ["icon"] = Icon,
    };

    public Message ToMessage() => new(ToJson());
}
