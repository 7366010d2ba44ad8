using System.Text.Json.Nodes;

namespace Vexillora.Server.Testing;

/// <summary>Keeps the last reports that clients have sent about themselves, for finding errors. Clients expect no reply to them.</summary>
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

    /// <summary>Parses a report. If it was cut off because of its length, it is returned as text.</summary>
    static JsonNode? Read(string report) => report.Length < Longest ? JsonNode.Parse(report) : report;
}
