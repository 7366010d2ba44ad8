using System.Globalization;

namespace Vexillora.Client.Core;

/// <summary>Part of Main that passes each message from the server to the method registered for its type, see <see cref="ToldAttribute"/>.</summary>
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
