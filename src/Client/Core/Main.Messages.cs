using System.Globalization;

namespace Vexillora.Client.Core;

/// <summary>Part of Main that passes each message from the server to the method registered for its type, see <see cref="HandlesMessageAttribute"/>.</summary>
public sealed partial class Main
{
    /// <summary>Methods that handle the server's messages, by the type of message.</summary>
    static readonly Dictionary<string, Action<JsonValue>> routes =
        AttributeRegistry.MethodsByName<HandlesMessageAttribute, Action<JsonValue>>(method => method.CreateDelegate<Action<JsonValue>>());

    static void HandleMessage(byte[] data)
    {
        if (JsonValue.TryParse(data, out var message) && routes.TryGetValue(message["type"].Text, out var route)) route(message);
    }

    [HandlesMessage("mydata")]
    static void HandleMyData(JsonValue message)
    {
        myData = message;
        CheckMydata();
        BroadcastToAll("OnMyDataChanged", message);
    }

    [HandlesMessage("pong")]
    static void HandlePong(JsonValue message)
    {
        if (int.TryParse(message["uts"].Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var uts)) BroadcastToAll("PingPong", uts);
    }
}
