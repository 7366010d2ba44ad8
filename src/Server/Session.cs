using System.Text.Json.Nodes;
using Vexillora.Server.Accounts;
using Vexillora.Server.Net;
using Vexillora.Server.Players;

namespace Vexillora.Server;

/// <summary>A connected client, and its player once he has logged in. Computer players have sessions without a connection.</summary>
sealed class Session(Realm realm, ClientConnection? connection, int id)
{
    /// <summary>Messages that are held back while a command is executed; null if messages are sent at once.</summary>
    List<Message>? held;

    public int Id => id;
    public Account? Account { get; set; }
    public Player? Player { get; set; }

    /// <summary>IP address of the client's computer; empty if it is the server's own computer, null for computer players.</summary>
    public string? Computer { get; init; }

    /// <summary>Whether the client runs on the same computer as the server.</summary>
    public bool IsOwnComputer => Computer == "";

    /// <summary>Whether the player has developer rights. They count only on the computer on which the server runs.</summary>
    public bool IsDeveloper => IsOwnComputer && Player?.Has(PlayerFlags.Developer) == true;

    /// <summary>Rate limit for the client's requests and chat messages.</summary>
    public RateLimiter RateLimiter { get; set; } = new(realm.Options.Time);

    public void Send(JsonObject message) => Send(new Message(message));

    public void Send(Message message)
    {
        if (held is not null)
        {
            held.Add(message);
            return;
        }
        if (connection is null) return;
        if (SendDelay > TimeSpan.Zero || delayed.Count > 0) Delay(message);
        else realm.SendAfterWork(connection, message);
    }

    /// <summary>Whether too many messages are waiting to be sent. Until they are sent, no more requests are read from the client.</summary>
    public bool HasSendBacklog => connection is { HasSendBacklog: true };

    /// <summary>Delay of all messages to the client, which simulates a slow connection.</summary>
    public TimeSpan SendDelay { get; set; }

    readonly Queue<Message> delayed = [];

    void Delay(Message message)
    {
        // Timers that are due at the same time may fire in any order. So each sends the oldest waiting message, whichever timer was started for it.
        ITimer clock = null!;
        clock = realm.CreateTimer(() =>
        {
            clock.Dispose();
            realm.SendAfterWork(connection!, delayed.Dequeue());
        });
        delayed.Enqueue(message);
        clock.Change(SendDelay, Timeout.InfiniteTimeSpan);
    }

    /// <summary>Holds back all messages to the client while its command is executed, so that the reply comes first.</summary>
    public void HoldMessages() => held = [];

    /// <summary>
    /// Returns the messages that were held back while the client's command was executed. New messages are then sent immediately again.
    /// </summary>
    public List<Message> ReleaseMessages()
    {
        var messages = held ?? [];
        held = null;
        return messages;
    }

    public void Close()
    {
        if (connection is not null) realm.CloseAfterWork(connection);
    }
}
