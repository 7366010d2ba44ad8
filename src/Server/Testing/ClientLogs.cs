using System.Text.Json.Nodes;

namespace Vexillora.Server.Testing;

/// <summary>Keeps the latest reports of clients, such as logs and measured delays, for developers. Clients expect no reply to them.</summary>
sealed class ClientLogs
{
    const int MaxReports = 500, MaxReportLength = 100_000, MaxTotalLength = 2_000_000;
    readonly Queue<(int Player, string Report)> logs = [];
    int totalLength;

    public JsonArray All => new([.. logs.Select(log => new JsonObject { ["userid"] = log.Player, ["report"] = Read(log.Report) })]);

    public void Add(int player, Request report)
    {
        var text = report.ToTruncatedText(MaxReportLength);
        logs.Enqueue((player, text));
        totalLength += text.Length;
        while (logs.Count > MaxReports || totalLength > MaxTotalLength) totalLength -= logs.Dequeue().Report.Length;
    }

    /// <summary>Parses a report. If it was cut off because of its length, it is returned as text.</summary>
    static JsonNode? Read(string report) => report.Length < MaxReportLength ? JsonNode.Parse(report) : report;
}
