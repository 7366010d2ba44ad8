using System.Text.Json.Nodes;
using Vexillora.Server.Accounts;
using Vexillora.Server.Net;
using Vexillora.Server.Players;

namespace Vexillora.Server;

/// <summary>
/// A client's command while it is handled: its sender, its parameters, and everything that is sent because of it. Clients rely on this order: the
/// reply, then messages that the command caused (such as rewards), then usually new player data, then other messages such as updated lists.
/// </summary>
sealed class Call(Realm realm, Session session, string command, Request request)
{
    /// <summary>Players whose changed data is sent to them after the reply.</summary>
    readonly List<Player> changed = [];
    /// <summary>Players whose changed data is sent to them before the reply, because their clients need it to handle the reply.</summary>
    readonly List<Player> changedFirst = [];
    readonly List<(int To, Message Message)> messagesAfterReply = [];
    readonly List<Action> afterwards = [];

    public Session Session => session;
    public Request Request => request;

    /// <summary>The player who sent the command, even if his session ends meanwhile; null before login.</summary>
    public Player Player { get; set; } = session.Player!;
    public Account Account { get; } = session.Account!;

    /// <summary>The JSON reply to the command, to which handlers can add members. <see cref="SendReply"/> adds the error code.</summary>
    public JsonObject Reply => reply ??= new() { ["type"] = "command", ["command"] = command, ["error"] = "" };

    JsonObject? reply;

    /// <summary>Stores a player. If he is online, he gets his new data after the reply to the command.</summary>
    public void SaveAndSend(Player player)
    {
        realm.Players.Save(player);
        if (!changed.Contains(player)) changed.Add(player);
    }

    /// <summary>Stores a player and sends him his new data before the reply to the command, because his client needs them to handle the reply.</summary>
    public void SaveAndSendFirst(Player player)
    {
        realm.Players.Save(player);
        changedFirst.Add(player);
    }

    public void SendAfterReply(Player to, Message message) => SendAfterReply(to.Id, message);

    public void SendAfterReply(int to, Message message) => messagesAfterReply.Add((to, message));

    /// <summary>Adds an action that runs when all messages of the command have been sent, including the new player data.</summary>
    public void RunAfterwards(Action action) => afterwards.Add(action);

    /// <summary>Sends the reply to the command, and everything else that is sent because of it.</summary>
    /// <param name="error">Error code; empty if the command has succeeded.</param>
    public void SendReply(string error)
    {
        var causedMessages = session.ReleaseMessages();
        foreach (var player in changedFirst) realm.RollOverAndSendMyData(player);
        if (reply is null) session.Send(new Message(command, error));
        else
        {
            reply["error"] = error;
            session.Send(reply);
        }
        foreach (var message in causedMessages) session.Send(message);
        foreach (var player in changed) realm.RollOverAndSendMyData(player);
        foreach (var (to, message) in messagesAfterReply) realm.Send(to, message);
        foreach (var action in afterwards) realm.Try($"An action after the command {command}", action);
    }
}
