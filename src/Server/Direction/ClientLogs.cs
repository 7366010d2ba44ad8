using System.Text.Json.Nodes;

namespace Vexillora.Server.Direction;

/// <summary>What clients report about themselves and expect no answer to. The last ones are kept for whoever looks into a fault.</summary>
sealed class ClientLogs
{
    private const int Kept = 500;
    private readonly Queue<JsonObject> logs = [];

    public JsonArray All => new([.. logs.Select(log => log.DeepClone())]);

    public void Add(int player, Request report)
    {
        logs.Enqueue(new JsonObject { ["userid"] = player, ["report"] = report.ToNode() });
        if (logs.Count > Kept) logs.Dequeue();
    }
}
