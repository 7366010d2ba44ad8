using System.Globalization;

namespace Vexillora.Client.Core;

/// <summary>Every message of the server goes to the method that has its type on it: there it finds its slot, and a broadcast tells the screens.</summary>
public sealed partial class Main
{
    static readonly Dictionary<string, Action<JsonValue>> routes = Joining.ByName<ToldAttribute, Action<JsonValue>>(method => method.CreateDelegate<Action<JsonValue>>());

    static void TakeMessage(byte[] data)
    {
        if (JsonValue.TryParse(data, out var message) && routes.TryGetValue(message["type"].Text, out var route)) route(message);
    }

    [Told("mydata")]
    static void TakeMyData(JsonValue message)
    {
        myData = message;
        CheckMydata();
        BroadcastToAll("OnMyDataChanged", message);
    }

    [Told("pong")]
    static void TakePong(JsonValue message)
    {
        if (int.TryParse(message["uts"].Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var uts)) BroadcastToAll("PingPong", uts);
    }
}
