using System.Diagnostics;
using System.Text;
using System.Text.Json;
using Vexillora.Client.Core;
using Vexillora.Engine;
using Vexillora.Shared;

namespace Vexillora.Bench;

/// <summary>Measures how long a large message takes from the network to the screen that reads it, compared with parsing alone.</summary>
sealed class MessageBench : IBench
{
    public IEnumerable<Measurement> Run()
    {
        var text = new StringBuilder("{\"type\":\"ranklist\",\"list\":[");
        for (var i = 0; text.Length < 200_000; i++)
            text.Append($$"""{{(i == 0 ? "" : ",")}}{"userid":{{1000 + i}},"name":"Player {{i}} é","points":{{i * 37}},"clan":null,"vip":{{(i % 2 == 0 ? "true" : "false")}}}""");
        var message = Encoding.UTF8.GetBytes(text.Append("]}").ToString());
        byte[] key = [1, 2, 3];
        var enciphered = new ARC4(key).Transform(message);
        Log.Tracing = false;

        var bare = Fastest(() => JsonDocument.Parse(message).Dispose());
        var ours = Fastest(() =>
        {
            // The cipher's key stream is the same again, which decrypts the message.
            var deciphered = new ARC4(key).Transform(enciphered);
            Main.AddTask("CONN_ON_DATA", deciphered);
            var news = JsonValue.Parse(Main.taskList.Dequeue().data);
            if (news["type"] != "ranklist") throw new InvalidOperationException("the message was read wrongly");
        });
        yield return new("reading a message of 200 KB / bare JsonDocument", ours / bare, 5);
    }

    static double Fastest(Action act)
    {
        var best = double.MaxValue;
        for (var i = 0; i < 500; i++)
        {
            var start = Stopwatch.GetTimestamp();
            act();
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMicroseconds);
        }
        return best;
    }
}
