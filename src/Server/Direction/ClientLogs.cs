using System.Text.Json.Nodes;

namespace Vexillora.Server.Direction;

/// <summary>What clients report about themselves and expect no answer to. The last ones are kept for whoever looks into a fault.</summary>
sealed class ClientLogs
{
    private const int Kept = 500, Longest = 4000;
    private readonly Queue<(int Player, string Report)> logs = [];

    public JsonArray All => new([.. logs.Select(log => new JsonObject { ["userid"] = log.Player, ["report"] = Read(log.Report) })]);

    public void Add(int player, Request report)
    {
        logs.Enqueue((player, report.Beginning(Longest)));
        if (logs.Count > Kept) logs.Dequeue();
    }

    /// <summary>What was too long has only its beginning left and is no message any more.</summary>
    private static JsonNode? Read(string report) => report.Length < Longest ? JsonNode.Parse(report) : report;
}
