using System.Text.Json.Nodes;

namespace Vexillora.Server.Direction;

/// <summary>What clients report about themselves and expect no answer to. The last ones are kept for whoever looks into a fault.</summary>
sealed class ClientLogs
{
    const int Kept = 500, Longest = 100_000, MostText = 2_000_000;
    readonly Queue<(int Player, string Report)> logs = [];
    int text;

    public JsonArray All => new([.. logs.Select(log => new JsonObject { ["userid"] = log.Player, ["report"] = Read(log.Report) })]);

    public void Add(int player, Request report)
    {
        var kept = report.Beginning(Longest);
        logs.Enqueue((player, kept));
        text += kept.Length;
        while (logs.Count > Kept || text > MostText) text -= logs.Dequeue().Report.Length;
    }

    /// <summary>What was too long has only its beginning left and is no message any more.</summary>
    static JsonNode? Read(string report) => report.Length < Longest ? JsonNode.Parse(report) : report;
}
