using System.Text.Json.Nodes;
using Vexillora.Server.Net;

namespace Vexillora.Server.Rewards;

/// <summary>Something that a player is told with a screen of its own, and what he gets with it.</summary>
/// <param name="Kind">The client's word for the screen, such as LEVELUP or DAILYGOLD.</param>
/// <param name="Goods">What is credited when he has taken it: gold:2000,half:1.</param>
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

    public Message Show() => new(ToJson());
}
